/*
 * Builds a face from a picture and an XML description, and serves its letters at whatever size is
 * asked for. `open` keeps the measures in the picture's own pixels; `shape` divides advances by
 * the drawn size, while `picture` scales places to the wanted pixels. Letters carry the character
 * itself as their glyph number, which is how `picture` finds them again.
 */
#include "platform/text/BitmapFont.h"

#include "platform/display/Texture.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

std::unique_ptr<BitmapFont> BitmapFont::open(std::shared_ptr<Texture> picture, std::string_view xml) {
    pugi::xml_document document;
    if (!picture || !document.load_buffer(xml.data(), xml.size()))
        return nullptr;
    auto description = document.child("font");
    auto font = std::make_unique<BitmapFont>();
    font->_size = std::abs(description.child("info").attribute("size").as_float());
    // The size may be written as negative, hence the `abs` above. A missing one reads as 0, and
    // the negated test turns away NaN too.
    if (!(font->_size >= 1))
        return nullptr;

    auto common = description.child("common");
    float base = common.attribute("base").as_float(font->_size);
    // 70 at size 64 gives about 1.09; a missing height reads as 0 and becomes 0.5.
    font->lineHeight = std::clamp(common.attribute("lineHeight").as_float() / font->_size, 0.5f, 2.0f);
    for (auto letter : description.child("chars").children("char")) {
        auto number = [&](const char* name) { return letter.attribute(name).as_float(); };
        if (!std::isfinite(number("xadvance")))
            continue;
        Glyph& glyph = font->_glyphs[letter.attribute("id").as_uint()];
        glyph.advance = number("xadvance");
        Rect part(number("x"), number("y"), number("width"), number("height"));
        const auto region = Texture::region(picture, part);
        // The glyph is already in the map with its advance, so without a picture it still takes up
        // room in a line.
        if (!region)
            continue;
        glyph.picture.texture = picture;
        std::ranges::copy(region->corners, glyph.picture.corners.begin());
        // Moves the origin from the line's top to the baseline: a `yoffset` of 10 with base 50
        // gives -40, which is 40 pixels above it.
        glyph.picture.place = {number("xoffset"), number("yoffset") - base, part.width, part.height};
    }
    for (auto pair : description.child("kernings").children("kerning"))
        font->_kernings[{pair.attribute("first").as_uint(), pair.attribute("second").as_uint()}] =
            pair.attribute("amount").as_float();

    for (char32_t capital : {U'H', U'8'})
        if (auto found = font->_glyphs.find(capital); found != font->_glyphs.end()) {
            // A top at -45 with size 64 gives about 0.7. "8" is only tried where "H" is missing.
            font->capHeight = std::clamp(-found->second.picture.place.y / font->_size, 0.3f, 1.5f);
            break;
        }
    return font->_glyphs.empty() ? nullptr : std::move(font);
}

void BitmapFont::shape(std::u32string_view text, int first, int end, bool,
                       std::vector<Letter>& letters) const {
    for (int at = first; at < end; ++at) {
        auto found = _glyphs.find(text[at]);
        if (found == _glyphs.end())
            continue;
        float advance = found->second.advance;
        // The pair must lie inside the range, so the last letter is never kerned against
        // `text[end]`.
        if (at + 1 < end)
            if (auto kerning = _kernings.find({text[at], text[at + 1]}); kerning != _kernings.end())
                advance += kerning->second;
        letters.push_back({this, text[at], at, advance / _size, {}});
    }
}

GlyphPicture BitmapFont::picture(uint32_t glyph, const GlyphLook& look) const {
    auto found = _glyphs.find(glyph);
    // RIM and FACE get the same picture.
    if (found == _glyphs.end() || look.layer == GlyphLayer::GLOW)
        return {};
    GlyphPicture picture = found->second.picture;
    float scale = look.size / _size;
    Rect& place = picture.place;
    // `shift` is already in target pixels, so it is added after scaling.
    place = {place.x * scale + look.shift, place.y * scale, place.width * scale, place.height * scale};
    return picture;
}
