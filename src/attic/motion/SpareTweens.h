// More recipes by which the parts of dialogs could move. No dialog uses them.
#pragma once

#include "hud/motion/DialogTweenHelper.h"

struct ItemPlaces;

namespace DialogTweenHelper {

// Does nothing, and never calls back, while the target is moved by something else.
void animateButtonWithScale(const Target& target, float scale, Callback onComplete = {});

// These three go on until their tweens are removed.
void animateHeart(const Target& target);
void topPanelItemTween(const Target& target, float scale);
void coinIconTween(const Target& target);

void showBubble(const Target& target, double delay);
void hideBubble(const Target& target, double delay, Callback onComplete = {});
void bubbleOver(const Target& target, float scale);
void bubbleOut(const Target& target, float scale);
void checkboxTween(const Target& target);
void checkboxClickTween(const Target& target);

// A column with four rows in sight goes on by one. The last item stays, and shows how large the others are.
void scrollTopList(const ItemPlaces& list, std::vector<Target> items, bool isUp, Callback onComplete);

}
