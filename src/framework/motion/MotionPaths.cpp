/*
 * Works out where a flying thing is at a given part of its way, and starts the tweens that move it
 * there. The overloads of fly copy the path and hand it to the template, which calls place at each
 * step.
 */
#include "framework/motion/MotionPaths.h"

#include "framework/motion/BezierCurve.h"

#include <cmath>
#include <numbers>

float CannonBallPath::distance() const {
    return std::hypot(to.x - from.x, to.y - from.y);
}

void CannonBallPath::place(DisplayObject& target, float ratio) const {
    constexpr float PI = std::numbers::pi_v<float>;
    // Over a distance of 400 with a coefficient of 0.25 it rises to 100 halfway and is back at 0
    // at the end.
    const float height = std::sin(PI * ratio) * distance() * offsetCoefficient;
    const Point before = target.position(), place = from + (to - from) * ratio - Point{0, height};
    // The direction comes from the step just made, so the old position must be read before the new
    // one is set. A step to the right gives pi - pi / 2, a quarter turn.
    if (rotateAlongPath)
        target.setRotation(std::atan2(before.y - place.y, before.x - place.x) - PI / 2 + rotationOffset);
    target.setPosition(place);
    const float scale = scaleFrom + (scaleTo - scaleFrom) * ratio;
    target.setScale(scale);
    // Comes after setScale, which would undo the mirroring.
    if (revertX)
        target.setScaleX(-std::abs(scale));
}

void BezierCurvePath::place(DisplayObject& target, float position) const {
    const Point way = to - from;
    // For a way of 300, 150 the second point is the start plus 200, -100, and the third is the end
    // minus 75, 20.
    const Point second = from + Point{std::trunc(way.x / 1.5f), -std::trunc(way.y / 1.5f)};
    const Point third = to - Point{std::trunc(way.y / 2), 20};
    target.setPosition(BezierCurve{{from, second, third, to}}.getPointAtPosition(position));
}

Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const CannonBallPath& path, double seconds,
           Ease ease) {
    return fly(clock, std::move(target), std::make_shared<CannonBallPath>(path), seconds, ease);
}

Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const BezierCurvePath& path, double seconds,
           Ease ease) {
    return fly(clock, std::move(target), std::make_shared<BezierCurvePath>(path), seconds, ease);
}
