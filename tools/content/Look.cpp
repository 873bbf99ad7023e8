/*
 * Shows drawings as pictures, one alone or many on a sheet. The sheet first draws them all, then
 * lays them out in rows from left to right, and only then knows how large it must be. Files,
 * pictures and spots share one index throughout.
 */
#include "Look.h"

#include <algorithm>
#include <cairo.h>
#include <cmath>

static constexpr int SHEET_WIDTH = 1400;
static constexpr int GAP = 16, LABEL = 20;

Picture preview(const fs::path& file, const Paper& paper, const LookOptions& options) {
    Drawing drawing(file, paper);
    // Small ones are shown as the game does: drawn at full size, then made smaller.
    Picture picture = drawing.picture();
    if (options.size > 0) {
        // The longer side becomes the wanted size: 200 by 100 at 50 gives 50 by 25. A very thin
        // drawing still keeps one pixel.
        double scale = options.size / std::max(drawing.width(), drawing.height());
        picture = picture.scaled(std::max(1., std::round(drawing.width() * scale)),
                                 std::max(1., std::round(drawing.height() * scale)));
    }
    return options.grey ? picture.grey() : picture;
}

Picture sheet(std::vector<fs::path> files, const Paper& paper, const LookOptions& options) {
    std::sort(files.begin(), files.end());
    std::vector<Picture> pictures(files.size());
    // Each task writes only to its own place, so the list has its full length beforehand.
    inParallel(files.size(), [&](size_t i) { pictures[i] = preview(files[i], paper, options); });

    struct Spot {
        int x, y;
    };
    std::vector<Spot> spots;
    int x = GAP, y = GAP, rowHeight = 0;
    for (const Picture& picture : pictures) {
        int width = std::max(picture.width, options.size > 0 ? 0 : 90);
        // A picture too wide for any row stays at the row's beginning, since a new row wouldn't
        // help; the sheet then grows beyond SHEET_WIDTH.
        if (x + width + GAP > SHEET_WIDTH && x > GAP) {
            x = GAP, y += rowHeight + GAP;
            rowHeight = 0;
        }
        spots.push_back({x, y});
        x += width + GAP;
        rowHeight = std::max(rowHeight, picture.height + (options.size > 0 ? 0 : LABEL));
    }

    int width = GAP;
    for (size_t i = 0; i < spots.size(); ++i)
        width = std::max(width, spots[i].x + std::max(pictures[i].width, 90) + GAP);
    // The last row isn't in y yet. Without files, a bare sheet of 16 by 32 remains.
    Picture all(width, y + rowHeight + GAP);
    cairo_surface_t* surface = all.surface();
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgb(cairo, 0xea / 255., 0xd0 / 255., 0x9c / 255.);
    cairo_paint(cairo);
    cairo_select_font_face(cairo, "Andika", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(cairo, 13);
    for (size_t i = 0; i < spots.size(); ++i) {
        cairo_surface_t* picture = pictures[i].surface();
        cairo_set_source_surface(cairo, picture, spots[i].x, spots[i].y);
        cairo_paint(cairo);
        cairo_surface_destroy(picture);
        if (options.size > 0)
            continue;
        // Set anew for each label, as the picture just painted has taken its place as the source.
        cairo_set_source_rgb(cairo, 0x5b / 255., 0x2b / 255., 0x1b / 255.);
        cairo_move_to(cairo, spots[i].x, spots[i].y + pictures[i].height + 14);
        cairo_show_text(cairo, files[i].stem().c_str());
    }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    return options.grey ? all.grey() : all;
}
