// The pictures of the board, by their names, from whatever packs it was given. One point of the board is one
// pixel of the drawings: a cell measures `CELL`, and what stands in a cell is drawn about its middle.
#pragma once

#include "platform/Geometry.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Atlas;
class Image;
class Texture;

class BoardArt {
public:
    static constexpr float CELL = 128;

    // The first pack that has a picture gives it.
    void add(std::shared_ptr<Atlas> atlas);

    bool has(std::string_view name) const;
    // A missing one is named in the log once and leaves a gap.
    const std::shared_ptr<Texture>& texture(std::string_view name) const;
    // Those whose names begin so, in the order of their names: the frames of a clip.
    std::vector<std::shared_ptr<Texture>> textures(std::string_view prefix) const;
    // Its pivot is its middle.
    std::shared_ptr<Image> image(std::string_view name, Point position = {}) const;

private:
    std::vector<std::shared_ptr<Atlas>> _atlases;
    mutable std::map<std::string, std::shared_ptr<Texture>, std::less<>> _textures;
};
