#include "framework/motion/MotionPaths.h"

#include <cmath>
#include <numbers>

float CannonBallPath::distance() const {
    return std::hypot(to.x - from.x, to.y - from.y);
}

void CannonBallPath::place(DisplayObject& target, float ratio) const {
    constexpr float PI = std::numbers::pi_v<float>;
    const float height = std::sin(PI * ratio) * distance() * offsetCoefficient;
    const Point before = target.position(), place = from + (to - from) * ratio - Point{0, height};
    if (rotateAlongPath)
        target.setRotation(std::atan2(before.y - place.y, before.x - place.x) - PI / 2 + rotationOffset);
    target.setPosition(place);
    const float scale = scaleFrom + (scaleTo - scaleFrom) * ratio;
    target.setScale(scale);
    if (revertX)
        target.setScaleX(-std::abs(scale));
}

void BezierCurvePath::place(DisplayObject& target, float position) const {
    const Point way = to - from;
    const Point second = from + Point{way.x, -way.y} * (1 / 1.5f);
    const Point third = to - Point{way.y / 2, 20};
    const float left = 1 - position;
    target.setPosition(from * (left * left * left) + second * (3 * left * left * position) +
                       third * (3 * left * position * position) + to * (position * position * position));
}

template <class Path>
static Tween& flyAlong(Clock& clock, std::shared_ptr<DisplayObject> target, const Path& path, double seconds,
                       Ease ease) {
    const auto ratio = std::make_shared<float>(0);
    DisplayObject* flying = target.get(); // held by the tween
    return tween(clock, std::move(target), seconds, ease)
        .to([ratio] { return *ratio; },
            [ratio, path, flying](float value) { path.place(*flying, *ratio = value); }, 1);
}

Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const CannonBallPath& path, double seconds,
           Ease ease) {
    return flyAlong(clock, std::move(target), path, seconds, ease);
}

Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const BezierCurvePath& path, double seconds,
           Ease ease) {
    return flyAlong(clock, std::move(target), path, seconds, ease);
}
