// A face made of outlines, cut anew for every size it is shown in.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/text/Font.h"
#include "platform/text/GlyphAtlas.h"

class VectorFont : public Font {
public:
    // None where the bytes are no sound font.
    static std::unique_ptr<VectorFont> open(Bytes bytes, fonts::Rim rim);
    ~VectorFont() override;

    bool has(char32_t character) const override;
    void shape(std::u32string_view text, int first, int end, bool bold,
               std::vector<Letter>& letters) const override;
    GlyphPicture picture(uint32_t glyph, const GlyphLook& look) const override;

private:
    const GlyphPicture* draw(const GlyphAtlas::Key& key, const GlyphLook& look, float border, int blur) const;

    struct Face;
    explicit VectorFont(std::unique_ptr<Face> face);
    std::unique_ptr<Face> _face;
};
