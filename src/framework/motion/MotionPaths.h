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

// Rises steeply and falls gently onto its end.
struct BezierCurvePath {
    Point from, to;

    void place(DisplayObject& target, float position) const;
};

Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const CannonBallPath& path, double seconds,
           Ease ease = Ease::LINEAR);
Tween& fly(Clock& clock, std::shared_ptr<DisplayObject> target, const BezierCurvePath& path, double seconds,
           Ease ease = Ease::LINEAR);
