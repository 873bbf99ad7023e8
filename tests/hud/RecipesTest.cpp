// The recipes by which the parts of dialogs move.
#include "framework/TestFramework.h"
#include "hud/motion/DialogTweenHelper.h"
#include "platform/display/Image.h"

using namespace DialogTweenHelper;

namespace {

struct RecipesTest : testing::Test, TestFramework {
    Target thing() {
        const auto made = std::make_shared<Quad>(100, 60);
        made->setPosition({200, 300});
        systemManager.screensLayer()->add(made);
        return made;
    }
};

TEST_F(RecipesTest, AButtonWigglesInItsPlace) {
    const Target button = thing();
    // The place is measured before the wiggle starts, for the last check compares against it
    // exactly, without a tolerance.
    const Rect place = button->bounds(&*stage);
    animateButton(button);
    // Caught on its way, the button must be larger and turned; otherwise one that never moved
    // would pass the check at the end.
    stage.wait(0.1);
    EXPECT_NEAR(button->scaleX(), 1.1, 0.02);
    EXPECT_NEAR(rad2deg(button->rotation()), 4.2, 0.8);
    stage.wait(1);
    EXPECT_EQ(button->bounds(&*stage), place);
}

}
