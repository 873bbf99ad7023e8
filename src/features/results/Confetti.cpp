/*
 * Fills the stage with 90 small paper scraps, each with a random size, start, delay and speed.
 * Three tweens move a scrap at the same time: one lets it fall and then removes it, the others
 * sway and flip it without an end of their own. They all hang in one container, which is what gets
 * removed with the view.
 */
#include "features/results/Confetti.h"

#include "framework/layouts/ResizeManager.h"
#include "platform/basics/Random.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

void Confetti::assignView() {
    constexpr int SCRAPS = 90;
    constexpr Color COLORS[] = {0xffc928, 0xef5fae, 0x6fc84e, 0x9ed4ff, 0xfb9a34, 0xfff3d6};
    const auto width = static_cast<float>(resizeManager()->stageWidth()),
               height = static_cast<float>(resizeManager()->stageHeight());
    // Follows the longer side: a stage of 1500 by 1000 gives scraps 20 wide.
    const float size = std::max(width, height) / 75;

    _scraps = std::make_shared<Container>();
    _scraps->setTouchable(false);
    displayContainer()->add(_scraps);
    Random random;
    auto between = [&random](double low, double high) {
        return static_cast<float>(low + (high - low) * random.unit());
    };
    for (int i = 0; i < SCRAPS; ++i) {
        // The colours take turns, so scrap 7 gets colour 1 and each of the six is used 15 times.
        const auto scrap =
            std::make_shared<Quad>(size, size * between(0.4, 0.7), COLORS[i % std::size(COLORS)]);
        // Starts two sizes above the stage and falls to two sizes below it, so it neither appears
        // nor vanishes in sight.
        scrap->setPosition({between(0, width), -2 * size});
        scrap->setRotation(between(-3, 3));
        _scraps->add(scrap);

        const double delay = between(0, 1.5);
        // With the longest delay and the slowest fall, the last scrap is gone after 6 seconds.
        tween(clock(), scrap, between(2.5, 4.5))
            .delay(delay)
            .to(Y, height + 2 * size)
            .to(ROTATION, between(-6, 6))
            .onComplete([scrap] { scrap->removeFromParent(true); });
        // It sways, and turns over again and again.
        tween(clock(), scrap, between(0.7, 1.2), Ease::IN_OUT)
            .to(X, scrap->x() + size * between(-6, 6))
            .repeat(0, true);
        tween(clock(), scrap, between(0.2, 0.5)).to(SCALE_Y, -1).repeat(0, true);
    }
}

void Confetti::unassignView() {
    // Takes along the scraps that are still falling.
    _scraps->removeFromParent(true);
}
