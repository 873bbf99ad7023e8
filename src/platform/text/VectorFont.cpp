/*
 * Turns the bytes of a font into measured letters and pictures. FreeType and HarfBuzz both read
 * the same bytes: HarfBuzz places the letters in shape(), FreeType draws their outlines in draw().
 * Measures are parts of the size and fit any size, while pictures are made for one size and look;
 * picture() asks the shared atlas first and draws only what it lacks. The library, the shaping
 * buffer and the stroker are shared by all fonts and have no lock, so calls must not overlap on
 * several threads.
 */
#include "platform/text/VectorFont.h"

#include "platform/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

namespace {

constexpr float BOLDER = 1 / 24.0f; // what a bold letter gains, as a part of the size
constexpr int LARGEST_GLYPH = 1000; // pixels of one letter's picture

FT_Library library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// FreeType counts in 64ths of a pixel: 1.5 pixels become 96.
FT_Pos toFixed(float pixels) {
    return std::lround(pixels * 64);
}

// How much of each pixel a letter covers, around its origin.
struct Coverage {
    // The picture's upper left corner as seen from the letter's origin, with y growing downwards;
    // what rises above the baseline gives a negative top.
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<uint8_t> pixels;

    // Room for the outline and some pixels around it; none where it is empty or beyond all measure.
    Coverage(const FT_Outline& outline, int margin) {
        FT_BBox box;
        FT_Outline_Get_CBox(&outline, &box);
        // Outlines have y growing upwards, so the signs turn here. Edges go outwards to whole
        // pixels: xMin -10 and xMax 650 give -1 and 11, yMin -70 gives a bottom of 2.
        FT_Pos right = (box.xMax + 63) >> 6, bottom = -(box.yMin >> 6);
        FT_Pos farLeft = box.xMin >> 6, high = -((box.yMax + 63) >> 6);
        // Returning here leaves width at 0, and draw() takes that as the sign to draw nothing.
        if (outline.n_points == 0 || right - farLeft > LARGEST_GLYPH || bottom - high > LARGEST_GLYPH)
            return;
        left = static_cast<int>(farLeft) - margin;
        top = static_cast<int>(high) - margin;
        width = static_cast<int>(right) + margin - left;
        height = static_cast<int>(bottom) + margin - top;
        pixels.resize(static_cast<size_t>(width) * height);
    }

    // Keeps for each pixel what covers it more.
    void add(FT_Outline& outline) {
        // Drawn apart and then merged by the greater value, so that stroke and letter can overlap
        // without adding up beyond 255.
        std::vector<uint8_t> drawn(pixels.size());
        FT_Bitmap bitmap{};
        bitmap.rows = height;
        bitmap.width = width;
        bitmap.pitch = width;
        bitmap.buffer = drawn.data();
        bitmap.num_grays = 256;
        bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
        // FreeType draws from the lower left corner of the bitmap, so the outline is moved there.
        // With top -11 and height 13 it rises by 2 pixels. The caller's outline itself is moved,
        // so it can be added only once.
        FT_Outline_Translate(&outline, -left * 64, (top + height) * 64);
        FT_Outline_Get_Bitmap(library(), &outline, &bitmap);
        std::ranges::transform(pixels, drawn, pixels.begin(), [](auto a, auto b) { return std::max(a, b); });
    }

    void blur(int radius) {
        // Two rounds of an even average give a soft slope and spread each pixel by twice the
        // radius, for which draw() leaves margin.
        for (int round = 0; round < 2; ++round) {
            for (int row = 0; row < height; ++row)
                blurLine(&pixels[row * width], 1, width, radius);
            for (int column = 0; column < width; ++column)
                blurLine(&pixels[column], width, height, radius);
        }
    }

private:
    static void blurLine(uint8_t* line, int step, int length, int radius) {
        std::vector<uint8_t> old(length);
        for (int at = 0; at < length; ++at)
            old[at] = line[at * step];
        int sum = 0;
        // Starts before the line so that the sum already holds the right half of the window when
        // the first pixel is written.
        for (int at = -radius; at < length; ++at) {
            sum += at + radius < length ? old[at + radius] : 0;
            sum -= at - radius - 1 >= 0 ? old[at - radius - 1] : 0;
            if (at >= 0)
                line[at * step] = static_cast<uint8_t>(sum / (2 * radius + 1));
        }
    }
};

}

struct VectorFont::Face {
    // Neither library copies the bytes, so they must live as long as both handles.
    Bytes bytes;
    FT_Face outlines = nullptr;
    hb_font_t* shaper = nullptr;
    uint32_t number = 0;

    // Runs before the bytes are released. Where open() gives up early a handle may still be null,
    // which both libraries accept.
    ~Face() {
        hb_font_destroy(shaper);
        FT_Done_Face(outlines);
    }
};

std::unique_ptr<VectorFont> VectorFont::open(Bytes bytes, fonts::Rim rim) {
    static uint32_t opened = 0;
    auto face = std::make_unique<Face>();
    face->bytes = std::move(bytes);
    // Part of every atlas key, so that equal glyph numbers of two faces don't share a picture.
    face->number = ++opened;
    auto size = static_cast<FT_Long>(face->bytes.size());
    if (FT_New_Memory_Face(library(), face->bytes.data(), size, 0, &face->outlines) != 0)
        return nullptr;
    // The measures are divided by units_per_EM, and has() needs a charmap.
    if (!FT_IS_SCALABLE(face->outlines) || !face->outlines->charmap || face->outlines->units_per_EM == 0)
        return nullptr;

    auto* blob = hb_blob_create(reinterpret_cast<const char*>(face->bytes.data()), face->bytes.size(),
                                HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    auto* tables = hb_face_create(blob, 0);
    face->shaper = hb_font_create(tables);
    // Only gives up these two references; the shaper keeps the tables, and they keep the blob.
    hb_face_destroy(tables);
    hb_blob_destroy(blob);
    int units = face->outlines->units_per_EM;
    // Positions now come in the font's own units, which shape() divides by the same number.
    hb_font_set_scale(face->shaper, units, units);

    std::unique_ptr<VectorFont> font(new VectorFont(std::move(face)));
    font->rim = rim;
    return font;
}

VectorFont::VectorFont(std::unique_ptr<Face> face) : _face(std::move(face)) {
    auto units = static_cast<float>(_face->outlines->units_per_EM);
    // Some faces leave room for towers of accents that no text here has.
    lineHeight = std::clamp(_face->outlines->height / units, 1.0f, 1.25f);
    // The height of capitals is in this table only from its version 2 on; otherwise capHeight
    // stays as it was.
    auto* measures = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(_face->outlines, FT_SFNT_OS2));
    if (measures && measures->version >= 2 && measures->sCapHeight > 0)
        capHeight = std::min(measures->sCapHeight / units, 1.0f);
}

VectorFont::~VectorFont() = default;

bool VectorFont::has(char32_t character) const {
    return FT_Get_Char_Index(_face->outlines, character) != 0;
}

// Appends the letters of [first, end). HarfBuzz sees the entire text, so neighbours outside the
// range can still shape the letters at its ends.
void VectorFont::shape(std::u32string_view text, int first, int end, bool bold,
                       std::vector<Letter>& letters) const {
    static hb_buffer_t* buffer = hb_buffer_create();
    // Also drops the direction and script of the last text, which are then guessed from the new
    // one.
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), static_cast<int>(text.size()),
                        first, end - first);
    hb_buffer_guess_segment_properties(buffer);
    const bool isLeftward = hb_buffer_get_direction(buffer) == HB_DIRECTION_RTL;
    // Every character keeps a place of its own for the caret.
    std::vector<hb_feature_t> features{{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END}};
    // Kerning would tuck the point of a price under the figure before it, and 9.99 would read 999.
    for (unsigned at = 1; at + 1 < text.size(); ++at)
        if ((text[at] == '.' || text[at] == ',') && text[at + 1] >= '0' && text[at + 1] <= '9')
            features.push_back({HB_TAG('k', 'e', 'r', 'n'), 0, at - 1, at + 2});
    // The ranges of features count places in the entire text: in 9.99 the point is at 1, and
    // kerning is off for places 0 to 2.
    hb_shape(_face->shaper, buffer, features.data(), static_cast<unsigned>(features.size()));

    unsigned count = 0;
    const auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    float unit = 1.0f / _face->outlines->units_per_EM;
    bool embolden = bold && !(_face->outlines->style_flags & FT_STYLE_FLAG_BOLD);
    const auto begin = static_cast<std::ptrdiff_t>(letters.size());
    for (unsigned index = 0; index < count; ++index) {
        const auto& place = places[index];
        // Marks without an advance get none from boldness either, or they would push the next
        // letter away. An advance of 500 in 1000 units is 0.5, so 24 pixels at size 48, and 26
        // when emboldened.
        float advance = place.x_advance * unit + (embolden && place.x_advance > 0 ? BOLDER : 0);
        letters.push_back({this, glyphs[index].codepoint, static_cast<int>(glyphs[index].cluster), advance,
                           Point(place.x_offset * unit, -place.y_offset * unit)});
    }
    // Letters are told in the order in which they are read.
    if (isLeftward)
        std::reverse(letters.begin() + begin, letters.end());
}

// A glow is a wider stroke, then blurred. At size 40 with a rim of 0.05 and a reach of 8, the
// border is 2 and the blur 4: the stroke goes out 6 pixels and a radius of 2 softens it by 4
// either way, so it fades between 2 and 10.
GlyphPicture VectorFont::picture(uint32_t glyph, const GlyphLook& look) const {
    float border = look.layer == GlyphLayer::FACE ? 0 : rim.width * look.size;
    float blur = look.layer == GlyphLayer::GLOW ? look.reach / 2 : 0;

    auto quarters = [](float pixels) {
        return static_cast<uint16_t>(std::clamp(pixels * 4, 0.0f, 65535.0f));
    };
    GlyphAtlas& atlas = GlyphAtlas::shared();
    // Measures are kept in quarter pixels, so 12.3 and 12.25 share a picture. Without border and
    // blur every layer looks like the face and uses its key.
    GlyphAtlas::Key key{_face->number,
                        glyph,
                        quarters(look.size),
                        quarters(border + blur),
                        static_cast<uint8_t>(quarters(look.shift)),
                        border + blur > 0 ? look.layer : GlyphLayer::FACE,
                        look.bold};
    auto* picture = atlas.find(key);
    if (!picture)
        picture = draw(key, look, border + blur, static_cast<int>(std::lround(blur / 2)));
    return *picture;
}

const GlyphPicture* VectorFont::draw(const GlyphAtlas::Key& key, const GlyphLook& look, float border,
                                     int blur) const {
    GlyphAtlas& atlas = GlyphAtlas::shared();
    FT_Face outlines = _face->outlines;
    // At 72 dots per inch a point is a pixel. The size is set each time because the face keeps
    // that of the last picture.
    bool loaded = FT_Set_Char_Size(outlines, 0, toFixed(look.size), 72, 72) == 0 &&
                  FT_Load_Glyph(outlines, key.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) == 0 &&
                  outlines->glyph->format == FT_GLYPH_FORMAT_OUTLINE;
    if (!loaded)
        return atlas.add(key, {}, 0, 0, 0, 0);

    FT_Outline& letter = outlines->glyph->outline;
    if (look.bold && !(outlines->style_flags & FT_STYLE_FLAG_BOLD))
        FT_Outline_Embolden(&letter, toFixed(look.size * BOLDER));
    // Comes before the box is measured and the glyph copied, so that room and stroke both follow
    // the shift.
    FT_Outline_Translate(&letter, toFixed(look.shift), 0);

    Coverage coverage(letter, static_cast<int>(std::ceil(border)) + 2 * blur);
    FT_Glyph stroke = nullptr;
    // FT_Get_Glyph copies the outline, and this must happen before the letter is added, since
    // add() moves it.
    if (border > 0 && coverage.width > 0 && FT_Get_Glyph(outlines->glyph, &stroke) == 0) {
        static FT_Stroker pen = nullptr;
        if (!pen)
            FT_Stroker_New(library(), &pen);
        FT_Stroker_Set(pen, toFixed(border), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // On success the stroked glyph replaces the copy, on failure the copy stays; either way
        // one FT_Done_Glyph frees what is left.
        if (FT_Glyph_Stroke(&stroke, pen, true) == 0)
            coverage.add(reinterpret_cast<FT_OutlineGlyph>(stroke)->outline);
        FT_Done_Glyph(stroke);
    }
    // Fills the inside, which the stroke along the edge leaves open.
    if (coverage.width > 0)
        coverage.add(letter);
    if (blur > 0)
        coverage.blur(blur);
    return atlas.add(key, coverage.pixels, coverage.width, coverage.height, coverage.left, coverage.top);
}
