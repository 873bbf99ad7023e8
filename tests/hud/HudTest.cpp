/*
 * Puts tweens, buttons, panels and the curtain between screens on a simulated stage and checks
 * what a player would see or touch. The tests hang plain objects or small layouts on the screens
 * layer, let time pass with stage.wait, send touches at stage points, and then read positions,
 * visibility or counters. Waits are chosen close to a change, so a new duration in a tween may
 * need new waits here.
 */
#include "framework/TestFramework.h"
#include "framework/audio/AudioManager.h"
#include "hud/dialogs/Curtain.h"
#include "hud/dialogs/LoadingSpinners.h"
#include "hud/motion/BreatheEffect.h"
#include "hud/motion/DialogTweenHelper.h"
#include "hud/panels/SettingsPanel.h"
#include "hud/panels/SettingsSwitches.h"
#include "hud/widgets/GameButtons.h"
#include "platform/display/Image.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// The 80 by 80 quad goes in first, beneath the children. It gives the container an area to touch,
// and it counts as a child: without others, count() is 1.
std::shared_ptr<Container> named(const char* name,
                                 std::vector<std::shared_ptr<DisplayObject>> children = {}) {
    auto made = std::make_shared<Container>();
    made->setName(name);
    made->add(std::make_shared<Quad>(80, 80));
    for (auto& child : children)
        made->add(child);
    return made;
}

struct FirstScreen {};
struct SecondScreen {};
struct HudTest : testing::Test, TestFramework {
    HudTest() { systemManager.registerController(std::make_shared<BackKey>(systemManager)); }
};

// The stars are lifted from 300 to 200 at once and fall back. The callback comes once, between
// 1.15 and 1.3 seconds after the start, and by 1.6 seconds the four are exactly where they began.
TEST_F(HudTest, StarsFallOneAfterTheOtherAndThenTheRestFollows) {
    std::vector<DialogTweenHelper::Target> stars;
    for (int index = 0; index < 4; ++index) {
        stars.push_back(std::make_shared<Quad>(50, 50));
        stars.back()->setPosition({100.0f * float(index), 300});
        systemManager.screensLayer()->add(stars.back());
    }
    int followed = 0;
    DialogTweenHelper::animateStars({.stars = stars, .entity = [&] { ++followed; }});
    EXPECT_EQ(stars[0]->y(), 200);
    stage.wait(1.15);
    EXPECT_EQ(followed, 0);
    stage.wait(0.15);
    EXPECT_EQ(followed, 1);
    stage.wait(0.3);
    for (int index = 0; index < 4; ++index)
        EXPECT_EQ(stars[index]->position(), (Point{100.0f * float(index), 300}));
    // Without stars there is nothing to wait for, so the callback runs within the call.
    DialogTweenHelper::animateStars({.entity = [&] { ++followed; }});
    EXPECT_EQ(followed, 2);
}

TEST_F(HudTest, ABreathEndsWhereItBegan) {
    auto face = std::make_shared<Quad>(100, 100);
    face->setPosition({10, 20});
    systemManager.screensLayer()->add(face);
    BreatheEffect{.seconds = 3, .delta = 0.1f}.play(face);
    stage.wait(2);
    // After two of the three seconds the scale is about 1 + delta, so 100 becomes 110. The middle
    // stays at 10 + 50 = 60, so the face grows around it and not from its corner.
    const Rect largest = face->bounds(&*stage);
    EXPECT_NEAR(largest.width, 110, 1);
    EXPECT_NEAR(largest.center().x, 60, 1);
    stage.wait(1.1);
    EXPECT_EQ(face->bounds(&*stage), (Rect{10, 20, 100, 100}));
}

// Hiding, moving and showing share one count, which a tween leaves when it ends or is removed. The
// hidden face is also taken from its parent.
TEST_F(HudTest, FriendsAreCountedWhileTheyMove) {
    std::vector<DialogTweenHelper::Target> faces;
    for (int index = 0; index < 3; ++index) {
        faces.push_back(std::make_shared<Quad>(50, 50));
        systemManager.screensLayer()->add(faces.back());
    }
    DialogTweenHelper::hideFriendItemTween(faces[0], {-60, 0}, 0.15f);
    DialogTweenHelper::moveFriendItemTween(faces[1], {0, 0});
    DialogTweenHelper::showFriendItemTween(faces[2], {60, 0}, 0.8f);
    EXPECT_EQ(DialogTweenHelper::friendItemTweenCount(), 3);
    DialogTweenHelper::removeTweens(*faces[1]);
    EXPECT_EQ(DialogTweenHelper::friendItemTweenCount(), 2);
    stage.wait(0.7);
    EXPECT_EQ(DialogTweenHelper::friendItemTweenCount(), 0);
    EXPECT_FALSE(faces[0]->parent());
    EXPECT_EQ(faces[2]->x(), 60);
    EXPECT_EQ(faces[2]->scaleX(), 0.8f);
}

// Pressing takes 8 from pivotY and releasing adds 8 to whatever it is then: 0 - 8 + 20 = 12, and
// 12 + 8 = 20. Restoring a value saved at the press would lose the other move.
TEST_F(HudTest, AButtonSinksWhilePressedAndKeepsItsPlace) {
    auto view = named("Btn");
    systemManager.screensLayer()->add(view);
    TQButton button;
    button.setViewObject(view);
    stage->touch(0, TouchPhase::BEGAN, {40, 40});
    view->setPivotY(view->pivotY() + 20); // something else moves it meanwhile
    EXPECT_EQ(view->pivotY(), 12);
    stage->touch(0, TouchPhase::ENDED, {40, 40});
    EXPECT_EQ(view->pivotY(), 20);
    button.setViewObject(nullptr);
}

TEST_F(HudTest, AButtonThatIsHeldWhileTheWindowChangesOrThatLosesItsViewKeepsItsHeight) {
    const Pack pack = addPack("Plain", R"({"c": [{"name": "Btn", "width": 80, "height": 80}]})");
    addPicture(pack, "Btn", 80, 80, 0xff0000);
    const auto drawing = GUIView::create(pack, "Plain", {.isScale = false});
    systemManager.screensLayer()->add(drawing);
    const auto view = drawing->getChildByPath("Btn");
    TQButton button;
    button.setViewObject(view);
    stage->touch(0, TouchPhase::BEGAN, {40, 40});
    // The layout is done anew while the finger is down. The pivot must then be -8, neither 0 nor
    // -16, or the release would not end at 0.
    drawing->onAppResize();
    EXPECT_EQ(view->pivotY(), -8) << "it is still held";
    stage->touch(0, TouchPhase::ENDED, {40, 40});
    EXPECT_EQ(view->pivotY(), 0);

    // The handler takes the view away in the midst of the tap, and the view must still get its
    // height back.
    button.click([&] { button.setViewObject(nullptr); });
    stage.tap({40, 40});
    EXPECT_EQ(view->pivotY(), 0);
}

// Being open is a state of the panel, not of its view: it is opened with the first view, and the
// second is visible as soon as it is set.
TEST_F(HudTest, TheSettingsPanelRemembersThatItIsOpen) {
    auto view = [] {
        return named("PanelSettings",
                     {named("BtnMusic", {named("IconMusic_off")}),
                      named("BtnSound", {named("IconSound_off")}), named("BtnMessage"), named("BtnExit")});
    };
    int exits = 0;
    SettingsPanel panel([&] { ++exits; });
    auto first = view();
    systemManager.screensLayer()->add(first);
    panel.setViewObject(first);
    EXPECT_FALSE(first->visible());
    panel.open();

    auto second = view();
    systemManager.screensLayer()->add(second);
    panel.setViewObject(second);
    EXPECT_TRUE(second->visible());
    auto icon = std::static_pointer_cast<Container>(second->find("BtnSound"))->find("IconSound_off");
    EXPECT_FALSE(icon->visible());
    systemManager.audioManager()->setSoundOn(false);
    EXPECT_TRUE(icon->visible());
    systemManager.audioManager()->setSoundOn(true);
    // The containers lie on top of each other at the origin, so the exit button is moved to where
    // it is hit alone.
    second->find("BtnExit")->setPosition({300, 300});
    stage.tap({340, 340});
    EXPECT_EQ(exits, 1);
    panel.setViewObject(nullptr);
}

TEST_F(HudTest, AMacHasNoButtonForTheFullScreen) {
    for (auto [system, isSeen] : {std::pair{"Linux", true}, {"Mac OS 10.14", false}}) {
        Machine::current().phone.facts.system = system;
        const auto view = named("BtnFullscreen", {named("IconFullscreen"), named("IconFullscreenOff")});
        const auto button = makeComponent<FullScreenButton>();
        button->setViewObject(view);
        EXPECT_EQ(view->visible(), isSeen) << system;
    }
}

TEST_F(HudTest, ATickThatOnlyShowsSomethingIgnoresTouches) {
    const auto tick = named("check"), view = named("Mark", {tick});
    systemManager.screensLayer()->add(view);
    const auto mark = makeComponent<CheckMark>();
    mark->setViewObject(view);
    mark->setChecked(true);
    // This comes after setViewObject and overrides what that call chose, so the mark itself must
    // leave the tap unanswered.
    view->setTouchable(true); // even where a host lets touches through to it
    stage.tap({40, 40});
    EXPECT_TRUE(mark->checked() && tick->visible());
}

TEST_F(HudTest, APriceInCoinsHasItsCoinOnlyWhileItIsShown) {
    const Pack pack = addPack("CommonElements", R"({"name": "CommonElements", "c": []})");
    pack->addTexture("IconCoin", Texture::fromBitmap(Bitmap(8, 8)));
    const auto place = named("ContainerIcon");
    const auto button = makeComponent<BuyForCoinsButton>();
    button->setViewObject(named("Btn", {place}));
    // The quad from named and the coin make 2. Given another view, the button takes its coin out
    // of the old one, which leaves 1.
    EXPECT_EQ(place->count(), 2);
    button->setViewObject(named("BtnWithoutIcon"));
    EXPECT_EQ(place->count(), 1);
}

// Frames count only on the stage, so the first 7 change nothing. Then 9 frames bring one jump of
// 360 / 8 = 45 degrees, and the tenth brings the next.
TEST_F(HudTest, APinwheelTurnsByAnEighthEveryFiveFramesOnTheStage) {
    const auto spinner = std::make_shared<ImageSpinner>();
    const auto degreesAfter = [&](int frames) {
        while (frames-- > 0)
            stage->step(1.0 / 60);
        return std::lround(DialogTweenHelper::rad2deg(spinner->at(0)->rotation()));
    };
    EXPECT_EQ(degreesAfter(7), 0);
    systemManager.screensLayer()->add(spinner);
    EXPECT_EQ(degreesAfter(9), 45);
    EXPECT_EQ(degreesAfter(1), 90);
}

TEST_F(HudTest, WhatARecipeHasCentredIsShiftedByHalfItsSize) {
    const auto face = std::make_shared<Quad>(100, 60);
    // The list must not keep its objects alive: the temporary quad dies with this statement, and
    // fixPositions has to pass over its entry.
    DialogTweenHelper::changedObjects() = {face, std::make_shared<Quad>(1, 1)}; // the second is gone at once
    DialogTweenHelper::fixPositions();
    EXPECT_EQ(face->position(), (Point{50, 30}));
}

TEST_F(HudTest, TheCurtainCoversAChangeOfScreensAndGivesTouchesBack) {
    addPack("Plain", R"({"name": "Plain", "c": [{"name": "Paper", "width": 100, "height": 100}]})");
    addPack("ScreenLoader", R"({"name": "ScreenLoader", "c": [
        {"name": "ScreenLoaderBg", "width": 400, "height": 300},
        {"name": "tfLoading", "width": 400, "height": 60, "fontName": "Comfortaa", "fontSize": 40}]})");
    dialogs().bind<BetweenScreensMediator>();
    screens().bind<EmptyScreen<FirstScreen>>();
    screens().bind<EmptyScreen<SecondScreen>>();
    screens().show(FirstScreen{});
    stage.wait(0.5);
    // Set only after the first screen is up, so that the curtain belongs to the second change
    // alone.
    screens().preScreenHolder = TypeKey::of<Curtain>();

    auto& backKey = *systemManager.getController<BackKey>();
    screens().show(SecondScreen{});
    stage.wait(0.5);
    EXPECT_FALSE(systemManager.displayRoot()->touchable());
    EXPECT_EQ(systemManager.touchLock().holders(), "curtain");
    EXPECT_TRUE(backKey.isHeld());
    stage.wait(2.2);
    EXPECT_TRUE(systemManager.displayRoot()->touchable());
    EXPECT_FALSE(backKey.isHeld());
    EXPECT_EQ(screens().currentScreen()->request().type(), TypeKey::of<SecondScreen>());

    screens().show(SecondScreen{}); // is there already
    stage.wait(0.1);
    EXPECT_FALSE(dialogs().checkShowing<Curtain>());
}

}
