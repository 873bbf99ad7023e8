/*
 * Clips the bar to a length measured from its empty end, animates that length and keeps the foam
 * on the moving edge. Positions come from `_bar`, measured when the view is assigned, so a view is
 * needed before anything else is asked. In a tween `show` stores and draws the new length before
 * `_moved` is told, so a listener already reads the new `edge`.
 */
#include "game/ruler/RulerFill.h"

#include "platform/motion/Tween.h"

#include <numbers>

void RulerFill::assignView() {
    _bar = part("Progress").bounds(viewObject().get());
    show(0);
}

void RulerFill::unassignView() {
    // An unfinished tween calls back into this object and its parts, so it must leave the clock
    // together with the view.
    clock().removeWithTarget(viewObject().get());
}

void RulerFill::showLife(bool isLife) {
    _isLife = isLife;
    part("Progress").setVisible(!isLife);
    part("ProgressBoss").setVisible(isLife);
}

void RulerFill::fillTo(float length, std::function<void()> onComplete) {
    constexpr double SECONDS = 0.5;
    tween(clock(), viewObject(), SECONDS, Ease::OUT)
        .to([this] { return _filled; },
            [this](float filled) {
                show(filled);
                _moved();
            },
            length)
        .onComplete(std::move(onComplete));
}

float RulerFill::lengthOf(double stars) {
    // The last entry is doubled so that exactly 3 stars can read points[4]. With markers at 40 and
    // 100, 1.5 stars give 40 + 60 * 0.5 = 70.
    float points[] = {0, 0, 0, length(), length()};
    for (int star = 1; star < MAX_STARS; ++star) {
        const Point marker = part(MARKERS[star - 1]).bounds(viewObject().get()).center();
        points[star] = isHorizontal() ? marker.x - _bar.x : _bar.bottom() - marker.y;
    }
    stars = std::clamp<double>(stars, 0, MAX_STARS);
    const int reached = static_cast<int>(stars);
    return points[reached] + (points[reached + 1] - points[reached]) * static_cast<float>(stars - reached);
}

Point RulerFill::pointAt(float length) const {
    return isHorizontal() ? Point{_bar.x + length, _bar.center().y}
                          : Point{_bar.center().x, _bar.bottom() - length};
}

void RulerFill::show(float filled) {
    _filled = filled;
    container(_isLife ? "ProgressBoss" : "Progress")
        .setClip(isHorizontal() ? Rect{0, 0, filled, _bar.height}
                                : Rect{0, _bar.height - filled, _bar.width, filled});
    DisplayObject& foam = part("ImageBubbles");
    const Rect room = foam.ownBounds();
    // Within half its width of either end the foam would stick out of the bar.
    foam.setVisible(std::min(filled, length() - filled) > room.width / 2);
    foam.setPivot(room.center());
    foam.setRotation(isHorizontal() ? 0 : std::numbers::pi_v<float> / 2);
    foam.setPosition(edge());
}
