/*
 * Starts a resize manager on a stage of a chosen size, changes the window, and compares what
 * listeners hear with the scales, offsets and pictures that come of it. start() has to come first
 * in a test, as the stage and the system manager are empty until then. Events gather in story, and
 * a change of size is told after the window has rested for a while, so the tests step the clock
 * before they look.
 */
#include "framework/layouts/ResizeManager.h"

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "core/utils/DisplayTreeUtil.h"
#include "platform/display/Image.h"
#include "tools/StageForTests.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

struct ResizeManagerTest : testing::Test, TestCore {
    // A tablet's screen, and what it was told since.
    void start(int width, int height, bool isHD, bool isMobile = true) {
        machine.phone.facts.screenWidth = machine.phone.facts.screenHeight = isHD ? 1536 : 768;
        machine.phone.facts.screenDpi = 132;
        Device::initialize(isMobile);
        stage.emplace(width, height);
        systemManager.emplace((*stage)->clock(), &**stage);
        auto manager = std::make_shared<ResizeManager>();
        // Listening begins before initialize(), so that story also has the events of the start
        // itself.
        listeners.push_back(manager->on(ResizeManager::RESIZE, [this] { story.push_back("size"); }));
        listeners.push_back(
            manager->on(ResizeManager::ORIENTATION_CHANGE, [this] { story.push_back("turn"); }));
        listeners.push_back(
            manager->on(ResizeManager::QUALITY_TYPE_CHANGE, [this] { story.push_back("art"); }));
        systemManager->addManager(manager);
        systemManager->initialize();
        // The local shared_ptr ends with start(), so this pointer is good for as long as
        // systemManager keeps the manager.
        resize = manager.get();
    }

    // Members go in reverse order: the listeners first, then the managers, and the stage they were
    // given last.
    std::optional<StageForTests> stage;
    std::optional<SystemManager> systemManager;
    ResizeManager* resize = nullptr;
    std::vector<std::string> story;
    std::vector<Listener> listeners;
};

}

TEST_F(ResizeManagerTest, APhoneHeldUprightTurnsTheArt) {
    start(540, 960, true);
    EXPECT_THAT(story, ElementsAre("turn", "art", "size"));
    // The art's 2048 by 1536 is turned to 1536 by 2048. The width then gives 0.35, less than the
    // height's 0.47, and sets the scale.
    EXPECT_FLOAT_EQ(resize->appScaleX(), 540.0f / 1536);
    EXPECT_FLOAT_EQ(resize->appScaleY(), 960.0f / 2048);
    EXPECT_EQ(resize->appScale(), resize->appScaleX());
}

TEST_F(ResizeManagerTest, AnUprightWindowDoesNot) {
    start(540, 960, false, false);
    EXPECT_FLOAT_EQ(resize->appScale(), 540.0f / 1024);
    // (540 - 1024) / 2: the design width of 1024 goes into the sum without the scale, half of the
    // excess on the left.
    EXPECT_EQ(resize->appLeft(), -242);
}

TEST_F(ResizeManagerTest, ABurstOfSizesIsOneChangeAndHidesEverythingMeanwhile) {
    start(640, 400, false);
    EXPECT_FLOAT_EQ(resize->appScale(), 400.0f / 768 < 640.0f / 1024 ? 400.0f / 768 : 640.0f / 1024);
    story.clear();
    for (int width : {300, 200, 100}) {
        (*stage)->resizeWindow(width, 400);
        EXPECT_FALSE(systemManager->displayRoot()->visible());
        (*stage)->step(0.1);
    }
    // The first size is 0.3 seconds old by now and the last one 0.1. Nothing is told yet, since a
    // new size starts the wait again.
    EXPECT_THAT(story, ElementsAre());
    (*stage)->step(0.2);
    EXPECT_THAT(story, ElementsAre("turn", "size"));
    EXPECT_EQ(resize->stageWidth(), 100);
    EXPECT_TRUE(systemManager->displayRoot()->visible());

    // Two sizes within one wait that end at the old 100 by 400 count as no change, but the display
    // must still come back into sight.
    story.clear();
    (*stage)->resizeWindow(200, 400);
    (*stage)->resizeWindow(100, 400);
    (*stage)->step(0.3);
    EXPECT_THAT(story, ElementsAre()) << "it is as large as before";
    EXPECT_TRUE(systemManager->displayRoot()->visible());
}

TEST_F(ResizeManagerTest, ATurnThatWaitsShowsTheLayoutInADarkFrame) {
    start(400, 300, false);
    const auto land = std::make_shared<Quad>(900, 900, 0xff0000);
    land->setPosition({-300, -300});
    systemManager->screensLayer()->add(land);
    Hold turn = resize->rotationLock().hold("a test");
    (*stage)->resizeWindow(200, 300);
    (*stage)->step(0.3);
    // The old 400 by 300 is shown at half size in a window 200 wide: it is 150 high, from y 75 to
    // 225, so 70 and 230 lie in the dark.
    stage->expectPicture("a turn that waits",
                         {{{100, 70}, 0x060e2d}, {{100, 150}, 0xff0000}, {{100, 230}, 0x060e2d}});
    // While the turn waits, the screen of the layout is still 400 by 300. It begins at 300 in the
    // quad's own coordinates because the quad starts at -300.
    EXPECT_EQ(resize->screenIn(*land), Rect(300, 300, 400, 300));

    turn.reset();
    (*stage)->step(0.1);
    stage->expectPicture("a turn that has come", {{{100, 70}, 0xff0000}, {{100, 230}, 0xff0000}});
    EXPECT_EQ((*stage)->count(), 1);
}

TEST_F(ResizeManagerTest, AScreenShotShowsTheWholeScreen) {
    start(64, 48, false);
    auto paper = std::make_shared<Quad>(32, 48, 0xff8800);
    (*stage)->add(paper);
    Bitmap picture = DisplayTreeUtil::getScreenShot(0.75).value();
    EXPECT_EQ(picture.width(), 48);
    EXPECT_EQ(picture.height(), 36);
    // At 0.75 the paper takes 24 of the 48 pixels across, so 12 lies on it and 36 on the empty
    // stage.
    EXPECT_EQ(StageForTests::colorAt(picture, {12, 18}), 0xff8800u);
    EXPECT_EQ(StageForTests::colorAt(picture, {36, 18}), 0u);
    EXPECT_TRUE(DisplayTreeUtil::getScreenShotBase64(0.75, 4, 40).starts_with("/9j/"));
}

TEST_F(ResizeManagerTest, TheLayersStandInTheirOrder) {
    start(64, 48, false);
    SystemManager& layers = *systemManager;
    Container* root = layers.displayRoot();
    EXPECT_EQ(root->parent(), &**stage);
    int index = 0;
    for (Container* layer :
         {layers.underScreensLayer(), layers.screensLayer(), layers.underDialogsLayer(),
          layers.dialogsLayer(), layers.topLayer(), layers.spinnerLayer(), layers.hintLayer()})
        EXPECT_EQ(root->indexOf(layer), index++);
    layers.dispose();
    EXPECT_EQ((*stage)->count(), 0);
}

TEST_F(ResizeManagerTest, AnotherDesignSizeScalesAnew) {
    start(1920, 1080, true);
    EXPECT_EQ(resize->appTop(), -228);
    resize->setInitialHDAssetsSize(960, 0);
    // The zero leaves the height as it was, 1536. The width of the stage then gives 1920 / 960 =
    // 2.
    EXPECT_EQ(std::pair(resize->appWidth(), resize->appHeight()), std::pair(960, 1536));
    EXPECT_FLOAT_EQ(resize->appScaleX(), 2);
}
