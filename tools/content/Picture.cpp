/*
 * Works on pictures in memory: scales, greys, cuts, pastes and trims them, and writes them as PNG
 * or JPEG. A pixel is one 32-bit number with alpha on top, then red, green and blue, and the
 * colours stay multiplied by alpha until plainRow divides it out for PNG. toFile picks the format,
 * and trimmed makes a Sprite that remembers where its picture lay.
 */
#include "Picture.h"

#include <algorithm>
#include <cairo.h>
#include <cstring>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <png.h>
#include <stdexcept>

// Fainter than this is not seen, but would keep a wide border.
static constexpr uint32_t FAINTEST = 3;

cairo_surface_t* Picture::surface() {
    return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                               CAIRO_FORMAT_ARGB32, width, height, width * 4);
}

bool Picture::opaque() const {
    // A picture without pixels counts as opaque.
    return std::all_of(pixels.begin(), pixels.end(), [](uint32_t pixel) { return pixel >> 24 == 255; });
}

Picture Picture::grey() const {
    Picture result = *this;
    for (uint32_t& pixel : result.pixels) {
        uint32_t red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
        // The weights add up to 256, which the shift divides out: pure red of 255 gives 255 * 54
        // >> 8 = 53. An average of the three colours never exceeds alpha if they don't, so the
        // result is still properly multiplied.
        uint32_t light = (red * 54 + green * 183 + blue * 19) >> 8;
        pixel = (pixel & 0xff000000) | light * 0x10101;
    }
    return result;
}

Picture Picture::scaled(int newWidth, int newHeight) const {
    Picture result(newWidth, newHeight);
    // surface() can't be called on a const picture, so a copy is drawn from.
    Picture source = *this;
    cairo_surface_t *from = source.surface(), *to = result.surface();
    cairo_t* cairo = cairo_create(to);
    // Has to come before the source is set, since cairo ties a source to the coordinates in force
    // at that moment.
    cairo_scale(cairo, double(newWidth) / width, double(newHeight) / height);
    cairo_set_source_surface(cairo, from, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_GOOD);
    cairo_paint(cairo);
    cairo_destroy(cairo);
    cairo_surface_destroy(to);
    cairo_surface_destroy(from);
    return result;
}

Picture Picture::part(int left, int top, int partWidth, int partHeight) const {
    Picture result(partWidth, partHeight);
    // Bounds aren't checked, so the part must lie wholly inside this picture.
    for (int y = 0; y < partHeight; ++y)
        std::copy_n(row(top + y) + left, partWidth, result.row(y));
    return result;
}

void Picture::copy(const Picture& source, int x, int y) {
    // Pixels are replaced, alpha included, not blended. The source must fit in at x, y.
    for (int line = 0; line < source.height; ++line)
        std::copy_n(source.row(line), source.width, row(y + line) + x);
}

// A row as files hold it: red first, the colours not multiplied by alpha.
static void plainRow(const uint32_t* from, int width, std::vector<unsigned char>& to) {
    for (int x = 0; x < width; ++x) {
        uint32_t pixel = from[x], alpha = pixel >> 24;
        for (int i = 0; i < 3; ++i) {
            // Adding half of alpha rounds to the nearest: 64 under alpha 128 gives (64 * 255 + 64)
            // / 128 = 128. Where alpha is 0 the colour becomes 0, which also avoids dividing by
            // zero.
            uint32_t color = pixel >> (16 - 8 * i) & 255;
            to[4 * x + i] =
                static_cast<unsigned char>(alpha ? std::min(255u, (color * 255 + alpha / 2) / alpha) : 0);
        }
        to[4 * x + 3] = static_cast<unsigned char>(alpha);
    }
}

std::string Picture::toPng() const {
    std::string bytes;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_write_fn(
        png, &bytes,
        [](png_structp png, png_bytep data, size_t length) {
            static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<char*>(data), length);
        },
        nullptr);
    png_set_IHDR(png, info, width, height, 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_FILTER_NONE); // paper's grain packs best so
    png_write_info(png, info);
    std::vector<unsigned char> line(size_t(width) * 4);
    for (int y = 0; y < height; ++y) {
        plainRow(row(y), width, line);
        png_write_row(png, line.data());
    }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return bytes;
}

std::string Picture::toJpeg(int quality) const {
    std::vector<unsigned char> rgb;
    rgb.reserve(pixels.size() * 3);
    // Alpha is dropped without being divided out, so the colours are right only for opaque pixels;
    // toFile checks that first.
    for (uint32_t pixel : pixels)
        rgb.insert(rgb.end(), {static_cast<unsigned char>(pixel >> 16),
                               static_cast<unsigned char>(pixel >> 8), static_cast<unsigned char>(pixel)});
    // The pixbuf borrows rgb and doesn't free it, so rgb must live until the pixbuf is gone.
    GdkPixbuf* pixbuf = gdk_pixbuf_new_from_data(rgb.data(), GDK_COLORSPACE_RGB, FALSE, 8, width, height,
                                                 width * 3, nullptr, nullptr);
    gchar* data = nullptr;
    gsize length = 0;
    GError* error = nullptr;
    gdk_pixbuf_save_to_buffer(pixbuf, &data, &length, "jpeg", &error, "quality",
                              std::to_string(quality).c_str(), nullptr);
    g_object_unref(pixbuf);
    if (error) {
        // Copied before the error that owns the text is freed.
        std::string message = error->message;
        g_error_free(error);
        throw std::runtime_error("JPEG: " + message);
    }
    std::string bytes(data, length);
    g_free(data);
    return bytes;
}

std::pair<std::string, std::string> Picture::toFile() const {
    return opaque() ? std::pair(".jpg", toJpeg(90)) : std::pair(".png", toPng());
}

Sprite trimmed(std::string name, const Picture& whole) {
    // The limits start the wrong way round, so the first visible pixel sets all four. Right and
    // bottom lie one past the last pixel: columns 3 to 5 give left 3 and right 6.
    int left = whole.width, right = 0, top = whole.height, bottom = 0;
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x)
            if (whole.at(x, y) >> 24 >= FAINTEST) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    // Nothing was visible, so the pixel in the corner stands for the picture and the sprite isn't
    // left without any.
    if (left >= right)
        left = top = 0, right = bottom = 1;
    auto filled = [&] {
        for (int y = top; y < bottom; ++y)
            for (int x = left; x < right; ++x)
                if (whole.at(x, y) >> 24 < 255)
                    return false;
        return true;
    };
    // One empty pixel stays round it, so that its edge is still smooth when it is turned. Backgrounds need
    // none.
    if (!filled()) {
        // Left 3 and right 6 become 2 and 7; at the edge of the whole picture there is no room to
        // widen, and the limits hold.
        left = std::max(left - 1, 0), right = std::min(right + 1, whole.width);
        top = std::max(top - 1, 0), bottom = std::min(bottom + 1, whole.height);
    }

    return {std::move(name),
            whole.width,
            whole.height,
            left,
            top,
            whole.part(left, top, right - left, bottom - top)};
}
