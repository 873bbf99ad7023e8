/*
 * Flies an airship to a free place beside the player's level and lets it bob there above its
 * shadow. assignView only starts the loading; appear builds ship and shadow once the pictures are
 * there, and floatUpAndDown takes over on arrival. The static placeBeside searches among plain
 * rectangles, and the member of that name gathers them from the map's points, all in the
 * coordinates of the land.
 */
#include "map/AirShip.h"

#include "framework/motion/MotionPaths.h"
#include "hud/Puppet.h"
#include "platform/display/Image.h"
#include "player/PlayerController.h"
#include "resource/ResourceManager.h"

static constexpr const char* NAME = "AnimAirship";

std::optional<Point> AirShip::placeBeside(const Rect& level, Point size, const std::vector<Rect>& taken,
                                          const Rect& land) {
    constexpr float STEP = 50, TOUCH = 5; // so little may overlap
    const auto isFree = [&](const Rect& place) {
        return place.x >= land.x && place.y >= land.y && place.right() <= land.right() &&
               place.bottom() <= land.bottom() && std::ranges::none_of(taken, [&](const Rect& other) {
                   // Both overlaps must exceed TOUCH: a strip 4 wide along the whole height still
                   // counts as free.
                   return std::min(place.right(), other.right()) - std::max(place.x, other.x) > TOUCH &&
                          std::min(place.bottom(), other.bottom()) - std::max(place.y, other.y) > TOUCH;
               });
    };
    // Down its left side, along its top and its bottom, down its right side.
    const float left = level.x - size.x, top = level.y - size.y;
    const struct {
        Point start, step;
        float length;
    } lines[] = {{{left, top}, {0, STEP}, size.y + level.height},
                 {{left, top}, {STEP, 0}, size.x + level.width},
                 {{left, level.bottom()}, {STEP, 0}, size.x + level.width},
                 {{level.right(), top}, {0, STEP}, size.y + level.height}};
    // The first fit wins, so the order of the lines is the order of preference. Counting from 1
    // skips the corner they start from. For a ship of 200 x 150 and a level of 100 x 100, the
    // first line is 250 long and gives five tries, the last with its top at the level's bottom.
    for (const auto& [start, step, length] : lines)
        for (int number = 1; static_cast<float>(number) * STEP <= length; ++number) {
            const Point corner = start + step * static_cast<float>(number);
            if (const Rect place{corner.x, corner.y, size.x, size.y}; isFree(place))
                return place.center();
        }
    return std::nullopt;
}

void AirShip::assignView() {
    _pictures = resourceManager()->getAssetManagerByPackName(NAME);
    _pictures->load(forView([this] { appear(); }));
}

void AirShip::unassignView() {
    for (const std::shared_ptr<DisplayObject>& part : {_ship, _shadow})
        if (part) {
            // Tweens go before their target is disposed of, or the clock would go on moving it.
            clock().removeWithTarget(part.get());
            part->dispose();
        }
    _puppet = nullptr;
    _ship = _shadow = nullptr;
    _pictures = nullptr;
}

// It comes from the level before.
void AirShip::appear() {
    constexpr float SPEED = 200;
    _puppet = makePuppet(*_pictures, NAME, NAME);
    _shadow = _pictures->getImage("ImageShadowAirship");
    if (!_puppet || !_shadow)
        return;
    _ship = _puppet->display();
    _puppet->play("anim_airship_idle");
    const int level = getController<PlayerController>()->mePlayerModel().level();
    // The shadow is added first, so the ship is drawn over it. Both stay hidden until there is a
    // place for them.
    for (const std::shared_ptr<DisplayObject>& part : {_shadow, _ship}) {
        part->setTouchable(false);
        part->setVisible(false);
        displayContainer()->add(part);
    }
    _shadow->setPivot(_shadow->ownBounds().center());
    // Needs _ship, whose bounds give the size to look for.
    const auto goal = placeBeside(level);
    if (!goal)
        return;
    _ship->setVisible(true);
    // With no room beside the level before, the ship starts at its goal and the flight has length
    // 0. Otherwise 600 units take 600 / 200 = 3 seconds.
    _ship->setPosition(placeBeside(level - 1).value_or(*goal));
    const CannonBallPath path{.from = {_ship->x(), _ship->y()}, .to = *goal, .rotateAlongPath = false};
    fly(clock(), _ship, path, path.distance() / SPEED, Ease::IN_OUT).onComplete(forView([this] {
        floatUpAndDown();
    }));
}

Point AirShip::middle() const {
    return _ship->ownBounds().center();
}

std::optional<Point> AirShip::placeBeside(int level) const {
    const auto point = _points->getPointByLevelId(level);
    if (!point)
        return std::nullopt;
    std::vector<Rect> taken;
    for (const auto& other : _points->points())
        taken.push_back(other->viewObject()->bounds(viewObject().get()));
    const Rect slot = point->viewObject()->bounds(viewObject().get());
    // A slot at y 400 with a height of 80 also blocks 320 to 400.
    taken.push_back({slot.x, slot.y - slot.height, slot.width, slot.height}); // the player stands there
    const Rect size = _ship->ownBounds(), land = viewObject()->ownBounds();
    // Keeps half a ship's height free above and a whole one below: on land from 0 to 1000, a ship
    // 200 high must lie between 100 and 800.
    const auto place = placeBeside(slot, {size.width, size.height}, taken,
                                   {land.x, size.height / 2, land.width, land.height - 1.5f * size.height});
    // The search gives the middle of the place, but the ship is set by its origin. If its own
    // middle is at x 100, a place around 500 means x = 400.
    return place ? std::optional(*place - middle()) : std::nullopt;
}

void AirShip::floatUpAndDown() {
    constexpr float DEPTH = 10, SMALL = 0.5f;
    constexpr double SECONDS = 1;
    tween(clock(), _ship, SECONDS, Ease::IN_OUT).to(Y, _ship->y() + DEPTH).repeat(0, true);
    _shadow->setVisible(true);
    _shadow->setPosition({_ship->x(), _ship->y() + _ship->ownBounds().bottom()});
    _shadow->setScale(SMALL);
    _shadow->setAlpha(SMALL);
    // Same length and ease as the ship's tween, so the shadow is largest and darkest just when the
    // ship is lowest.
    tween(clock(), _shadow, SECONDS, Ease::IN_OUT).to(SCALE, 1).to(ALPHA, 1).repeat(0, true);
}
