// Ways through the air from one place to another, in the coordinates of the parent of whatever flies:
//
//     fly(clock, shot, CannonBallPath{.from = lamp, .to = gem}, 0.8).onComplete(...);
#pragma once

#include "platform/motion/Tween.h"

// A straight line that bulges upwards.
struct CannonBallPath {
    Point from, to;
    float offsetCoefficient = 0.25f; // how high it bulges, as a part of the distance; below 0 it sags
    bool rotateAlongPath = true;     // what was drawn pointing up looks where it flies
    float rotationOffset = 0;        // radians more than that
    float scaleFrom = 1, scaleTo = 1;
    bool revertX = false; // mirrored

    float distance() const;
    void place(DisplayObject& target, float ratio) const;
};

// Swings away from its end at first, and then comes in to it from the side.
struct BezierCurvePath {
    Point from, to;

    void place(DisplayObject& target, float position) const;
};

// Whoever keeps the path may give it new ends during the flight.
template <class Path>
Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, std::shared_ptr<Path> path, double seconds,
           Ease ease = Ease::LINEAR) {
    const auto ratio = std::make_shared<float>(0);
    DisplayObject* flying = target.get(); // held by the tween
    return tween(clock, std::move(target), seconds, ease)
        .to([ratio] { return *ratio; },
            [ratio, path, flying](float value) { path->place(*flying, *ratio = value); }, 1);
}
Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const CannonBallPath& path, double seconds,
           Ease ease = Ease::LINEAR);
Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const BezierCurvePath& path, double seconds,
           Ease ease = Ease::LINEAR);
