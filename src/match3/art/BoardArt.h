// The pictures of the board, by their names, from whatever packs it was given. One point of the board is one
// pixel of the drawings: a cell measures `CELL`, and what stands in a cell is drawn about its middle.
#pragma once

#include "platform/basics/Geometry.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Armature;
class AssetManagerExt;
class Atlas;
class Clock;
class Container;
class Image;
class SkeletonFactory;
class Texture;
struct SkeletonData;

class BoardArt {
public:
    static constexpr float CELL = 128;

    // The packs that hold the board's pictures, and the name of the file of puppets in each.
    struct Source {
        const char *pack, *puppets;
    };
    static constexpr Source SOURCES[] = {{"GameFieldPack", nullptr},
                                         {"AnimFieldElements", "AnimElements_skeleton"},
                                         {"AnimGravitation", nullptr},
                                         {"ElementAmuleth", "ElementAmuleth_skeleton"},
                                         {"AnimPopupWin", "AnimPopupWin_skeleton"},
                                         {"AnimMosaic", "AnimMosaic_skeleton"},
                                         {"AnimElementPattern", "AnimElementPattern_skeleton"},
                                         {"AnimElementDoor", "AnimElementDoor_skeleton"}};
    // From a screen's pack that has them as its children.
    static std::shared_ptr<BoardArt> load(const AssetManagerExt& screenPack);

    BoardArt();

    // The first pack that has a picture gives it.
    void add(std::shared_ptr<Atlas> atlas);

    // A missing one is named in the log once and leaves a gap.
    const std::shared_ptr<Texture>& texture(std::string_view name) const;
    // Those whose names begin so, in the order of their names: the frames of a clip.
    std::vector<std::shared_ptr<Texture>> textures(std::string_view prefix) const;
    // Its pivot is its middle.
    std::shared_ptr<Image> image(std::string_view name, Point position = {}) const;

    void addPuppets(const std::string& name, std::shared_ptr<const SkeletonData> puppets);
    // None where no pack has it.
    std::shared_ptr<Armature> puppet(std::string_view name, std::string_view skin = {}) const;
    // Shows a puppet that plays its move "burst" once and goes.
    void burst(std::string_view puppet, Container& layer, Point place, Clock& clock) const;

private:
    std::vector<std::shared_ptr<Atlas>> _atlases;
    std::shared_ptr<SkeletonFactory> _puppets;
    mutable std::map<std::string, std::shared_ptr<Texture>, std::less<>> _textures;
};
