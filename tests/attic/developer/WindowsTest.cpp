/*
 * Drives the developer windows the way a finger would: by taps, drags and clicks on labels found
 * on the stage. The command panel collects what its elements say in one string, so order and
 * repetition are checked together. The log window reads a shared ScreenLog, and its filter,
 * scrolling and saving are judged by the text it shows or writes. The last test ties a button to
 * the console.
 */
#include "developer/TestWindows.h"

#include "attic/developer/CP.h"
#include "attic/developer/DebugButton.h"
#include "attic/developer/LogWindow.h"
#include "developer/console/DebugConsole.h"
#include "developer/widgets/LogView.h"
#include "platform/text/TextInput.h"

namespace {

using testing::HasSubstr, testing::Not;

TEST_F(WindowsTest, TheCommandPanelRunsItsElements) {
    std::string heard;
    const auto panel = std::make_shared<CP>([&](const CP::Element& element) { heard += element.name + " "; });
    stage->add(panel);
    panel->setSize(200, 120);
    panel->addButton(CP::COMMON, "twin");
    // One click on this name gives "twin other": the panel's shared handler writes the name and
    // this button's own callback writes the rest.
    panel->addButton(CP::COMMON, "twin", [&] { heard += "other "; });
    panel->addToggle(CP::COMMON, "slow", true);
    panel->nextLine(CP::COMMON);
    panel->addInput(CP::COMMON, "coins", "5");
    panel->addButton(CP::COMMON, "much too long for the row");
    panel->addTab(CP::SHOP);
    StageForTests::save(stage->picture(*panel, 2), "command_panel");
    // The long label doesn't fit beside the input and goes to a lower row.
    EXPECT_GT(find("much too long for the row")->y(), find<Container>("coins")->y());

    click("twin");
    click("slow");
    EXPECT_EQ(find("slow")->label(), "[-]slow");
    EXPECT_FALSE(panel->getElement(CP::COMMON, "slow")->isOn);
    // Typed text stays in the field until "coins" is clicked; before that the element still holds
    // 5.
    find<TextInput>("")->setText("77");
    EXPECT_EQ(panel->getElement(CP::COMMON, "coins")->text, "5");
    click("coins");
    EXPECT_EQ(panel->getElement(CP::COMMON, "coins")->text, "77");
    // The toggle is renamed and its tab then cleared, so the click on the new name adds nothing to
    // what is heard.
    panel->updateElement(CP::COMMON, "slow", [](CP::Element& toggle) { toggle.name = "fast"; });
    panel->clearTab(CP::COMMON);
    click("fast");
    EXPECT_EQ(heard, "twin other slow coins ");

    // The panel is dragged by its lower right corner far past the stage and must stop where it
    // still fits whole.
    stage.drag({190, 110}, {5000, 5000});
    EXPECT_EQ(panel->position(), (Point{stage->stageWidth() - 200, stage->stageHeight() - 120}));
}

TEST_F(WindowsTest, ACommandMayRemoveItsOwnTab) {
    const auto panel = std::make_shared<CP>();
    stage->add(panel);
    panel->addTab(CP::SHOP);
    panel->addTab(CP::SHOP);
    // This callback removes the tab that holds the clicked toggle, so the panel has to bear losing
    // it in the middle of the call.
    panel->addToggle(CP::SHOP, "leave", false, [&] { panel->removeTab(CP::SHOP); });
    panel->addToggle(CP::SHOP, "leave", false, [&] { panel->removeTab(CP::COMMON); });
    click(CP::SHOP);
    click("leave");
    EXPECT_EQ(panel->currentTab(), CP::COMMON);
    EXPECT_TRUE(find(CP::COMMON));
    // SHOP was added twice, yet none is left after the removal.
    EXPECT_FALSE(find(CP::SHOP));
}

TEST_F(WindowsTest, TheLogWindowFiltersFollowsAndSaves) {
    ScreenLog log;
    log.notice("[Vungle]", "<b>", 1);
    log.warn("[AdColony]", "has a line that is too long for one row of the window");
    LogWindow window(*stage, log);
    window.addChannelToggler("[Vungle]");
    window.toggle();
    const LogView& view = *find<LogView>("LogView");
    EXPECT_THAT(view.shownText(), HasSubstr("[Vungle] <b> 1"));
    click("CH");
    click("[Vungle]");
    StageForTests::save(stage->picture(*find<Container>("LogWindow"), 2), "log_window");
    EXPECT_THAT(view.shownText(), Not(HasSubstr("<b>")));
    EXPECT_THAT(view.shownText(), HasSubstr("[AdColony]"));

    for (int line = 1; line <= 50; ++line)
        log.info("line", line);
    EXPECT_THAT(view.shownText(), testing::EndsWith("line 50\n"));
    // Dragging down leaves the end of the log. From then on a new line must not move the text
    // being read.
    stage.drag({150, 60}, {150, 160});
    const std::string scrolledUp = view.shownText();
    log.error("one more");
    EXPECT_EQ(view.shownText(), scrolledUp);
    const Rect frame = view.bounds(&*stage);
    // The tap lands 2 units inside the right edge, a twelfth of the way down.
    stage.tap({frame.x + frame.width - 2, frame.y + frame.height / 12}); // the top of the scroll bar
    EXPECT_THAT(view.shownText(), HasSubstr("[AdColony]"));
    // Back to the end first, so that the last line shown is "one more" and the next entry can
    // prove that following is off.
    stage.drag({150, 160}, {150, -1000});
    window.setAutoScroll(false);
    log.error(ScreenLog::stack());
    EXPECT_THAT(view.shownText(), testing::EndsWith("one more\n"));
    EXPECT_GT(std::ranges::count(log.lines().back().text, '\n'), 3);

    machine.phone.setAlerts([](const Alert&) { return 0; });
    click("S");
    stage.wait(0.1);
    // The hidden channel is saved all the same: the filter acts on the view, not on the log.
    // Markup in a message is escaped, so <b> becomes &lt;b&gt;.
    EXPECT_THAT(savedLog(),
                testing::ContainsRegex("^<font color=\"#ff00\">[0-9:.]+\t.Vungle. &lt;b&gt; 1</font>\n"));
    click("X");
    EXPECT_FALSE(find("X"));
}

TEST_F(WindowsTest, TheButtonShowsAndHidesTheConsole) {
    DebugConsole console(*stage, "");
    const auto button = std::make_shared<DebugButton>(console, 1);
    stage->add(button);
    for (const bool isShown : {true, false}) {
        stage.tap(*button);
        EXPECT_EQ(console.isVisible(), isShown);
    }
}

}
