#include "Picture.h"

#include <algorithm>
#include <cairo.h>
#include <cstring>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <stdexcept>

// Fainter than this is not seen, but would keep a wide border.
static constexpr uint32_t FAINTEST = 3;

cairo_surface_t* Picture::surface() {
    return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                               CAIRO_FORMAT_ARGB32, width, height, width * 4);
}

bool Picture::opaque() const {
    return std::all_of(pixels.begin(), pixels.end(), [](uint32_t pixel) { return pixel >> 24 == 255; });
}

Picture Picture::grey() const {
    Picture result = *this;
    for (uint32_t& pixel : result.pixels) {
        uint32_t red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
        uint32_t light = (red * 54 + green * 183 + blue * 19) >> 8;
        pixel = (pixel & 0xff000000) | light * 0x10101;
    }
    return result;
}

Picture Picture::scaled(int newWidth, int newHeight) const {
    Picture result(newWidth, newHeight);
    Picture source = *this;
    cairo_surface_t *from = source.surface(), *to = result.surface();
    cairo_t* cairo = cairo_create(to);
    cairo_scale(cairo, double(newWidth) / width, double(newHeight) / height);
    cairo_set_source_surface(cairo, from, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_GOOD);
    cairo_paint(cairo);
    cairo_destroy(cairo);
    cairo_surface_destroy(to);
    cairo_surface_destroy(from);
    return result;
}

void Picture::copy(const Picture& source, int x, int y) {
    for (int line = 0; line < source.height; ++line)
        std::copy_n(source.row(line), source.width, row(y + line) + x);
}

std::string Picture::toPng() const {
    std::string bytes;
    cairo_surface_t* surface = const_cast<Picture*>(this)->surface();
    auto append = [](void* to, const unsigned char* data, unsigned length) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_status_t status = cairo_surface_write_to_png_stream(surface, append, &bytes);
    cairo_surface_destroy(surface);
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(std::string("PNG: ") + cairo_status_to_string(status));
    return bytes;
}

std::string Picture::toJpeg(int quality) const {
    std::vector<unsigned char> rgb;
    rgb.reserve(pixels.size() * 3);
    for (uint32_t pixel : pixels)
        rgb.insert(rgb.end(), {static_cast<unsigned char>(pixel >> 16),
                               static_cast<unsigned char>(pixel >> 8), static_cast<unsigned char>(pixel)});
    GdkPixbuf* pixbuf = gdk_pixbuf_new_from_data(rgb.data(), GDK_COLORSPACE_RGB, FALSE, 8, width, height,
                                                 width * 3, nullptr, nullptr);
    gchar* data = nullptr;
    gsize length = 0;
    GError* error = nullptr;
    gdk_pixbuf_save_to_buffer(pixbuf, &data, &length, "jpeg", &error, "quality",
                              std::to_string(quality).c_str(), nullptr);
    g_object_unref(pixbuf);
    if (error) {
        std::string message = error->message;
        g_error_free(error);
        throw std::runtime_error("JPEG: " + message);
    }
    std::string bytes(data, length);
    g_free(data);
    return bytes;
}

Sprite trimmed(std::string name, const Picture& whole) {
    int left = whole.width, right = 0, top = whole.height, bottom = 0;
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x)
            if (whole.at(x, y) >> 24 >= FAINTEST) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    if (left >= right)
        left = top = 0, right = bottom = 1;
    // One empty pixel stays round it, so that its edge is still smooth when it is turned.
    left = std::max(left - 1, 0), right = std::min(right + 1, whole.width);
    top = std::max(top - 1, 0), bottom = std::min(bottom + 1, whole.height);

    Sprite sprite{std::move(name), whole.width, whole.height, left, top, Picture(right - left, bottom - top)};
    for (int y = top; y < bottom; ++y)
        std::copy_n(whole.row(y) + left, right - left, sprite.picture.row(y - top));
    return sprite;
}
