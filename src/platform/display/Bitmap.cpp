/*
 * Turns PNG, JPEG and GIF bytes into RGBA pixels, draws on them and encodes them again.
 * Bitmap::decode() picks a decoder by the first bytes; each decoder reads the size from the header
 * and passes it through tooLarge() before it allocates the pixels. All drawing runs through
 * change(), whose call of the writing pixels() separates this bitmap from its copies and drops its
 * source. Encoding and scaling use the reading pixels() of the original, so they leave both alone.
 */
#include "platform/display/Bitmap.h"

#include <SDL_surface.h>
#include <gif_lib.h>
#include <png.h>
#include <turbojpeg.h>

#include <array>
#include <cstring>
#include <memory>

namespace {

// 67,108,864 pixels, which take 256 MiB at four bytes each.
constexpr int64_t MAX_PIXELS = 64 << 20;

using Picture = std::optional<Bitmap>;

Picture refuse(std::string* problem, std::string_view why) {
    if (problem)
        *problem = why;
    return std::nullopt;
}

// Both sides can pass while the area doesn't: 16384 x 4096 is just allowed, 16384 x 8192 is not.
// The 64-bit parameters keep the product from overflowing and a huge unsigned PNG width from
// turning negative.
bool tooLarge(int64_t width, int64_t height, int maxSide) {
    return width <= 0 || height <= 0 || width > maxSide || height > maxSide || width * height > MAX_PIXELS;
}

Picture decodePng(std::span<const uint8_t> bytes, int maxSide, std::string* problem) {
    png_image png{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()))
        return refuse(problem, png.message);
    if (tooLarge(png.width, png.height, maxSide)) {
        // Leaving between begin and finish means that libpng's reading state must be freed by
        // hand.
        png_image_free(&png);
        return refuse(problem, "the picture is too large");
    }
    png.format = PNG_FORMAT_RGBA;
    Bitmap bitmap(png.width, png.height);
    // A row stride of 0 means rows without padding, which is how Bitmap stores them.
    if (!png_image_finish_read(&png, nullptr, bitmap.pixels().data(), 0, nullptr))
        return refuse(problem, png.message);
    return bitmap;
}

Picture decodeJpeg(std::span<const uint8_t> bytes, int maxSide, std::string* problem) {
    std::unique_ptr<void, int (*)(void*)> jpeg(tjInitDecompress(), tjDestroy);
    int width = 0, height = 0, subsampling = 0, colors = 0;
    if (tjDecompressHeader3(jpeg.get(), bytes.data(), bytes.size(), &width, &height, &subsampling, &colors))
        return refuse(problem, tjGetErrorStr2(jpeg.get()));
    if (tooLarge(width, height, maxSide))
        return refuse(problem, "the picture is too large");
    Bitmap bitmap(width, height);
    // The pitch of 0 again stands for unpadded rows. TJFLAG_LIMITSCANS gives up on a progressive
    // file with an excessive number of scans, which could take very long to decode though it is
    // small.
    if (tjDecompress2(jpeg.get(), bytes.data(), bytes.size(), bitmap.pixels().data(), width, 0, height,
                      TJPF_RGBA, TJFLAG_LIMITSCANS))
        return refuse(problem, tjGetErrorStr2(jpeg.get()));
    return bitmap;
}

struct GifCloser {
    void operator()(GifFileType* gif) const { DGifCloseFile(gif, nullptr); }
};

// giflib pulls its input through here. UserData points to the `bytes` parameter of decodeGif(),
// which loses its front with each call, so it must live as long as the GIF is read. At the end
// fewer bytes come back than were asked for, which giflib takes for a read error.
int readGif(GifFileType* gif, GifByteType* to, int size) {
    auto& rest = *static_cast<std::span<const uint8_t>*>(gif->UserData);
    const auto next = rest.first(std::min(rest.size(), size_t(size)));
    std::ranges::copy(next, to);
    rest = rest.subspan(next.size());
    return int(next.size());
}

// Goes on to the first picture. One of the remarks before it may name a colour that is clear there.
bool findGifPicture(GifFileType* gif, int& clearColor) {
    GifRecordType record = UNDEFINED_RECORD_TYPE;
    while (DGifGetRecordType(gif, &record) && record == EXTENSION_RECORD_TYPE) {
        int kind = 0;
        GifByteType* block = nullptr; // begins with its own size
        GraphicsControlBlock control;
        if (!DGifGetExtension(gif, &kind, &block))
            return false;
        // TransparentColor is NO_TRANSPARENT_COLOR when the block names none, so a later control
        // block also cancels an earlier one.
        if (block && kind == GRAPHICS_EXT_FUNC_CODE && DGifExtensionToGCB(block[0], block + 1, &control))
            clearColor = control.TransparentColor;
        // The remaining blocks of the extension must be read before the next record can be; a null
        // block marks the end.
        while (block)
            if (!DGifGetExtensionNext(gif, &block))
                return false;
    }
    return record == IMAGE_DESC_RECORD_TYPE && DGifGetImageDesc(gif);
}

// The first picture of an animation.
Picture decodeGif(std::span<const uint8_t> bytes, int maxSide, std::string* problem) {
    int error = 0;
    const std::unique_ptr<GifFileType, GifCloser> gif(DGifOpen(&bytes, readGif, &error));
    const auto refuseGif = [&] {
        // giflib has no text for "no error", which is the state when the file simply ends before a
        // picture.
        const char* why = GifErrorString(gif ? gif->Error : error);
        return refuse(problem, why ? why : "the GIF holds no picture");
    };
    int clearColor = NO_TRANSPARENT_COLOR;
    if (!gif || !findGifPicture(gif.get(), clearColor))
        return refuseGif();
    const int width = gif->Image.Width, height = gif->Image.Height;
    if (tooLarge(width, height, maxSide))
        return refuse(problem, "the picture is too large");
    // The picture's own colours take precedence over those shared by the whole file.
    const ColorMapObject* colors = gif->Image.ColorMap ? gif->Image.ColorMap : gif->SColorMap;
    if (!colors)
        return refuse(problem, "the GIF has no colours");

    // A pixel may name a colour that the file doesn't have; it stays clear.
    std::array<std::array<uint8_t, 4>, 256> palette{};
    for (int index = 0; index < colors->ColorCount; index++) {
        const auto& [red, green, blue] = colors->Colors[index];
        palette[index] = {red, green, blue, 255};
    }
    // Must follow the loop above, which makes each listed colour opaque.
    if (clearColor != NO_TRANSPARENT_COLOR)
        palette[clearColor] = {};

    // The rows of an interlaced picture come in four passes, so that its whole could be seen early.
    using Pass = std::pair<int, int>; // its first row, and the way to the next
    static constexpr Pass WHOLE[] = {{0, 1}}, INTERLACED[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    Bitmap bitmap(width, height);
    const std::span<uint8_t> pixels = bitmap.pixels();
    std::vector<GifPixelType> row(width);
    // The lines arrive in stored order and `y` says where each belongs. With 10 interlaced rows
    // that is 0, 8, then 4, then 2, 6, then 1, 3, 5, 7, 9.
    for (const auto& [first, step] : gif->Image.Interlace ? std::span<const Pass>(INTERLACED) : WHOLE)
        for (int y = first; y < height; y += step) {
            if (!DGifGetLine(gif.get(), row.data(), width))
                return refuseGif();
            for (int x = 0; x < width; x++)
                std::ranges::copy(palette[row[x]], &pixels[(size_t(y) * width + x) * 4]);
        }
    return bitmap;
}

bool startsWith(std::span<const uint8_t> bytes, std::string_view start) {
    return bytes.size() >= start.size() && std::memcmp(bytes.data(), start.data(), start.size()) == 0;
}

// Lays a colour over a pixel whose colour is not multiplied by its alpha.
void blend(uint8_t* pixel, Color color, float alpha) {
    // `under` is what still shows of the old pixel, and the colours are averaged by these two
    // weights. Half red over opaque blue gives 0.5 and 0.5, so (128, 0, 128) with alpha 255. Over
    // a clear pixel `under` is 0, so red stays pure and only the alpha becomes 128. Expects
    // `alpha` between 0 and 1.
    float under = pixel[3] / 255.0f * (1 - alpha), sum = alpha + under;
    // Nothing over a clear pixel: the division below would be by zero.
    if (sum <= 0)
        return;
    for (int channel = 0; channel < 3; channel++) {
        float own = color >> (16 - 8 * channel) & 0xff;
        pixel[channel] = static_cast<uint8_t>((own * alpha + pixel[channel] * under) / sum + 0.5f);
    }
    pixel[3] = static_cast<uint8_t>(sum * 255 + 0.5f);
}

}

// Negative sides count as 0. The vector starts zeroed, so without an alpha the picture is clear.
Bitmap::Bitmap(int width, int height, Color color, float alpha)
    : _width(std::max(0, width)),
      _height(std::max(0, height)),
      _pixels(std::make_shared<std::vector<uint8_t>>(size_t(_width) * _height * 4)) {
    if (alpha > 0)
        fill({0, 0, float(_width), float(_height)}, color, alpha);
}

std::optional<Bitmap> Bitmap::decode(std::span<const uint8_t> bytes, std::string* problem, int maxSide) {
    if (startsWith(bytes, "\x89PNG"))
        return decodePng(bytes, maxSide, problem);
    if (startsWith(bytes, "\xff\xd8"))
        return decodeJpeg(bytes, maxSide, problem);
    if (startsWith(bytes, "GIF8"))
        return decodeGif(bytes, maxSide, problem);
    return refuse(problem, "neither PNG nor JPEG nor GIF");
}

std::optional<Bitmap> Bitmap::decodeFile(ByteView file, std::string* problem) {
    std::optional<Bitmap> bitmap = decode(file, problem);
    // Set last, because the decoders fill the picture through the writing pixels(), which clears
    // the source.
    if (bitmap)
        bitmap->_source = std::make_shared<const Bytes>(file.copy());
    return bitmap;
}

Bytes Bitmap::toPng() const {
    png_image png{.version = PNG_IMAGE_VERSION,
                  .width = png_uint_32(_width),
                  .height = png_uint_32(_height),
                  .format = PNG_FORMAT_RGBA};
    // An upper bound for the encoded size; the writer puts the real one into `size`, and the
    // buffer is cut to it.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    Bytes bytes(size);
    if (empty() || !png_image_write_to_memory(&png, bytes.data(), &size, 0, pixels().data(), 0, nullptr))
        return {};
    bytes.resize(size);
    return bytes;
}

Bytes Bitmap::toJpeg(int quality) const {
    std::unique_ptr<void, int (*)(void*)> jpeg(tjInitCompress(), tjDestroy);
    unsigned char* data = nullptr;
    unsigned long size = 0;
    // JPEG stores no alpha, so a clear pixel shows whatever colour its bytes hold, black where
    // nothing was drawn.
    bool done = !empty() && tjCompress2(jpeg.get(), pixels().data(), _width, 0, _height, TJPF_RGBA, &data,
                                        &size, TJSAMP_420, std::clamp(quality, 1, 100), 0) == 0;
    Bytes bytes(data, data + (done ? size : 0));
    // The buffer was allocated by TurboJPEG and has to go back to it, after the copy into `bytes`.
    tjFree(data);
    return bytes;
}

// Calls `change` for each pixel of the area that lies inside the picture. Edges are rounded, not
// sizes, so areas that share an edge neither overlap nor leave a gap: from 0.4 to 1.6 covers
// columns 0 and 1, and an area beginning at 1.6 starts with column 2.
template <class Change> void Bitmap::change(const Rect& area, Change change) {
    int left = std::clamp(std::floor(area.x + 0.5f), 0.0f, float(_width));
    int right = std::clamp(std::floor(area.right() + 0.5f), 0.0f, float(_width));
    int top = std::clamp(std::floor(area.y + 0.5f), 0.0f, float(_height));
    int bottom = std::clamp(std::floor(area.bottom() + 0.5f), 0.0f, float(_height));
    const std::span<uint8_t> pixels = this->pixels();
    for (int y = top; y < bottom; y++)
        for (int x = left; x < right; x++)
            change(&pixels[(size_t(y) * _width + x) * 4], x, y);
}

void Bitmap::fill(const Rect& area, Color color, float alpha) {
    change(area, [=](uint8_t* pixel, int, int) { blend(pixel, color, alpha); });
}

void Bitmap::erase(const Rect& area) {
    change(area, [](uint8_t* pixel, int, int) { std::memset(pixel, 0, 4); });
}

void Bitmap::line(Point from, Point to, float thickness, Color color, float alpha) {
    float radius = thickness / 2, reach = radius + 1;
    Point way = to - from;
    // This is the squared length, which is what the projection in `along` divides by.
    float length = way.x * way.x + way.y * way.y;
    Rect area{std::min(from.x, to.x) - reach, std::min(from.y, to.y) - reach, std::abs(way.x) + 2 * reach,
              std::abs(way.y) + 2 * reach};
    change(area, [=](uint8_t* pixel, int x, int y) {
        Point middle = Point{x + 0.5f, y + 0.5f} - from;
        // The nearest point of the line, from 0 at `from` to 1 at `to`; clamping it makes the ends
        // round. Without any length it stays 0, which leaves a dot.
        float along = length > 0 ? std::clamp((middle.x * way.x + middle.y * way.y) / length, 0.0f, 1.0f) : 0;
        // Fades the rim over one pixel. With a thickness of 4, a pixel centre 1.5 away is fully
        // covered, one 2 away half and one 2.5 away not at all.
        float covered = std::clamp(radius + 0.5f - (middle - way * along).length(), 0.0f, 1.0f);
        blend(pixel, color, alpha * covered);
    });
}

void Bitmap::circle(Point center, float radius, Color color, float alpha) {
    line(center, center, radius * 2, color, alpha);
}

void Bitmap::copy(const Bitmap& source, const Rect& area, Point to) {
    // Both points are rounded before subtracting, so pixels move by whole steps and aren't
    // resampled: from 10.4 to 3.6 is a shift of 4 - 10 = -6.
    Point shift = Point{std::floor(to.x + 0.5f), std::floor(to.y + 0.5f)} -
                  Point{std::floor(area.x + 0.5f), std::floor(area.y + 0.5f)};
    Rect there = area.intersected({0, 0, float(source._width), float(source._height)});
    // If `source` is another bitmap sharing these pixels, this span stays valid: change() gives
    // the target a new buffer while `source` keeps the old one.
    const std::span<const uint8_t> pixels = source.pixels();
    change({there.x + shift.x, there.y + shift.y, there.width, there.height},
           [&](uint8_t* pixel, int x, int y) {
               int column = x - int(shift.x), row = y - int(shift.y);
               if (column >= 0 && row >= 0 && column < source._width && row < source._height)
                   std::memcpy(pixel, &pixels[(size_t(row) * source._width + column) * 4], 4);
           });
}

Bitmap Bitmap::scaled(int width, int height) const {
    Bitmap result(std::max(width, 0), std::max(height, 0));
    if (empty() || result.empty())
        return result;
    // The surfaces only borrow the pixels, so both bitmaps must outlive them, and
    // SDL_FreeSurface() leaves the pixels in place. RGBA32 means red first in memory on any byte
    // order.
    auto surface = [](const Bitmap& bitmap) {
        return SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(bitmap.pixels().data()), bitmap._width,
                                                  bitmap._height, 32, bitmap._width * 4,
                                                  SDL_PIXELFORMAT_RGBA32);
    };
    SDL_Surface *from = surface(*this), *to = surface(result);
    SDL_SoftStretchLinear(from, nullptr, to, nullptr);
    SDL_FreeSurface(from);
    SDL_FreeSurface(to);
    return result;
}
