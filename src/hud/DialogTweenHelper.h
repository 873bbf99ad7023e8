// How the parts of dialogs move: stars fall into place, icons pop, buttons wiggle, hearts beat. Each recipe
// moves what it is given and ends with `removeTweens`.
#pragma once

#include "platform/Tween.h"

#include <memory>
#include <vector>

namespace DialogTweenHelper {

using Target = std::shared_ptr<DisplayObject>;
using Callback = std::function<void()>;

struct Stars {
    std::vector<Target> stars; // those that were won; no more than three fall
    Target title, description; // each nods when a star lands; may be missing
    Callback entity;           // what comes after the last one
};

void animateStars(Stars stars, bool playSound = false);
// Each icon pops and unrolls its box.
void animateEntity(std::vector<Target> icons, std::vector<Target> tasks);
void animateButton(const Target& target);
void animateButtonWithScale(const Target& target, float scale, Callback onComplete = {});

// These go on until their tweens are removed.
void animateHeart(const Target& target);
void topPanelItemTween(const Target& target, float scale);
void coinIconTween(const Target& target);

void showBubble(const Target& target, double delay);
void hideBubble(const Target& target, double delay, Callback onComplete = {});
void bubbleOver(const Target& target, float scale);
void bubbleOut(const Target& target, float scale);
void checkboxTween(const Target& target);
void checkboxClickTween(const Target& target);

void removeTweens(const DisplayObject& target);

}
