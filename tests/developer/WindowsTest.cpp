/*
 * Drives the console and a cheat panel by tapping their named buttons, then checks the text,
 * files, labels and callbacks that result. Parts are looked up on the stage anew each time, since
 * they come and go as windows open and close.
 */
#include "developer/TestWindows.h"

#include "developer/cheats/CoreMobileCheatPanel.h"
#include "developer/console/DebugConsole.h"

namespace {

using testing::HasSubstr;

TEST_F(WindowsTest, TheConsolesListKeepsOneEntryForEachKey) {
    DebugConsole console(*stage, "");
    std::string opened;
    DialogsList& list = console.dialogsList();
    list.addDialogToList("Big Wolf", [&] { opened += "first"; });
    // Both spellings come down to the name BigWolf, so this entry replaces the first together with
    // its callback.
    list.addDialogToList("Big-Wolf!", [&] { opened += "second"; }, "a wolf");
    list.addDialogToList("Witch", [] {});
    // A null callback takes the entry out again, which is why no Witch is found below.
    list.addDialogToList("Witch", nullptr);
    console.setVisible(true);
    console.allowsDialogsList = false;
    click("Dialogs");
    EXPECT_TRUE(console.text().ends_with("Display dialogs list is disabled in config.\n"));
    console.allowsDialogsList = true;
    click("Dialogs");
    EXPECT_FALSE(find("Witch"));
    stage->touch(0, TouchPhase::HOVER, StageForTests::middle(*find("BigWolf")));
    stage.wait(0.1);
    ASSERT_TRUE(find("Tooltip"));
    EXPECT_EQ(find("Tooltip")->label(), "a wolf");
    click("BigWolf");
    EXPECT_EQ(opened, "second");

    console.setVisible(false);
    EXPECT_FALSE(find("Dialogs") || find("BigWolf") || find("Tooltip"));
}

TEST_F(WindowsTest, TheConsoleSavesItsLinesAndCloses) {
    DebugConsole console(*stage, "");
    console.setVisible(true);
    console.write(Log::ERROR_PRIORITY, "the wolf is gone");
    machine.phone.setAlerts([](const Alert&) { return 0; });
    click("S");
    stage.wait(0.1);
    EXPECT_THAT(savedLog(), HasSubstr("the wolf is gone"));
    click("Dialogs");
    // The list and the console each have a button X, so the search is kept inside the list here.
    stage.tap(*find("X", find<Container>("dialogsList")));
    EXPECT_FALSE(find<Container>("dialogsList"));
    click("X");
    EXPECT_FALSE(find("Dialogs"));
}

TEST_F(WindowsTest, ACheatPanelMayHangFromTheLeftAndCountsErrors) {
    struct LeftPanel : CoreMobileCheatPanel {
        explicit LeftPanel(Stage& stage) : CoreMobileCheatPanel(stage, {.alignToRight = false}) {}
        std::vector<Button> buttonsConfig() override {
            return {{"a", [] {}}, {"b", [] {}}, {GAP}, {"c", [] {}}};
        }
    } panel(*stage);
    // More errors than the label shows: 150 lines give 99.
    for (int line = 0; line < 150; ++line)
        Log::error("test", "early");
    panel.init(systemManager);
    EXPECT_EQ(find("O")->label(), "99");
    // The first fatal line starts a count of its own, so the label falls from 99 to 1.
    Log::fatal("test", "worse");
    EXPECT_EQ(find("O")->label(), "1");
    EXPECT_EQ(find("c")->toGlobal({}).x, 0);
    // GAP widens the step from b to c to 1.2 times the step from a to b, for example 60 instead of
    // 50.
    EXPECT_NEAR((find("c")->y() - find("b")->y()) / (find("b")->y() - find("a")->y()), 1.2, 0.01);
}

}
