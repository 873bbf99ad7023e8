/*
 * Packs the coverage of glyphs into a few texture pages and remembers under each key where its
 * picture lies. `add` writes into a bitmap in memory and marks the area as fresh; `upload` hands
 * such areas to the GPU, so it has to run between adding a glyph and drawing it. When the last
 * page is full, all pages and pictures are dropped together, which ends the life of pointers that
 * `find` and `add` gave out before.
 */
#include "platform/text/GlyphAtlas.h"

#include "platform/display/Gpu.h"
#include "platform/display/Texture.h"

#include <algorithm>

namespace {

constexpr int FIRST_PAGE = 512; // small, so that the first words need not wait for it
constexpr int PAGE = 1024;
constexpr int MARGIN = 1; // keeps neighbours from showing at a letter's edge
constexpr size_t MOST_PAGES = 4;

}

// A texture that fills up in rows.
struct GlyphAtlas::Page {
    Page(int size, bool packed) : size(size), texture(Texture::empty(size, size)) {
        texture->gpu->pixels = Bitmap(size, size);
        texture->gpu->packed = packed;
    }

    int size;
    std::shared_ptr<Texture> texture;
    Rect fresh; // not yet handed over
    int x = MARGIN, y = MARGIN, rowHeight = 0;

    // Moves to the next row where this one has no room left.
    bool makeRoom(int width, int height) {
        // On a page of 512, a width of 20 at x 500 would end at 521 with its margin, so it starts
        // a new row. The row is as tall as its tallest glyph.
        if (x + width + MARGIN > size) {
            x = MARGIN;
            y += rowHeight + MARGIN;
            rowHeight = 0;
        }
        return x + width + MARGIN <= size && y + height + MARGIN <= size;
    }
};

GlyphAtlas& GlyphAtlas::shared() {
    static GlyphAtlas atlas;
    return atlas;
}

size_t GlyphAtlas::Hash::operator()(const Key& key) const {
    uint64_t bits = static_cast<uint64_t>(key.face) << 32 ^ key.glyph;
    bits = bits * 0x9E3779B97F4A7C15ull ^ (static_cast<uint64_t>(key.size) << 32 | key.reach << 16 |
                                           key.shift << 8 | static_cast<int>(key.layer) << 1 | key.bold);
    bits *= 0x9E3779B97F4A7C15ull;
    return bits ^ bits >> 32;
}

// Null means never added; an empty picture means known, with nothing to draw.
const GlyphPicture* GlyphAtlas::find(const Key& key) const {
    auto found = _pictures.find(key);
    return found == _pictures.end() ? nullptr : &found->second;
}

const GlyphPicture* GlyphAtlas::add(const Key& key, std::span<const uint8_t> coverage, int width, int height,
                                    int left, int top) {
    Page* page = width > 0 && height > 0 ? pageWithRoom(width, height) : nullptr;
    // The empty entry is remembered too, so the next `find` answers for this key.
    if (!page)
        return &(_pictures[key] = {});

    for (int row = 0; row < height; ++row) {
        // Four bytes a pixel: x 1, y 1 on a page of 512 starts at byte 2052.
        uint8_t* pixel = &page->texture->gpu->pixels.pixels()[((page->y + row) * page->size + page->x) * 4];
        for (int column = 0; column < width; ++column, pixel += 4) {
            std::fill_n(pixel, 3, 255);
            pixel[3] = coverage[row * width + column];
        }
    }

    Rect area(page->x, page->y, width, height);
    page->fresh = page->fresh.united(area);
    page->x += width + MARGIN;
    page->rowHeight = std::max(page->rowHeight, height);
    // Corners are fractions of the page, so 256 on a page of 512 is 0.5.
    auto corner = [&](float x, float y) { return Point(x, y) * (1.0f / page->size); };
    return &(_pictures[key] = {page->texture,
                               {corner(area.x, area.y), corner(area.right(), area.y),
                                corner(area.x, area.bottom()), corner(area.right(), area.bottom())},
                               Rect(left, top, width, height)});
}

GlyphAtlas::Page* GlyphAtlas::pageWithRoom(int width, int height) {
    // Anything over 1022 pixels fits no page, and the loop below would never end.
    if (std::max(width, height) + 2 * MARGIN > PAGE)
        return nullptr;
    // Only the newest page is tried. A glyph of 600 pixels fails on the small first page and gets
    // a larger second one.
    while (_pages.empty() || !_pages.back()->makeRoom(width, height)) {
        // Texts hold the pages they show, so the old ones go when nobody needs them any more.
        if (_pages.size() == MOST_PAGES) {
            // Must come before the clearing: texts may still hold these textures, and their fresh
            // pixels would never arrive.
            upload();
            _pages.clear();
            _pictures.clear();
        }
        _pages.push_back(std::make_shared<Page>(_pages.empty() ? FIRST_PAGE : PAGE, packsPages));
    }
    return _pages.back().get();
}

void GlyphAtlas::upload() {
    // The exchange leaves `fresh` empty, so the next upload skips the page until something is
    // added.
    for (auto& page : _pages)
        if (!page->fresh.empty())
            page->texture->gpu->upload(std::exchange(page->fresh, {}));
}
