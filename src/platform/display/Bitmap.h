// A picture in the processor's memory: decoded, drawn on, encoded. Four bytes a pixel, red first, alpha not
// multiplied in. Copies share their pixels until one of them is changed.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/basics/Geometry.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

class Bitmap {
public:
    Bitmap() = default;
    Bitmap(int width, int height, Color color = 0, float alpha = 0);

    // No phone's graphics processor takes more, so a picture that claims to be larger is broken or hostile.
    static constexpr int MAX_SIDE = 16384;
    static constexpr int MAX_WEB_SIDE = 2048; // for pictures from the network, which may be anybody's

    // PNG, JPEG or GIF. None when the bytes are no sound picture; `problem` then says why.
    static std::optional<Bitmap> decode(std::span<const uint8_t> bytes, std::string* problem = nullptr,
                                        int maxSide = MAX_SIDE);
    // Keeps a copy of the file as its `source`.
    static std::optional<Bitmap> decodeFile(ByteView file, std::string* problem = nullptr);
    Bytes toPng() const;
    Bytes toJpeg(int quality = 90) const;

    int width() const { return _width; }
    int height() const { return _height; }
    bool empty() const { return pixels().empty(); }
    // The same picture as a file, which is much smaller; none once it was changed.
    const std::shared_ptr<const Bytes>& source() const { return _source; }
    std::span<uint8_t> pixels() { // to change them
        _source = nullptr;
        if (_pixels.use_count() > 1)
            _pixels = std::make_shared<std::vector<uint8_t>>(*_pixels);
        return _pixels ? std::span(*_pixels) : std::span<uint8_t>();
    }
    std::span<const uint8_t> pixels() const {
        return _pixels ? std::span<const uint8_t>(*_pixels) : std::span<const uint8_t>();
    }

    void fill(const Rect& area, Color color, float alpha = 1);
    void erase(const Rect& area);
    // Lines have round ends.
    void line(Point from, Point to, float thickness, Color color, float alpha = 1);
    void circle(Point center, float radius, Color color, float alpha = 1);
    void copy(const Bitmap& source, const Rect& area, Point to);
    Bitmap scaled(int width, int height) const;

private:
    template <class Change> void change(const Rect& area, Change change);

    int _width = 0;
    int _height = 0;
    std::shared_ptr<std::vector<uint8_t>> _pixels;
    std::shared_ptr<const Bytes> _source;
};
