// How the parts of dialogs move: stars fall into place, icons pop, buttons wiggle, hearts beat. Each recipe
// moves what it is given and ends with `removeTweens`.
#pragma once

#include "platform/motion/Tween.h"

#include <memory>
#include <numbers>
#include <vector>

namespace DialogTweenHelper {

using Target = std::shared_ptr<DisplayObject>;
using Callback = std::function<void()>;

// One step of a recipe. An angle or a scale of NAN is left as it is.
struct Move {
    double seconds;
    float degrees = NAN;
    float scale = NAN;
    double delay = 0;
};
void play(const Target& target, std::vector<Move> moves, Callback onComplete = {});
std::vector<Move> wiggle(float first, float second); // through these scales
void center(const Target& target); // it turns and scales around its middle from now on, without moving

struct Stars {
    std::vector<Target> stars; // those that were won; no more than three fall
    Target title, description; // each nods when a star lands; may be missing
    Callback entity;           // what comes after the last one
};

void animateStars(Stars stars, bool playSound = false);
// Each icon pops and unrolls its box.
void animateEntity(std::vector<Target> icons, std::vector<Target> tasks);
void animateButton(const Target& target);

// Faces in a list of friends that turns its pages. What is hidden is disposed as well.
void showFriendItemTween(const Target& target, Point place, float scale, Callback onComplete = {});
void hideFriendItemTween(const Target& target, Point place, float scale);
void moveFriendItemTween(const Target& target, Point place);
int friendItemTweenCount(); // how many of these are on their way

// Those whose pivots the recipes have moved to their middles. Nothing in the game calls `fixPositions`.
std::vector<std::weak_ptr<DisplayObject>>& changedObjects();
void fixPositions();

void removeTweens(const DisplayObject& target);

constexpr float deg2rad(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}
constexpr float rad2deg(float radians) {
    return radians * 180 / std::numbers::pi_v<float>;
}

}
