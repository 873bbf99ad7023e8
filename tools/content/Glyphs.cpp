/*
 * Draws each wanted character that the font has into a picture of its own, packs these into one
 * picture and describes the result as the XML of a bitmap font. What is measured before the
 * packing is kept under the character's code, which is also the sprite's name, so that each packed
 * place finds its offsets and advance again. Measures start from the baseline, with y growing
 * downwards.
 */
#include "Glyphs.h"

#include "Atlas.h"

#include <cairo-ft.h>
#include <cmath>
#include <map>
#include <sstream>

// Every letter and sign that the game's seven languages use.
static std::vector<char32_t> characters(bool figuresOnly) {
    std::vector<char32_t> all;
    auto add = [&](char32_t first, char32_t last) {
        for (char32_t letter = first; letter <= last; ++letter)
            all.push_back(letter);
    };
    if (figuresOnly) {
        for (char letter : std::string(" 0123456789+-:.,/x%"))
            all.push_back(static_cast<unsigned char>(letter));
        return all;
    }
    add(' ', '~');
    add(U'\u00a0', U'\u00ff');
    add(U'\u0410', U'\u044f');
    // The two Cyrillic letters here lie outside the run above, and the rest lie beyond Latin-1.
    for (char32_t letter : {U'\u0401', U'\u0451', U'\u0152', U'\u0153', U'\u2013', U'\u2019', U'\u201c',
                            U'\u201d', U'\u201e', U'\u2026'})
        all.push_back(letter);
    return all;
}

struct Typeface {
    explicit Typeface(const fs::path& file) {
        if (FT_Init_FreeType(&library) || FT_New_Face(library, file.c_str(), 0, &face))
            throw Complaint(file, "is no font");
        cairo = cairo_ft_font_face_create_for_ft_face(face, 0);
    }
    // Backwards, as the cairo face draws on the FreeType face, and that belongs to the library.
    ~Typeface() {
        cairo_font_face_destroy(cairo);
        FT_Done_Face(face);
        FT_Done_FreeType(library);
    }
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    cairo_font_face_t* cairo = nullptr;
};

GlyphSheet drawGlyphs(const Face& face, const fs::path& font) {
    double size = face.pictureSize, rim = face.rimWidth * size;
    Typeface typeface(font);
    // Only for measuring: a letter's extents must be known before its picture can be made.
    cairo_surface_t* nothing = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
    cairo_t* pen = cairo_create(nothing);
    auto prepare = [&](cairo_t* cairo) {
        cairo_set_font_face(cairo, typeface.cairo);
        cairo_set_font_size(cairo, size);
    };
    prepare(pen);

    struct Letter {
        double left, top, advance;
    };
    std::map<std::string, Letter> letters;
    std::vector<Sprite> sprites;
    for (char32_t character : characters(face.figuresOnly)) {
        cairo_glyph_t glyph{FT_Get_Char_Index(typeface.face, character), 0, 0};
        // Index 0 stands for a character that the font lacks; it is left out instead of drawn as
        // an empty box.
        if (!glyph.index)
            continue;
        cairo_text_extents_t extents;
        cairo_glyph_extents(pen, &glyph, 1, &extents);
        // Whole pixels, with at least one left clear beyond the rim. With a bearing of 1.4 and a
        // rim of 2, left is -2: the letter begins at 3.4 and its rim at 1.4. The 3 added to the
        // size below leaves a clear pixel on the far side, too.
        double left = std::floor(extents.x_bearing - rim - 1), top = std::floor(extents.y_bearing - rim - 1);
        std::string name = std::to_string(uint32_t(character));
        letters[name] = {left, top, extents.x_advance};

        Picture picture(int(std::ceil(extents.width + 2 * rim + 3)),
                        int(std::ceil(extents.height + 2 * rim + 3)));
        cairo_surface_t* surface = picture.surface();
        cairo_t* cairo = cairo_create(surface);
        prepare(cairo);
        glyph.x = -left;
        glyph.y = -top;
        cairo_glyph_path(cairo, &glyph, 1);
        int color = face.rimColor().value_or(0);
        cairo_set_source_rgb(cairo, (color >> 16) / 255., (color >> 8 & 255) / 255., (color & 255) / 255.);
        // A stroke lies half on each side of the outline, so it is twice as wide as the rim. The
        // white filling then covers the inner half, and must come second.
        cairo_set_line_width(cairo, 2 * rim);
        cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
        if (rim > 0)
            cairo_stroke_preserve(cairo);
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_fill(cairo);
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
        sprites.push_back({name, picture.width, picture.height, 0, 0, std::move(picture)});
    }
    cairo_font_extents_t line;
    cairo_font_extents(pen, &line);
    cairo_destroy(pen);
    cairo_surface_destroy(nothing);

    std::vector<AtlasPage> pages = packAtlas(face.name, std::move(sprites));
    // The sheet holds a single PNG, so letters on a second page would have no place.
    if (pages.size() != 1)
        throw Complaint("fonts.json", face.name + ": its letters don't fit into one picture");
    pugi::xml_document places, document;
    places.load_string(pages[0].xml.c_str());
    pugi::xml_node root = document.append_child("font"), info = root.append_child("info"),
                   common = root.append_child("common"), chars = root.append_child("chars");
    info.append_attribute("face") = face.name.c_str();
    info.append_attribute("size") = size;
    common.append_attribute("lineHeight") = std::round(line.height);
    common.append_attribute("base") = std::round(line.ascent);
    for (pugi::xml_node place : places.child("TextureAtlas").children()) {
        const Letter& letter = letters.at(place.attribute("name").value());
        pugi::xml_node node = chars.append_child("char");
        node.append_attribute("id") = place.attribute("name").value();
        for (const char* side : {"x", "y", "width", "height"})
            node.append_attribute(side) = place.attribute(side).value();
        node.append_attribute("xoffset") = letter.left;
        // From the top of the line instead of the baseline: with an ascent of 40, a top of -31
        // becomes 9. The ascent is rounded just as in "base", so that the two agree.
        node.append_attribute("yoffset") = letter.top + std::round(line.ascent);
        node.append_attribute("xadvance") = std::round(letter.advance * 100) / 100;
    }
    std::ostringstream xml;
    document.save(xml, " ");
    return {pages[0].picture.toPng(), std::move(xml).str()};
}
