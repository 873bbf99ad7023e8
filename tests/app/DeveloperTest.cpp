// The developer's panel over the real program.
#include "app/Robot.h"

#include "developer/DialogEnterValue.h"
#include "developer/DialogsList.h"
#include "platform/text/TextInput.h"
#include "player/PlayerController.h"
#include "server/offline/MobileServerManager.h"

namespace {

// A robot started with the developer's switch on, which is the last argument. It presses the
// panel's buttons and reads the results from the save.
struct Developer : Robot {
    explicit Developer(const std::filesystem::path& folder) : Robot(folder, 1280, 960, true) {}

    // From the right upper corner, far enough.
    void openPanel() {
        // The stage is 1280 wide, so the drag begins 80 from the right edge and runs 600 to the
        // left along the top. Only then is the button pressed that opens the panel.
        stage.drag({1200, 40}, {600, 40});
        stage.wait(0.1);
        press("O");
    }

    void cheat(const std::string& button) {
        press(button);
        stage.wait(1);
    }

    // Read anew from the save at each call, so a test sees what was kept and not merely what the
    // running game believes.
    Json profile() { return system().getController<MobileServerManager>()->getOfflineSave()["profile"]; }
};

}

TEST(DeveloperPanel, IsNotThereForPlayers) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    EXPECT_FALSE(robot.stage->find("CheatPanel"));
    // The callback belongs to Log as a whole and not to one robot, so it must be unset when there
    // is no panel.
    EXPECT_FALSE(Log::priorityCounterCallback);
}

TEST(DeveloperPanel, GivesCoinsAndWinsALevel) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    developer.look("developer_panel");

    developer.cheat("[.....] coins");
    // The box that was opened last is the last child of the stage. The cast gives null for
    // anything else, and the assertion then ends the test before the box is used.
    const auto box = std::dynamic_pointer_cast<DialogEnterValue>(developer.stage->children().back());
    ASSERT_TRUE(box);
    box->textInput().setText("250");
    developer.look("developer_asks");
    developer.cheat("OK");
    EXPECT_EQ(developer.profile()["coins"], 250);
    // The amount has to arrive in both places, in the save and in the model that the running game
    // uses.
    EXPECT_EQ(developer.system().getController<PlayerController>()->mePlayerModel().coins(), 250);

    developer.system().getController<GameController>()->startGame(1);
    developer.until("the level is there", [&] { return developer.level() && developer.isResting(); });
    developer.stage.wait(2);
    developer.cheat("don'tTapOutGameScreen");
    // First the moves are cut to one, which is checked on the model, then the level is won with
    // three stars. Winning level 1 must also lift the saved player to level 2.
    developer.cheat("GOTO_1_MOVE");
    EXPECT_EQ(developer.levels().gameSessionFieldModel()->count(), 1);
    developer.cheat("WIN_3");
    developer.until("the victory is told", [&] { return developer.sees<Victory>(); });
    EXPECT_EQ(developer.levels().getLevelProgressByLevel(1)->stars, 3);
    EXPECT_EQ(developer.profile()["level"], 2);
}

TEST(DeveloperPanel, ShowsTheLog) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    // Written before the window is opened, so the log has to show what came earlier. It must also
    // be in the saved file, although "errors" is pressed before "Save".
    Log::error("test", "the wolf is gone");
    developer.cheat("Log");
    developer.look("developer_log");
    EXPECT_TRUE(developer.stage->find("LogWindow"));
    developer.cheat("errors");
    developer.look("developer_log_without_errors");
    developer.cheat("Save");
    // Stays empty if no log was saved or it can't be read, and the search below then fails.
    std::string kept;
    for (const std::string& name : Machine::current().storage.list())
        if (name.starts_with("log_"))
            kept = Machine::current().storage.readText(name).value_or("");
    EXPECT_NE(kept.find("the wolf is gone"), std::string::npos);
    developer.cheat("X");
    EXPECT_FALSE(developer.stage->find("LogWindow"));
}

TEST(DeveloperPanel, SurvivesEachOfItsButtons) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    const auto panel = std::dynamic_pointer_cast<Container>(developer.stage->find("CheatPanel"));
    const auto buttons = std::dynamic_pointer_cast<Container>(panel->children().back());
    // The names are gathered first, because a press may change what is on the stage while the loop
    // runs. The set also presses each name just once.
    std::set<std::string> names;
    for (const auto& button : buttons->children())
        names.insert(button->name());
    // Guards against having found the wrong container, with which the loop would prove little.
    EXPECT_GT(names.size(), 25u);
    // This one has a test of its own below.
    names.erase("Dialogs");
    for (const std::string& name : names) {
        developer.cheat(name);
        // One button may ask for several values in turn, so boxes are confirmed until the last
        // child of the stage is something else.
        while (std::dynamic_pointer_cast<DialogEnterValue>(developer.stage->children().back()))
            developer.cheat("OK");
        developer.until("it rests", [&] { return developer.isResting(); });
        // Waiting dialogs are dropped too, otherwise the next one in the queue would open over the
        // panel and the following press would miss its button.
        developer.dialogs().hideCurrDialogAndRemoveQueue();
        developer.until("no dialog is there", [&] { return !developer.dialogs().currentDialog(); });
    }
    // The buttons above have left the profile in some unknown state, so it is reset before the
    // step from level 1 to 2 is checked.
    developer.cheat("ResetLocal");
    EXPECT_EQ(developer.profile()["level"], 1);
    developer.cheat("+1 level");
    EXPECT_EQ(developer.profile()["level"], 2);
}

TEST(DeveloperPanel, OpensEachDialog) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    developer.cheat("Dialogs");
    developer.look("developer_dialogs");
    // These have nothing to show without a server, a store, an event, an offer or content to load, and close.
    const std::set<std::string> empty = {
        "CashShopDialog", "WheelOfFortuneDialog", "UpdatedCashShopDialog", "EventDialog",
        "InfoDialog",     "AwardDialog",          "PopupCrossPromo3",      "LoadOriginContentDialog"};
    for (const auto& [label, dialog] : dialogExamples(developer.system())) {
        developer.press(label);
        developer.until("it is there", [&] { return developer.isResting(); });
        // Checked both ways: a dialog in the list above must not be showing, and one outside it
        // must. So a dialog that begins to show something has to leave the list.
        EXPECT_EQ(developer.dialogs().checkShowing(dialog.type()), !empty.contains(label)) << label;
        developer.look(std::string("dialog_") + label);
        developer.dialogs().hideCurrDialogAndRemoveQueue();
        developer.until("it is gone", [&] { return !developer.dialogs().currentDialog(); });
    }
}
