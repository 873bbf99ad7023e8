/*
 * Keeps the list of names under which texts find their faces, and searches it from the front.
 * Vector and bitmap faces are stored by the same two steps: one `keep` takes ownership, the other
 * ties the name to a plain pointer. Several names may share a face.
 */
#include "platform/text/Font.h"

#include "platform/text/BitmapFont.h"
#include "platform/text/VectorFont.h"

#include <algorithm>

namespace {

struct NamedFont {
    std::string name;
    const Font* font;
};

// In the order they were registered.
std::vector<NamedFont> registered;

bool keep(std::string_view name, const Font* font) {
    auto old = std::ranges::find(registered, name, &NamedFont::name);
    // A name registered again keeps its place in the order, so replacing the first one also
    // replaces the fallback of `find`.
    if (old != registered.end())
        old->font = font;
    else
        registered.push_back({std::string(name), font});
    return true;
}

// Texts point at faces, so none is ever given back.
bool keep(std::string_view name, std::unique_ptr<const Font> font) {
    // Growing the vector moves the owners but not the faces, so pointers to them stay good.
    static std::vector<std::unique_ptr<const Font>> fonts;
    if (!font)
        return false;
    fonts.push_back(std::move(font));
    return keep(name, fonts.back().get());
}

}

namespace fonts {

bool registerFace(std::string_view name, Bytes bytes, Rim rim) {
    return keep(name, VectorFont::open(std::move(bytes), rim));
}

bool registerBitmapFont(std::string_view name, std::shared_ptr<Texture> picture, std::string_view xml) {
    return keep(name, BitmapFont::open(std::move(picture), xml));
}

void registerAlias(std::string_view name, std::string_view of) {
    // Without this check `find` would tie the alias to the first face when `of` is unknown.
    if (known(of))
        keep(name, find(of));
}

bool known(std::string_view name) {
    return std::ranges::find(registered, name, &NamedFont::name) != registered.end();
}

const Font* find(std::string_view name) {
    auto found = std::ranges::find(registered, name, &NamedFont::name);
    if (found != registered.end())
        return found->font;
    return registered.empty() ? nullptr : registered.front().font;
}

const Font* withCharacter(const Font* font, char32_t character) {
    if (font->has(character))
        return font;
    // The earliest registered face wins. If none has the character, the caller gets its own font
    // back.
    auto other = std::ranges::find_if(registered, [&](auto& entry) { return entry.font->has(character); });
    return other == registered.end() ? font : other->font;
}

}
