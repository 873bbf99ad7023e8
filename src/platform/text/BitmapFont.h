// A face drawn by hand: a picture with all its letters.
#pragma once

#include "platform/text/Font.h"

#include <map>
#include <unordered_map>

class BitmapFont : public Font {
public:
    // <font><info size="64"/><common lineHeight="70" base="50"/>
    //   <chars><char id="65" x="" y="" width="" height="" xoffset="" yoffset="" xadvance=""/></chars>
    //   <kernings><kerning first="65" second="86" amount="-2"/></kernings></font>
    static std::unique_ptr<BitmapFont> open(std::shared_ptr<Texture> picture, std::string_view xml);

    bool has(char32_t character) const override { return _glyphs.contains(character); }
    void shape(std::u32string_view text, int first, int end, bool bold,
               std::vector<Letter>& letters) const override;
    GlyphPicture picture(uint32_t glyph, const GlyphLook& look) const override;

private:
    struct Glyph {
        GlyphPicture picture; // as large as it was drawn
        float advance = 0;
    };

    std::unordered_map<char32_t, Glyph> _glyphs;
    std::map<std::pair<char32_t, char32_t>, float> _kernings;
    float _size = 1; // of the letters in the picture
};
