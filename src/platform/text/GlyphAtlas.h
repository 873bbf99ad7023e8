// Keeps the pictures of letters, many on one texture, so that texts are drawn together.
#pragma once

#include "platform/text/Font.h"

#include <span>
#include <unordered_map>

class GlyphAtlas {
public:
    struct Key {
        uint32_t face = 0;
        uint32_t glyph = 0;
        uint16_t size = 0; // the rest in quarters of a pixel
        uint16_t reach = 0;
        uint8_t shift = 0;
        GlyphLayer layer = GlyphLayer::FACE;
        bool bold = false;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        size_t operator()(const Key& key) const;
    };

    static GlyphAtlas& shared();

    const GlyphPicture* find(const Key& key) const;
    // `coverage` has a byte for each pixel; `left` and `top` are its place seen from the letter's origin.
    const GlyphPicture* add(const Key& key, std::span<const uint8_t> coverage, int width, int height,
                            int left, int top);
    // Hands what was added to the graphics processor; before anything is drawn with it.
    void upload();

    bool packsPages = false; // those that are begun from now on

private:
    struct Page;
    Page* pageWithRoom(int width, int height);

    std::vector<std::shared_ptr<Page>> _pages;
    std::unordered_map<Key, GlyphPicture, Hash> _pictures;
};
