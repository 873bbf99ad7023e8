/*
 * Encodes a bitmap in memory with giflib. The pixels are split into three colour planes and
 * reduced to a palette, the clear ones get an index of their own, and the rows go out through
 * takeGif(), which appends them to the result.
 */
#include "tools/TestGif.h"

#include <gif_lib.h>

static int takeGif(GifFileType* gif, const GifByteType* bytes, int count) {
    auto& file = *static_cast<Bytes*>(gif->UserData);
    file.insert(file.end(), bytes, bytes + count);
    // A smaller number would tell giflib that writing failed.
    return count;
}

Bytes toGif(const Bitmap& picture, bool isInterlaced) {
    constexpr GifByteType CLEAR = 255;
    const int width = picture.width(), height = picture.height();
    const size_t size = size_t(width) * height;
    std::vector<GifByteType> red, green, blue, indices(size);
    for (size_t at = 0; at < size * 4; at += 4) {
        red.push_back(picture.pixels()[at]);
        green.push_back(picture.pixels()[at + 1]);
        blue.push_back(picture.pixels()[at + 2]);
    }
    // The palette has 256 places but only 255 are offered to the quantizer, so index 255 stays
    // free for clear pixels.
    int colors = CLEAR;
    ColorMapObject* palette = GifMakeMapObject(CLEAR + 1, nullptr);
    GifQuantizeBuffer(width, height, &colors, red.data(), green.data(), blue.data(), indices.data(),
                      palette->Colors);
    for (size_t pixel = 0; pixel < size; pixel++)
        if (picture.pixels()[pixel * 4 + 3] == 0)
            indices[pixel] = CLEAR;

    Bytes file;
    int error = 0;
    GifFileType* gif = EGifOpen(&file, takeGif, &error);
    EGifSetGifVersion(gif, true);
    EGifPutScreenDesc(gif, width, height, 8, 0, palette);
    const GifByteType control[] = {1, 0, 0, CLEAR}; // the last colour is clear
    EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, sizeof control, control);
    EGifPutImageDesc(gif, 0, 0, width, height, isInterlaced, nullptr);
    // First row and step of each pass. Interlaced, ten rows are written as 0, 8, then 4, then 2,
    // 6, then 1, 3, 5, 7, 9.
    const std::vector<std::pair<int, int>> passes =
        isInterlaced ? std::vector<std::pair<int, int>>{{0, 8}, {4, 8}, {2, 4}, {1, 2}}
                     : std::vector<std::pair<int, int>>{{0, 1}};
    for (const auto& [first, step] : passes)
        for (int y = first; y < height; y += step)
            EGifPutLine(gif, &indices[size_t(y) * width], width);
    EGifCloseFile(gif, &error);
    GifFreeMapObject(palette);
    return file;
}
