// The puppets of the vertical map: the effects of a point, and the decorations of a location.
#pragma once

#include "framework/components/GUIComponent.h"
#include "platform/motion/Skeleton.h"

namespace vertical {

// A puppet that stands in a container and moves for as long as this object lives.
class MapSkeletalAnimation {
public:
    // One that the pack lacks shows nothing.
    MapSkeletalAnimation(const Pack& pack, const std::string& atlas, const std::string& skeleton,
                         const char* armature, Container& container);
    MapSkeletalAnimation(const MapSkeletalAnimation&) = delete;
    ~MapSkeletalAnimation();

    void play(const char* action, int times = -1); // 0 times is for ever; else as its data says
    const std::shared_ptr<Container>& display() const { return _display; }

private:
    std::shared_ptr<Armature> _armature;
    std::shared_ptr<Container> _display;
};

class LevelPointAnimation {
public:
    // Puts a layer beneath the parts of `point` and one above them.
    LevelPointAnimation(Pack pack, Container& point, Clock& clock);

    void addGlow(Point place);
    void addRays(Point place);
    void removeRays();
    void addFirework(const std::string& key, Point place, float scale, float degrees);

private:
    static constexpr double RAYS_FADE_SECONDS = 0.1;

    // What was played under the same key before is used again.
    std::shared_ptr<Container> play(const std::string& key, const char* armature, const char* action,
                                    Container& layer);

    const Pack _pack;
    Clock& _clock;
    const std::shared_ptr<Container> _top = std::make_shared<Container>(),
                                     _bottom = std::make_shared<Container>();
    std::map<std::string, MapSkeletalAnimation> _effects;
    Alive _alive;
};

// Starts the decorations in those containers of a location's view that its drawing has.
class LocationAnimation : public Component {
public:
    static constexpr Event<> ANIMATIONS_READY{"animations_ready"};

    LocationAnimation(Pack pack, std::string atlas, int idLocation)
        : _pack(std::move(pack)),
          _atlas(std::move(atlas)),
          _idLocation(idLocation) {}

    // Of the puppets of this location.
    static std::string nameOf(int idLocation) {
        return "Location" + std::to_string(idLocation) + "Animations";
    }

private:
    void assignView() override;
    void unassignView() override { _decorations.clear(); }

    const Pack _pack;
    const std::string _atlas;
    const int _idLocation;
    std::vector<std::unique_ptr<MapSkeletalAnimation>> _decorations;
};

}
