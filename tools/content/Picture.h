// A picture in memory as cairo holds it: blue, green, red, alpha, the colours multiplied by alpha.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct _cairo_surface;

struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

    uint32_t* row(int y) { return pixels.data() + size_t(y) * width; }
    const uint32_t* row(int y) const { return pixels.data() + size_t(y) * width; }
    uint32_t at(int x, int y) const { return row(y)[x]; }

    // Cairo draws straight into the pixels. Destroy the surface before they are read or moved.
    _cairo_surface* surface();

    bool opaque() const;
    Picture grey() const;
    Picture scaled(int width, int height) const;
    Picture part(int left, int top, int width, int height) const;
    void copy(const Picture& source, int x, int y);

    std::string toPng() const;
    std::string toJpeg(int quality) const;
    // Opaque pictures as JPEG, others as PNG; with the ending of such a file's name.
    std::pair<std::string, std::string> toFile() const;
};

// A drawing's picture without its empty border.
struct Sprite {
    std::string name;
    int width = 0, height = 0; // with the border
    int left = 0, top = 0;     // where the picture lies inside that size
    Picture picture;
    bool isPuppetPart = false; // then it must lie on the first page of its atlas
};

Sprite trimmed(std::string name, const Picture& whole);
