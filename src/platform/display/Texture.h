// Pictures in the memory of the graphics processor, whole or as regions of an atlas.
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/display/Bitmap.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct GpuTexture; // the picture itself, shared by all its regions

class Texture {
public:
    // `scale` is how many pixels make one point of the stage. The pixels are kept, so that the texture
    // survives a lost GPU context; or else the bitmap's source, where it has one.
    static std::shared_ptr<Texture> fromBitmap(Bitmap bitmap, float scale = 1);
    // PNG, JPEG or GIF; none where the bytes are broken, with one line in the log naming `name`.
    static std::shared_ptr<Texture> fromBytes(std::span<const uint8_t> bytes, std::string_view name,
                                              float scale = 1);
    // Nothing to be seen yet; display objects are drawn into it.
    static std::shared_ptr<Texture> empty(int pixelWidth, int pixelHeight, float scale = 1);
    // A part of another one, none where it lies outside. `frame` is where the untrimmed picture lies around
    // it, in pixels from its corner. `rotated`: it lies there turned clockwise by a quarter.
    static std::shared_ptr<Texture> region(const std::shared_ptr<Texture>& whole, const Rect& pixels,
                                           const Rect& frame = {}, bool rotated = false);

    // The size as it is drawn, with its transparent frame, in points.
    float width() const { return frame.width; }
    float height() const { return frame.height; }

    std::shared_ptr<GpuTexture> gpu;
    Rect frame;       // the untrimmed picture in points, seen from the content's corner
    Rect content;     // the pixels' place inside the frame, in points
    Point corners[4]; // texture coordinates of the content: top left, top right, bottom left, bottom right
    float scale = 1;
};

// One picture that holds many, cut by an XML description:
// <TextureAtlas imagePath="..."><SubTexture name="" x="" y="" width="" height="" frameX="" frameY="" .../>
class Atlas {
public:
    static std::shared_ptr<Atlas> fromXml(std::shared_ptr<Texture> picture, std::string_view xml,
                                          std::string_view name);

    static std::vector<std::string> namesIn(std::string_view xml); // without a look at the picture

    std::shared_ptr<Texture> texture(std::string_view name) const;
    // Those whose names begin so, in the order of their names, case ignored.
    std::vector<std::shared_ptr<Texture>> textures(std::string_view prefix = {}) const;
    std::vector<std::string> names(std::string_view prefix = {}) const;
    const std::shared_ptr<Texture>& picture() const { return _picture; }
    // The same pixels, each of which covers so many more points.
    std::shared_ptr<Atlas> enlarged(float factor) const;

private:
    std::shared_ptr<Texture> _picture;
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> _regions;
};
