/*
 * Builds three tweens that each take a third of the time and chains them, so that the clock is
 * given just the first. A target 200 wide with a delta of 0.1 goes to 180, then 220, then back to
 * 200.
 */
#include "hud/motion/BreatheEffect.h"

#include "core/SystemManager.h"
#include "core/utils/DisplayTreeUtil.h"
#include "platform/motion/Tween.h"

void BreatheEffect::play(const std::shared_ptr<DisplayObject>& target) const {
    if (!target)
        return;
    // A delta of 1 or more would shrink the target to nothing or below, so it gives way to the
    // plain one, as do zero and negative values.
    const float depth = delta > 0 && delta < 1 ? delta : PLAIN_DELTA;
    const float width = std::trunc(target->width()), height = std::trunc(target->height());
    const Point place = target->position(), pivot{target->pivotX(), target->pivotY()};
    if (isCentered && pivot == Point{} && place.x >= 0 && place.y >= 0)
        PivotUtil::center(*target);

    const auto grow = [&](float share) {
        auto motion = std::make_shared<Tween>(target, seconds / 3);
        motion->to(WIDTH, width * share).to(HEIGHT, height * share);
        return motion;
    };
    const auto shrink = grow(1 - depth), swell = grow(1 + depth), rest = grow(1);
    shrink->delay(delay).next(swell);
    swell->next(rest);
    // Centring changes the pivot, so the values saved before it are put back at the end.
    if (isCentered)
        rest->onComplete([=] {
            target->setPosition(place);
            target->setPivot(pivot);
        });
    SystemManager::getInstance()->clock().add(shrink);
}
