/*
 * Wraps decoded pictures as textures and cuts them into named regions. A Texture is a light view
 * of a shared GpuTexture: it holds rectangles in points, texture coordinates and a scale, so
 * cutting or enlarging copies the view and not the pixels. Bytes go through fromBytes and
 * fromBitmap to whole, which makes a view of the full picture. Atlas::fromXml then calls region
 * for each SubTexture and keeps the results by name.
 */
#include "platform/display/Texture.h"

#include "platform/basics/Report.h"
#include "platform/display/Gpu.h"

#include <SDL_video.h>
#include <pugixml.hpp>

#include <strings.h>

namespace {

// Dividing by the scale turns pixels into points: 200 pixels at scale 2 make a frame 100 points
// wide. A scale that isn't above zero becomes 1, so the division stays finite.
std::shared_ptr<Texture> whole(std::shared_ptr<GpuTexture> gpu, float scale) {
    auto texture = std::make_shared<Texture>();
    texture->scale = scale > 0 ? scale : 1;
    texture->frame = texture->content = {0, 0, gpu->width / texture->scale, gpu->height / texture->scale};
    // The corners run (0,0), (1,0), (0,1), (1,1). region takes its edges from corners 0, 1 and 2
    // and so depends on this order.
    for (int i = 0; i < 4; i++)
        texture->corners[i] = {float(i % 2), float(i / 2)};
    texture->gpu = std::move(gpu);
    return texture;
}

// At once where there is a graphics processor, so that the first frame need not wait for it.
void upload(GpuTexture& gpu) {
    if (gpuContext() && SDL_GL_GetCurrentContext())
        gpu.id();
}

}

std::shared_ptr<Texture> Texture::fromBitmap(Bitmap bitmap, float scale) {
    // One pixel stands in for an empty bitmap, because region divides by the picture's size.
    if (bitmap.empty())
        bitmap = Bitmap(1, 1);
    // Size and source are read before the bitmap is moved away.
    auto gpu = std::make_shared<GpuTexture>(bitmap.width(), bitmap.height());
    gpu->source = bitmap.source();
    gpu->pixels = std::move(bitmap);
    if (gpu->source)
        GpuTexture::uploadGradually(gpu);
    else
        upload(*gpu);
    return whole(std::move(gpu), scale);
}

std::shared_ptr<Texture> Texture::fromBytes(std::span<const uint8_t> bytes, std::string_view name,
                                            float scale) {
    std::string problem;
    std::optional<Bitmap> bitmap = Bitmap::decodeFile(bytes, &problem);
    if (!bitmap) {
        report("The picture " + std::string(name) + " can't be shown: " + problem);
        return nullptr;
    }
    return fromBitmap(std::move(*bitmap), scale);
}

// Sizes below 1 are raised to 1, for the same division in region.
std::shared_ptr<Texture> Texture::empty(int width, int height, float scale) {
    return whole(std::make_shared<GpuTexture>(std::max(1, width), std::max(1, height)), scale);
}

std::shared_ptr<Texture> Texture::region(const std::shared_ptr<Texture>& whole, const Rect& pixels,
                                         const Rect& frame, bool rotated) {
    // Back from points to pixels, the unit of `pixels` and `frame`.
    const float scale = whole->scale, width = whole->content.width * scale,
                height = whole->content.height * scale;
    // The hundredth of a pixel absorbs rounding from dividing by the scale and multiplying again.
    // A NaN in `pixels` fails the comparisons; `frame` is compared with nothing, so its sum is
    // tested instead.
    const bool inside = pixels.x >= 0 && pixels.y >= 0 && pixels.width > 0 && pixels.height > 0 &&
                        pixels.right() <= width + 0.01f && pixels.bottom() <= height + 0.01f &&
                        std::isfinite(frame.x + frame.y + frame.width + frame.height);
    if (!inside)
        return nullptr;
    auto texture = std::make_shared<Texture>(*whole);
    // The edges of `whole` as vectors in texture coordinates, so a region can be cut from a region
    // too, even from a turned one.
    const Point right = whole->corners[1] - whole->corners[0], down = whole->corners[2] - whole->corners[0];
    for (int i = 0; i < 4; i++) {
        // A turned region lies on its side: its top left corner is the top right one there.
        Point corner = rotated ? Point{float(i < 2), float(i % 2)} : Point{float(i % 2), float(i / 2)};
        // In a full picture 256 pixels wide, x 64 and width 32 give 64/256 = 0.25 on the left and
        // 96/256 = 0.375 on the right.
        texture->corners[i] = whole->corners[0] + right * ((pixels.x + corner.x * pixels.width) / width) +
                              down * ((pixels.y + corner.y * pixels.height) / height);
    }
    Point size = rotated ? Point{pixels.height, pixels.width} : Point{pixels.width, pixels.height};
    const Rect& around = frame.empty() ? Rect{0, 0, size.x, size.y} : frame;
    texture->frame = {around.x / scale, around.y / scale, around.width / scale, around.height / scale};
    // The sign flips because `content` is seen from the frame's corner: a frameX of -5 at scale 1
    // puts the content 5 points to the right.
    texture->content = {-around.x / scale, -around.y / scale, size.x / scale, size.y / scale};
    return texture;
}

std::shared_ptr<Atlas> Atlas::fromXml(std::shared_ptr<Texture> picture, std::string_view xml,
                                      std::string_view name) {
    auto refuse = [&](const std::string& why) {
        report("The atlas " + std::string(name) + " can't be used: " + why);
        return nullptr;
    };
    if (!picture)
        return refuse("its picture is missing");
    pugi::xml_document document;
    pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    if (!parsed)
        return refuse(parsed.description() + (" at byte " + std::to_string(parsed.offset)));
    pugi::xml_node root = document.child("TextureAtlas");
    if (!root)
        return refuse("it has no TextureAtlas");

    auto atlas = std::make_shared<Atlas>();
    for (pugi::xml_node part : root.children("SubTexture")) {
        // A missing attribute reads as 0. Without frame attributes the frame is empty and region
        // uses the content's own size; without a width the region is refused, and the whole atlas
        // with it.
        auto number = [&](const char* key) { return part.attribute(key).as_float(); };
        std::string key = part.attribute("name").as_string();
        std::shared_ptr<Texture> texture =
            Texture::region(picture, {number("x"), number("y"), number("width"), number("height")},
                            {number("frameX"), number("frameY"), number("frameWidth"), number("frameHeight")},
                            part.attribute("rotated").as_bool());
        if (!texture)
            return refuse("the region " + key + " lies outside of its picture");
        atlas->_regions[key] = std::move(texture);
    }
    atlas->_picture = std::move(picture);
    return atlas;
}

std::vector<std::string> Atlas::namesIn(std::string_view xml) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());
    std::vector<std::string> names;
    for (pugi::xml_node part : document.child("TextureAtlas").children("SubTexture"))
        names.emplace_back(part.attribute("name").as_string());
    return names;
}

// The textures are copied before they change, since the copied map still points to those of this
// atlas. With factor 2, 100 points at scale 1 become 200 at scale 0.5, which is still 100 pixels.
std::shared_ptr<Atlas> Atlas::enlarged(float factor) const {
    auto atlas = std::make_shared<Atlas>(*this);
    for (auto& [name, region] : atlas->_regions) {
        region = std::make_shared<Texture>(*region);
        for (Rect* area : {&region->frame, &region->content})
            *area = {area->x * factor, area->y * factor, area->width * factor, area->height * factor};
        region->scale /= factor;
    }
    return atlas;
}

std::shared_ptr<Texture> Atlas::texture(std::string_view name) const {
    auto found = _regions.find(name);
    return found == _regions.end() ? nullptr : found->second;
}

std::vector<std::string> Atlas::names(std::string_view prefix) const {
    std::vector<std::string> names;
    // The map is sorted, so names with the same beginning form one unbroken run. An empty prefix
    // takes them all.
    for (auto region = _regions.lower_bound(prefix);
         region != _regions.end() && region->first.starts_with(prefix); ++region)
        names.push_back(region->first);
    std::stable_sort(names.begin(), names.end(), [](const std::string& first, const std::string& second) {
        return strcasecmp(first.c_str(), second.c_str()) < 0;
    });
    return names;
}

std::vector<std::shared_ptr<Texture>> Atlas::textures(std::string_view prefix) const {
    std::vector<std::shared_ptr<Texture>> textures;
    for (const std::string& name : names(prefix))
        textures.push_back(texture(name));
    return textures;
}
