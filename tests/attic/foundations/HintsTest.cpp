/*
 * Checks where a hint is put, beside the pointer or beside a view. The expected places follow from
 * a hint of 100 by 30 and a gap of 10.
 */
#include "attic/foundations/HintManager.h"
#include "framework/TestFramework.h"
#include "platform/display/Image.h"

namespace {

struct HintsTest : testing::Test, TestFramework {
    HintsTest() { hints.initialize(systemManager); }

    HintManager hints;
};

TEST_F(HintsTest, AHintTurnsAwayFromTheEdgeOfTheScreen) {
    auto place = [&] { return systemManager.hintLayer()->at(0)->position(); };
    stage->touch(0, TouchPhase::HOVER, {500, 300});
    hints.showOnMouse("here");
    EXPECT_EQ(place(), (Point{510, 310}));
    stage->touch(0, TouchPhase::HOVER, {1020, 300});
    hints.showOnMouse("here");
    // At the right edge the hint flips to the pointer's other side: 1020 - 10 - 100 = 910.
    EXPECT_EQ(place(), (Point{910, 310}));
    hints.hide();
    EXPECT_EQ(systemManager.hintLayer()->count(), 0);
}

TEST_F(HintsTest, AHintStandsBesideEachEdge) {
    using Show = void (HintManager::*)(const DisplayObject&, const std::string&, bool);
    const std::tuple<Show, bool, Point> TABLE[] = {
        {&HintManager::showLeftOf, false, {90, 235}},
        {&HintManager::showRightOf, true, {410, 185}},
        {&HintManager::showUnderOf, true, {150, 160}},
        {&HintManager::showDownOf, false, {250, 310}},
    };
    const auto view = std::make_shared<Quad>(200, 100, 0x64bf45);
    view->setPosition({200, 200});
    systemManager.screensLayer()->add(view);
    stage->touch(0, TouchPhase::HOVER, {5, 5});
    // The view covers 200 to 400 by 200 to 300. Without following, the hint is centred on the
    // side: 250 - 15 = 235. With it, the pointer at 5, 5 is held to the view's nearest edge: 200 -
    // 15 = 185. showUnderOf ends above the view, at 200 - 10 - 30 = 160.
    for (const auto& [show, follows, place] : TABLE) {
        (hints.*show)(*view, "here", follows);
        EXPECT_EQ(systemManager.hintLayer()->at(0)->position(), place);
    }
    hints.showInside(*view, "here");
    EXPECT_EQ(systemManager.hintLayer()->at(0)->position(), (Point{250, 235}));
}

}
