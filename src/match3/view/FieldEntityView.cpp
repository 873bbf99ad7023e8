/*
 * Gives views on the board their shared motions and a mark that tells others when a motion worth
 * waiting for is over.
 */
#include "match3/view/FieldEntityView.h"

#include "platform/motion/Skeleton.h"
#include "platform/motion/Tween.h"

void FieldEntityView::setAnimatedNow(bool isAnimated) {
    // Reports only the change from moving to still, so repeated calls with false are silent.
    if (std::exchange(_isAnimated, isAnimated) && !isAnimated)
        dispatch(ANIMATION_COMPLETE);
}

void FieldEntityView::unfold(float from, bool mustBeSeen) {
    static constexpr double TIME = 0.3;
    setScale(from);
    Tween& unfolding = tween(*_clock, shared_from_this(), TIME, Ease::OUT_BACK).to(SCALE, 1);
    if (!mustBeSeen)
        return;
    // Only a motion that must be seen sets the mark.
    setAnimatedNow(true);
    unfolding.onComplete([this] { setAnimatedNow(false); });
}

std::shared_ptr<Armature> FieldEntityView::addPuppet(std::string_view name, std::string_view skin) {
    const std::shared_ptr<Armature> puppet = _art->puppet(name, skin);
    if (puppet) {
        add(puppet->display());
        _clock->add(puppet);
    }
    return puppet;
}

void FieldEntityView::createBezierAnimation(Point start, Point end, Point control, double step) {
    std::vector<Point> points;
    // A step of 0.25 gives five points, both ends included; a step of zero or less gives none.
    for (int index = 0; step > 0 && index * step <= 1; ++index) {
        const auto t = static_cast<float>(index * step);
        points.push_back(start * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + end * (t * t));
    }
    buildBezierAnimation(points);
}

void FieldEntityView::dispose() {
    _listeners.clear();
    // Ends a motion cut short, so that whoever waits for it isn't left waiting.
    setAnimatedNow(false);
    Container::dispose();
}
