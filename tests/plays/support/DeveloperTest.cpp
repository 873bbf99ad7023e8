// The developer's panel over the real program.
#include "app/Robot.h"

#include "developer/cheats/DialogEnterValue.h"
#include "developer/widgets/LogView.h"
#include "platform/text/TextInput.h"
#include "player/PlayerController.h"
#include "server/offline/MobileServerManager.h"

namespace {

// Of the first text field with this name, however deep it lies.
std::string textOf(const Container& view, const std::string& name) {
    // Goes depth first. An empty result from an inner container counts as not found, and the
    // search goes on with the next child. So a caller can't tell an empty field from none at all.
    for (const auto& child : view.children()) {
        if (const auto* text = dynamic_cast<Text*>(child.get()); text && child->name() == name)
            return text->text();
        if (const auto* inner = dynamic_cast<Container*>(child.get()))
            if (std::string found = textOf(*inner, name); !found.empty())
                return found;
    }
    return "";
}

// A robot that starts as a developer. Its helpers press the panel's buttons by name, and the tests
// then look at the game, the save or the server to see what came of it.
struct Developer : Robot {
    explicit Developer(const std::filesystem::path& folder, RobotSetup setup = {.hasBackstage = false})
        : Robot(folder, asDeveloper(std::move(setup))) {}

    // Static, as it runs before the base is built. The window's size is overwritten whatever the
    // caller asked for, because the drag that opens the panel is given in fixed coordinates.
    static RobotSetup asDeveloper(RobotSetup setup) {
        setup.width = 1280;
        setup.height = 960;
        setup.isDeveloper = true;
        return setup;
    }

    // From the right upper corner, far enough.
    void openPanel() {
        // With a width of 1280, this starts 80 from the right edge and pulls 600 to the left. It
        // fits only the first window, so open the panel before any turn.
        stage.drag({1200, 40}, {600, 40});
        stage.wait(0.1);
        press("O");
    }

    // The second of waiting lets the effect arrive before the caller looks at it.
    void cheat(const std::string& button) {
        press(button);
        stage.wait(1);
    }

    void enter(const std::string& button, const std::string& value) {
        cheat(button);
        // The asking dialog must be the last child of the stage, that is, on top. The cast to a
        // reference throws if something else lies there, so the value can't go astray unnoticed.
        dynamic_cast<DialogEnterValue&>(*stage->children().back()).textInput().setText(value);
        look("developer_asks");
        cheat("OK");
    }

    // Reads what was saved, not what the running game holds, so a check here shows that a cheat
    // reached the save.
    Json profile() { return system().getController<MobileServerManager>()->getOfflineSave()["profile"]; }
};

}

TEST(DeveloperPanel, IsNotThereForPlayers) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    EXPECT_FALSE(robot.stage->find("CheatPanel"));
    robot.stage->key({.code = 'd', .alt = true});
    EXPECT_FALSE(robot.stage->find("console"));
    EXPECT_FALSE(Log::priorityCounterCallback);
}

TEST(DeveloperPanel, GivesCoinsAndWinsALevel) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    developer.look("developer_panel");

    Log::defaultPriority = Log::INFO_PRIORITY;
    developer.enter("[.....] coins", "250");
    EXPECT_TRUE(developer.logged.has("CHEAT!!! :: [250] coins"));
    // The save and the model in memory are checked apart, as a cheat could change one and leave
    // the other behind.
    EXPECT_EQ(developer.profile()["coins"], 250);
    EXPECT_EQ(developer.system().getController<PlayerController>()->mePlayerModel().coins(), 250);

    developer.system().getController<GameController>()->startGame(1);
    // The level is asked for first, so that rest on the screen before it doesn't end the wait.
    developer.until("the level is there", [&] { return developer.level() && developer.isResting(); });
    developer.stage.wait(2);
    developer.cheat("don'tTapOutGameScreen");
    developer.cheat("GOTO_1_MOVE");
    const auto& screen = dynamic_cast<Container&>(*developer.level()->viewObject());
    // Read from the screen itself, so the cheat must also have refreshed the counter.
    EXPECT_EQ(textOf(screen, "tfMovesCount"), "1");
    developer.cheat("WIN_3");
    developer.until("the victory is told", [&] { return developer.sees<Victory>(); });
    EXPECT_EQ(developer.levels().getLevelProgressByLevel(1)->stars, 3);
    // The win of level 1 moves the player on to level 2 in the save.
    EXPECT_EQ(developer.profile()["level"], 2);
}

TEST(DeveloperPanel, TheServerLearnsOfSkippedLevels) {
    TemporaryFolder folder;
    Developer developer(folder.path, {.isLoggedIn = true, .level = 9});
    developer.openPanel();
    developer.enter("[.....] level", "12");
    EXPECT_EQ(developer.onServer()["save"]["profile"]["level"], 12);
    // At level 12 the levels 1 to 11 count as done, hence 11 entries on the server and a completed
    // level 11.
    EXPECT_EQ(developer.onServer()["save"]["user_levels"].size(), 11u);
    EXPECT_TRUE(developer.levels().isLevelCompleted(11));
}

TEST(DeveloperPanel, APlayerOfANetworkLosesLivesAndProgressOnTheServerToo) {
    TemporaryFolder folder;
    Developer developer(folder.path, {.isLoggedIn = true, .level = 9, .coins = 70});
    developer.openMap();
    developer.openPanel();
    developer.cheat("ResetCoins");
    developer.cheat("ResetLives");
    EXPECT_EQ(developer.onServer()["save"]["profile"]["coins"], 0);
    EXPECT_EQ(developer.calls("system/setlife").size(), 1u);
    EXPECT_EQ(developer.me().lifeCount(), 0);
    developer.enter("RegDate", "1400000000");
    // Typed as text, the date must leave as a number under its key. A call that never came makes
    // at(0) throw.
    EXPECT_EQ(ObjectUtil::integer(developer.calls("system/setregdate").at(0), "regDate"), 1400000000);
    developer.cheat("completeAddLevelInLoc");
    EXPECT_TRUE(developer.levels().isLevelCompleted(10005));

    // The turns come after the panel was opened, since its drag is measured for the first window.
    developer.turn(1280, 720);
    developer.look("developer_panel_wide");
    developer.turn(720, 1280);
    developer.look("developer_panel_tall");
    // Comes last, as it throws away the progress that the checks above rely on.
    developer.cheat("ResetSoc");
    EXPECT_EQ(developer.calls("system/reset").size(), 1u);
    EXPECT_EQ(developer.profile()["level"], 1);
}

TEST(DeveloperConsole, ShowsTheLogWithoutTheKindsThatAreSwitchedOff) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.stage->key({.code = 'd', .alt = true});
    const auto& view = dynamic_cast<LogView&>(*Robot::find(*developer.stage, "LogView"));
    // Asks for the text on view, not for the log behind it, because the switches act on what is
    // shown.
    const auto showsWolf = [&] { return view.shownText().find("the wolf is gone") != std::string::npos; };
    Log::error("test", "the wolf is gone");
    developer.stage.wait(0.1);
    developer.look("developer_console");
    EXPECT_TRUE(showsWolf());
    // The button is a switch: the first press hides the errors, and the second, after the check,
    // brings them back.
    developer.cheat("E");
    EXPECT_FALSE(showsWolf());
    developer.cheat("E");

    developer.turn(960, 1280);
    // Turning builds the screen anew, so the console is looked up only when the start button is
    // there again.
    developer.until("the screen is built anew",
                    [&] { return Robot::find(*developer.stage, "BtnPlay") != nullptr; });
    const auto console = developer.stage->find("console");
    // A margin of 5 on both sides of a window 960 wide leaves 950.
    EXPECT_EQ(console->bounds(&*developer.stage), (Rect{5, 20, 950, 200}));
    developer.stage.drag(StageForTests::middle(*Robot::find(*developer.stage, "scaler")), {920, 800});
    developer.look("developer_console_tall");
    // The console begins at y 20, so a lower edge pulled to y 800 gives a height of about 780.
    EXPECT_GT(console->height(), 780);
    developer.stage->key({.code = 'l', .shift = true});
    EXPECT_FALSE(developer.stage->find("console"));
}

TEST(DeveloperPanel, SurvivesEachOfItsButtons) {
    TemporaryFolder folder;
    Developer developer(folder.path);
    developer.openPanel();
    const auto panel = std::dynamic_pointer_cast<Container>(developer.stage->find("CheatPanel"));
    // The buttons lie together in the last child of the panel.
    const auto buttons = std::dynamic_pointer_cast<Container>(panel->children().back());
    // Names are gathered before anything is pressed, so the loop holds no pointers to buttons that
    // a press may replace.
    std::set<std::string> names;
    for (const auto& button : buttons->children())
        names.insert(button->name());
    EXPECT_GT(names.size(), 25u);
    for (const std::string& name : names) {
        developer.cheat(name);
        // Some buttons ask for a value. OK takes whatever the field holds, again and again until
        // no such dialog is on top.
        while (std::dynamic_pointer_cast<DialogEnterValue>(developer.stage->children().back()))
            developer.cheat("OK");
        developer.until("it rests", [&] { return developer.isResting(); });
        // The queue goes as well, or a waiting dialog would step forward and lie over the next
        // button.
        developer.dialogs().hideCurrDialogAndRemoveQueue();
        developer.until("no dialog is there", [&] { return !developer.dialogs().currentDialog(); });
    }
    // After all those presses the panel must still work: back to level 1, then one step up to 2.
    developer.cheat("ResetLocal");
    EXPECT_EQ(developer.profile()["level"], 1);
    developer.cheat("+1 level");
    EXPECT_EQ(developer.profile()["level"], 2);
}

TEST(DeveloperConsole, OpensEachDialogOfItsList) {
    TemporaryFolder folder;
    Developer developer(folder.path, {.isLoggedIn = true, .level = 9});
    developer.openMap();
    developer.stage->key({.code = 'd', .alt = true});
    developer.cheat("Dialogs");
    developer.look("developer_dialogs");
    std::set<std::string> keys;
    for (const auto& link : dynamic_cast<Container&>(*developer.stage->find("dialogsList")).children())
        if (link->name().size() > 1)
            keys.insert(link->name());
    EXPECT_TRUE(keys.contains("DisconnectDialogTrue"));
    std::set<std::string> elsewhere;
    for (const std::string& key : keys) {
        developer.press(key);
        developer.until("it is there", [&] { return developer.isResting(); });
        // Nothing on show means that the key opened no dialog here. Such keys are collected and
        // compared as a whole, so one too many fails as well as one too few.
        if (developer.dialogs().showedDialogTypeArray().empty())
            elsewhere.insert(key);
        developer.dialogs().closeAll();
        developer.until("it is gone", [&] { return developer.dialogs().showedDialogTypeArray().empty(); });
    }
    EXPECT_EQ(elsewhere, (std::set<std::string>{"DefeatDialog", "ExitDialog", "LOSINGDIALOGMOVES"}))
        << "these three belong to a level";
}
