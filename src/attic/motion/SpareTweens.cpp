/*
 * Builds small animations out of timed scale steps that are handed to play(). The endless ones
 * have no loop: the callback at the end of a round starts the next, holding its own copy of the
 * target. Several recipes read the resting scale from the target as they start, so they expect it
 * to be at rest then. The bubble recipes pass into topPanelItemTween, which keeps the bubble
 * swinging afterwards.
 */
#include "attic/motion/SpareTweens.h"

#include "core/SystemManager.h"
#include "framework/widgets/ItemList.h"

namespace DialogTweenHelper {

static Clock& spareClock() {
    return SystemManager::getInstance()->clock();
}

void animateButtonWithScale(const Target& target, float scale, Callback onComplete) {
    if (spareClock().containsTarget(target.get()))
        return;
    target->setScale(scale);
    // A pivot of 0 is taken to mean that the target has not been centred yet.
    if (target->pivotX() == 0)
        center(target);
    play(target, wiggle(scale + 0.1f, scale - 0.1f), [=] {
        target->setScale(scale);
        if (onComplete)
            onComplete();
    });
}

// Kept apart from animateHeart so that centring happens once and not on every beat. The last step
// holds scale 1 for 0.132 seconds as a rest between beats.
static void keepBeating(const Target& heart) {
    play(heart, {{0.128, NAN, 1.05f}, {0.066, NAN, 1}, {0.132, NAN, 1}}, [=] { keepBeating(heart); });
}

void animateHeart(const Target& target) {
    center(target);
    play(target, {{0.128, NAN, 1.05f}, {0.066, NAN, 1}}, [=] { keepBeating(target); });
}

void topPanelItemTween(const Target& target, float scale) {
    // Aiming 0.05 past the scale makes the direction turn each round: from 1 with scale 1 it goes
    // to 0.95, then to 1.05, then back to 0.95.
    float next = scale > target->scaleX() ? scale + 0.05f : scale - 0.05f;
    play(target, {{0.5, NAN, next, 0.9}}, [=] { topPanelItemTween(target, scale); });
}

void coinIconTween(const Target& target) {
    if (target->pivotX() == 0)
        center(target);
    // Read anew each round, which works because the last step returns to this same scale.
    float scale = target->scaleX(), large = scale + 0.2f;
    play(target, {{0.231, NAN, large, 0.825}, {0.231, NAN, scale}, {0.231, NAN, large}, {0.231, NAN, scale}},
         [=] { coinIconTween(target); });
}

void showBubble(const Target& target, double delay) {
    float scale = target->scaleX(), height = target->height();
    // It grows from its lower edge.
    target->setPivotY(target->pivotY() + height / std::max(target->scaleY(), 0.01f));
    target->setY(target->y() + height);
    target->setScale(0.15f);
    play(target, {{0.25, NAN, scale + 0.1f, delay}, {0.16, NAN, scale}},
         [=] { topPanelItemTween(target, scale); });
}

void hideBubble(const Target& target, double delay, Callback onComplete) {
    play(target, {{0.16, NAN, target->scaleX() + 0.1f, delay}, {0.916, NAN, 0.15f}}, std::move(onComplete));
}

void bubbleOver(const Target& target, float scale) {
    // The idle swing may still be running and would pull at the same scale, so it is removed
    // first. With scale 1 the bubble goes to 1.2 and stays at 0.9 until something else moves it.
    removeTweens(*target);
    play(target, {{0.2, NAN, scale + 0.2f}, {0.2, NAN, scale - 0.1f}});
}

void bubbleOut(const Target& target, float scale) {
    removeTweens(*target);
    play(target, {{0.1, NAN, scale - 0.2f}, {0.2, NAN, scale + 0.1f}},
         [=] { topPanelItemTween(target, scale); });
}

void checkboxTween(const Target& target) {
    float scale = target->scaleX();
    target->setScale(scale + 0.5f);
    play(target, {{0.128, NAN, scale - 0.1f}, {0.128, NAN, scale}});
}

void checkboxClickTween(const Target& target) {
    float scale = target->scaleX();
    play(target, {{0.128, NAN, scale - 0.1f}, {0.128, NAN, scale + 0.5f}},
         [=] { target->setVisible(false); });
}

void scrollTopList(const ItemPlaces& list, std::vector<Target> items, bool isUp, Callback onComplete) {
    constexpr int ROWS = 4; // in sight
    constexpr float SMALL = 0.15f;
    if (items.size() < 2)
        return;
    // The last item is the measure of full size, so it must not be shrunk itself; it is then left
    // out of the move.
    const float scale = items.back()->scaleX();
    items.pop_back();
    const auto top = static_cast<float>(list.itemStartY), row = static_cast<float>(list.itemDeltaY);
    const float bottom = top + ROWS * row;
    for (const Target& item : items) {
        // With top 0 and rows of 100, bottom is 400. Going down the list, a full-sized item at 0
        // would end at -100, so it shrinks where it is, while a hidden one at 400 appears small at
        // 300 and grows there.
        const float end = item->y() + (isUp ? row : -row);
        const bool isSmall = item->scaleX() < scale, isLeaving = !isUp && end < top;
        Tween& motion = tween(spareClock(), item, 0.2);
        if (isLeaving && !isSmall) {
            motion.to(SCALE, SMALL);
        } else if (isLeaving) {
            item->setVisible(false);
            motion.to(Y, end);
        } else if (item->visible() && isSmall && item->y() >= top) {
            motion.to(SCALE, scale);
        } else if (!item->visible() && end < bottom) {
            item->setY(end);
            item->setScale(SMALL);
            item->setVisible(true);
            motion.to(SCALE, scale);
        } else {
            motion.to(Y, end);
            // An item that slides past the fourth row shrinks on its way out; the end callback
            // then hides it.
            if (item->visible() && !isSmall && end > bottom - row)
                motion.to(SCALE, SMALL);
        }
        // The items move for the same 0.2 seconds, so one callback on the last of them does for
        // the whole list.
        if (item == items.back())
            motion.onComplete([=] {
                for (const Target& moved : items)
                    moved->setVisible(moved->y() < bottom);
                onComplete();
            });
    }
}

}
