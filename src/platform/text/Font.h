// Faces as texts see them: what their letters measure and how they look.
#pragma once

#include "platform/text/Text.h"

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

class Font;

// A letter in its line. All lengths are parts of the size; y grows downwards.
struct Letter {
    const Font* font = nullptr;
    uint32_t glyph = 0;
    int character = 0; // its place in the text
    float advance = 0;
    Point offset;
    bool isLeftward = false; // read from right to left
};

// What is drawn for one letter, the lowest layer first.
enum class GlyphLayer : uint8_t { GLOW, RIM, FACE };

struct GlyphLook {
    GlyphLayer layer = GlyphLayer::FACE;
    bool bold = false;
    float size = 0;  // pixels, in steps of a quarter
    float shift = 0; // how far it stands to the right of a whole pixel, likewise
    float reach = 0; // how far a glow goes, in pixels
};

struct GlyphPicture {
    std::shared_ptr<Texture> texture; // none where nothing is to be seen, as for a space
    std::array<Point, 4> corners;     // as those of a texture
    Rect place;                       // in pixels, seen from the letter's origin on the baseline
};

class Font {
public:
    virtual ~Font() = default;

    virtual bool has(char32_t character) const = 0;
    // Adds the letters of `text` from `first` up to `end`; the rest is only looked at.
    virtual void shape(std::u32string_view text, int first, int end, bool bold,
                       std::vector<Letter>& letters) const = 0;
    virtual GlyphPicture picture(uint32_t glyph, const GlyphLook& look) const = 0;

    float lineHeight = 1.2f;
    float capHeight = 0.7f;
    fonts::Rim rim;
};

namespace fonts {

// The face of this name, or else the first one; none before any is registered. Faces stay for good.
const Font* find(std::string_view name);
// `font` itself, or where it lacks the character another one that has it.
const Font* withCharacter(const Font* font, char32_t character);

}
