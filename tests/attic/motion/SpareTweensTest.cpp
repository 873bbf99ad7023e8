// The recipes by which the parts of dialogs could move.
#include "attic/motion/SpareTweens.h"
#include "attic/mail/MailTweens.h"
#include "framework/TestFramework.h"
#include "framework/widgets/ItemList.h"
#include "platform/display/Image.h"

using namespace DialogTweenHelper;

namespace {

struct SpareTweensTest : testing::Test, TestFramework {
    // The layer shares ownership of the thing, which therefore stays on the stage until the end of
    // the test even when the caller lets go of it.
    Target thing(float scale = 1) {
        const auto made = std::make_shared<Quad>(100, 60);
        made->setPosition({200, 300});
        made->setScale(scale);
        systemManager.screensLayer()->add(made);
        return made;
    }
    // Asks the clock by address, so the target has to be alive for the answer to mean anything.
    bool isMoving(const Target& target) { return systemManager.clock().containsTarget(target.get()); }
};

TEST_F(SpareTweensTest, EachPassesThroughItsScalesAndEndsOrGoesOn) {
    struct Moment {
        double seconds; // since the one before
        float scale;
    };
    // Each row names a recipe, starts it on a thing of scale 0.8 and lists the scales to be met on
    // the way. Endless recipes must still be running after the last moment, the others must have
    // ended by themselves.
    const struct {
        const char* name;
        std::function<void(const Target&)> start;
        std::vector<Moment> moments;
        bool isEndless = false;
    } CASES[] = {
        {"button around a scale", [](auto& it) { animateButtonWithScale(it, 2); }, {{0.1, 2.1f}, {0.7, 2}}},
        {"heart", animateHeart, {{0.128, 1.05f}}, true},
        {"item", [](auto& it) { topPanelItemTween(it, 0.8f); }, {{1.8, 0.75f}, {1.4, 0.85f}}, true},
        {"coin", coinIconTween, {{0.8, 0.8f}, {0.256, 1}}, true},
        {"bubble shown", [](auto& it) { showBubble(it, 1); }, {{0.9, 0.15f}, {0.7, 0.8f}}, true},
        {"bubble hidden", [](auto& it) { hideBubble(it, 1); }, {{0.9, 0.8f}, {1.3, 0.15f}}},
        {"bubble over", [](auto& it) { bubbleOver(it, 1); }, {{0.2, 1.2f}, {0.3, 0.9f}}},
        {"bubble out", [](auto& it) { bubbleOut(it, 1); }, {{0.1, 0.8f}, {0.4, 1.1f}}, true},
        {"tick", checkboxTween, {{0, 1.3f}, {0.4, 0.8f}}},
        {"tick clicked", checkboxClickTween, {{0.128, 0.7f}, {0.3, 1.3f}}},
    };
    for (const auto& [name, start, moments, isEndless] : CASES) {
        SCOPED_TRACE(name);
        // A new thing for each recipe, so no scale is carried over from the one before.
        const Target target = thing(0.8f);
        start(target);
        for (const Moment& moment : moments) {
            // A moment of 0 seconds, as for the tick, makes no steps in the loop below. This empty
            // step is then all that lies between the start and the check, so the recipe has to set
            // 1.3 at once.
            systemManager.clock().advance(0);
            // Steps of 2 ms: 0.128 seconds make 64 of them. Rounding keeps a product that comes
            // out a hair below a whole number from losing a step.
            for (int tick = 0; tick < std::lround(moment.seconds * 500); ++tick)
                systemManager.clock().advance(1.0 / 500);
            EXPECT_NEAR(target->scaleX(), moment.scale, 0.015);
        }
        stage.wait(3);
        EXPECT_EQ(isMoving(target), isEndless);
        // An endless recipe would otherwise go on moving its thing on the shared clock during the
        // following cases.
        removeTweens(*target);
        EXPECT_FALSE(isMoving(target));
    }
}

TEST_F(SpareTweensTest, AButtonWigglesInItsPlaceAndOnlyWhileNothingElseMovesIt) {
    const Target button = thing();
    const Rect place = button->bounds(&*stage);
    int ended = 0;
    animateButtonWithScale(button, 1, [&] { ++ended; });
    // Refused, because the first animation still runs. Its callback would add 10, so the 1
    // expected below shows that it was neither started nor reported as ended.
    animateButtonWithScale(button, 3, [&] { ended += 10; });
    stage.wait(0.1);
    EXPECT_NEAR(rad2deg(button->rotation()), 4.2, 0.8);
    stage.wait(1);
    EXPECT_EQ(ended, 1);
    // Scale and rotation must both be back where they were, or the box would differ from the one
    // measured before the start.
    EXPECT_EQ(button->bounds(&*stage), place);
}

TEST_F(SpareTweensTest, ASentHeartFliesToItsPlaceAndFadesWithItsLetter) {
    const Target heart = thing(), letter = thing();
    int ended = 0;
    animateSendMailHeart(heart, {20, 30}, letter, [&] { ++ended; });
    // The flight takes between 1.3 and 1.7 seconds, and the callback mustn't come before its end.
    stage.wait(1.3);
    EXPECT_EQ(ended, 0);
    stage.wait(0.4);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(heart->position(), (Point{20, 30}));
    // Neither opacity can be below 0, so a sum of 0 means that both have faded completely.
    EXPECT_EQ(heart->alpha() + letter->alpha(), 0);
}

TEST_F(SpareTweensTest, AListGoesOnByOneRow) {
    std::vector<Target> rows;
    for (int row = 0; row < 6; ++row) { // the last one only shows how large the others are
        rows.push_back(std::make_shared<Quad>(50, 50));
        rows.back()->setY(float(100 * row));
        // Rows 0 to 3 are visible at 0, 100, 200 and 300; row 4 waits hidden at 400.
        rows.back()->setVisible(row < 4);
        systemManager.screensLayer()->add(rows.back());
    }
    int ended = 0;
    // The distance equals that between the rows, so each moves into the place of the one before:
    // row 1 goes from 100 to 0, and row 4 appears at 300 in full size, while row 0 shrinks away.
    scrollTopList({.itemDeltaY = 100}, rows, false, [&] { ++ended; });
    stage.wait(0.3);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(rows[0]->scaleX(), 0.15f); // on its way out
    EXPECT_EQ(rows[1]->y(), 0);
    EXPECT_TRUE(rows[4]->visible());
    EXPECT_EQ(rows[4]->y(), 300);
    EXPECT_EQ(rows[4]->scaleX(), 1);
}

}
