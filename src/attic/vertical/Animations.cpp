/*
 * Hangs skeleton animations into containers of the map and has the shared clock drive them.
 * MapSkeletalAnimation ties one armature and its display to its own lifetime. LevelPointAnimation
 * keeps such effects by key in a layer below and a layer above a point, and LocationAnimation
 * starts the decorations that a table gives for its location.
 */
#include "attic/vertical/Animations.h"

#include "platform/motion/Tween.h"

#include <numbers>

namespace vertical {

MapSkeletalAnimation::MapSkeletalAnimation(const Pack& pack, const std::string& atlas,
                                           const std::string& skeleton, const char* armature,
                                           Container& container) {
    SkeletonFactory factory;
    if (const Json* data = pack->getObject(skeleton + "_skeleton")) {
        factory.addData(skeleton, SkeletonData::fromJson(*data, skeleton + "_skeleton.json"));
        factory.addAtlas(skeleton, pack->getTextureAtlas(atlas));
    }
    _armature = factory.build(armature);
    // Without an armature an empty container takes its place, so callers can move, scale and fade
    // display() without a check.
    _display = _armature ? _armature->display() : std::make_shared<Container>();
    _display->setName(armature);
    _display->setTouchable(false);
    container.add(_display);
    if (_armature)
        Armature::sharedClock().add(_armature);
}

// The shared clock goes on after this object, so the armature has to leave it before the display
// is taken away.
MapSkeletalAnimation::~MapSkeletalAnimation() {
    Armature::sharedClock().remove(_armature.get());
    _display->removeFromParent(true);
}

void MapSkeletalAnimation::play(const char* action, int times) {
    if (_armature)
        _armature->play(action, -1, -1, times);
}

// The effects of a point

LevelPointAnimation::LevelPointAnimation(Pack pack, Container& point, Clock& clock)
    : _pack(std::move(pack)),
      _clock(clock) {
    // Index 0 puts this layer under what the point already holds, and the other one goes on top.
    // So the glow lies behind the point, and rays and fireworks before it.
    point.insert(_bottom, 0);
    point.add(_top);
}

std::shared_ptr<Container> LevelPointAnimation::play(const std::string& key, const char* armature,
                                                     const char* action, Container& layer) {
    // An animation is built only for a new key. For a known one the armature and layer given are
    // ignored and the action starts again, so a key must keep to one armature and layer.
    MapSkeletalAnimation& effect =
        _effects.try_emplace(key, _pack, "VerticalMap", "AnimLevelPoint", armature, layer).first->second;
    effect.play(action);
    return effect.display();
}

void LevelPointAnimation::addGlow(Point place) {
    const auto glow = play("glow", "AnimGlow", "AllGlow", *_bottom);
    glow->setScale(2);
    glow->setPosition(place);
}

void LevelPointAnimation::addRays(Point place) {
    const auto rays = play("rays", "AnimRays", "Action", *_top);
    // Half the height as pivot keeps the middle of the rays at the given place, whatever the
    // scale.
    rays->setPivotY(rays->ownBounds().height / 2);
    rays->setScale(1.5f);
    rays->setPosition(place);
    rays->setAlpha(0);
    // The rays may still be fading out from removeRays. Unless that tween is dropped, its end
    // would erase the rays that are being shown again.
    _clock.removeWithTarget(rays.get());
    tween(_clock, rays, RAYS_FADE_SECONDS).to(ALPHA, 1);
}

// The rays are erased only after the fade, and that takes their display off the layer. Without
// rays nothing happens.
void LevelPointAnimation::removeRays() {
    if (const auto rays = _effects.find("rays"); rays != _effects.end())
        tween(_clock, rays->second.display(), RAYS_FADE_SECONDS).to(ALPHA, 0).onComplete(_alive.guard([this] {
            _effects.erase("rays");
        }));
}

// Fireworks that are to be seen together need different keys, as the same key moves and restarts
// the one that is there. The angle is turned into radians, so 90 becomes about 1.57.
void LevelPointAnimation::addFirework(const std::string& key, Point place, float scale, float degrees) {
    const auto firework = play(key, "AnimFirework", "Firework", *_top);
    firework->setPosition(place);
    firework->setScale(scale);
    firework->setRotation(degrees * std::numbers::pi_v<float> / 180);
}

// The decorations of a location

void LocationAnimation::assignView() {
    // A row without an action of its own plays "action"; only the lake names another.
    static constexpr struct {
        int location;
        const char *path, *armature, *action = "action";
    } DECORATIONS[] = {
        {1, "ObjectsLocation_1_B.Wagon", "animWagon"},
        {1, "ObjectsLocation_1_A.Lake", "animLake", "idle"},
        {1, "ObjectsLocation_1_B.Fontain", "animFontain"},
        {1, "ObjectsLocation_1_B.Wheel", "animWheel"},
        {2, "ObjectsLocation_2_B.Car", "AnimCar"},
        {2, "ObjectsLocation_2_B.Swing", "AnimSwing"},
        {2, "ObjectsLocation_2_B.Lamp_1", "AnimLamp"},
        {2, "ObjectsLocation_2_B.Lamp_2", "AnimLamp"},
        {2, "ObjectsLocation_2_B.Lamp_3", "AnimLamp"},
        {3, "AnimLocation_3.Windmill", "AnimWindmill"},
        {3, "AnimLocation_3.Pig", "AnimPig"},
        {3, "AnimLocation_3.ShipAnim_1", "AnimSheepB"},
        {3, "AnimLocation_3.ShipAnim_2", "AnimSheepB"},
        {3, "AnimLocation_3.DucksAnim", "AnimDucks"},
    };
    // A place that the view lacks is passed over. For location 2 this starts up to five
    // decorations: the car, the swing and three lamps that share one armature name.
    for (const auto& [location, path, armature, action] : DECORATIONS)
        if (const std::string place = std::string(path) + ".ContainerImage";
            location == _idLocation && hasPart(place))
            _decorations
                .emplace_back(std::make_unique<MapSkeletalAnimation>(_pack, _atlas, nameOf(_idLocation),
                                                                     armature, container(place)))
                ->play(action, 0);
    // Sent after the loop, even if no decoration was started, so a listener needn't know whether
    // the location has some.
    dispatch(ANIMATIONS_READY);
}

}
