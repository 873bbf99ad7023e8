/*
 * Plays the game, mostly through its own buttons, and checks what remains: stars and saves after a
 * kill, moves and goals of a level that is lost, replayed, turned and left, pictures in two window
 * shapes, and listeners and bytes after ten rounds. A test gives a Robot a temporary folder as its
 * storage and waits with until for a state before it acts on it, since a press that comes too
 * early would miss its button. A kill is played by copying the storage while the game still runs
 * and reading the copy afterwards.
 */
#include "app/Robot.h"
#include "plays/robot/OwnMemory.h"

#include "framework/layouts/ResizeManager.h"
#include "heroes/SkillsController.h"
#include "player/DialogRequests.h"
#include "resource/ResourceManager.h"
#include "server/GameServerManager.h"
#include "server/MobileConfigVO.h"
#include "server/OfflineGameModel.h"

#include <gmock/gmock.h>

TEST(Robot, WinsTheFirstLevelsAndFindsItsStarsAfterAKill) {
    TemporaryFolder folder, copy;
    int stars = 0;
    {
        // The block ends the first run before the second begins. What this robot writes while it
        // closes goes to its own folder and no longer reaches the copy.
        Robot robot(folder.path);
        robot.stage.wait(2.5); // the curtain opens
        robot.look("start");
        robot.press("BtnPlay");
        for (int level = 1; level <= 3; ++level) {
            robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
            EXPECT_EQ(robot.level()->board()->model().id(), level);
            robot.look("level" + std::to_string(level));
            robot.play();
            robot.until("the victory is told", [&] { return robot.sees<Victory>(); });
            robot.stage.wait(1.5); // the stars fall
            robot.look("victory" + std::to_string(level));
            // The third victory is closed and the map gets no time to lead on, so the copy holds a
            // win that the second run still has to tell.
            robot.press(level < 3 ? "BtnNext" : "BtnClose");
            if (level == 3)
                break;
            // The condition acts as well: when it is asked while other news is open, it closes
            // that news, and it comes true once the entry of the next level shows.
            robot.until("the map leads on", [&] {
                if (robot.sees<HeroLevelUp>() || robot.sees<BoosterDiscovered>()) // other news come first
                    robot.press("BtnClose");
                return robot.sees<EnterLevel>();
            });
            robot.press("BtnNext");
        }
        for (const LevelInfoVO& level : robot.levels().passedLevelVOVec())
            stars += level.stars;
        // A won level has at least one star, so three wins give three or more.
        EXPECT_GE(stars, 3);
        // An empty count becomes 0 and fails the check just as a real 0 does.
        const auto* skills = robot.system().getController<SkillsController>();
        EXPECT_GT(skills->currentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL).value_or(0), 0)
            << "open since level 3";
        // What a kill would leave.
        std::filesystem::copy(folder.path / "storage", copy.path / "storage",
                              std::filesystem::copy_options::recursive);
    }
    Robot robot(copy.path);
    robot.look("start_after_kill");
    robot.press("BtnPlay");
    robot.until("the lobby is there",
                [&] { return robot.screens().currentScreen()->request().type() == TypeKey::of<Lobby>(); });
    robot.stage.wait(2.5);
    robot.look("lobby_after_kill");
    // Subtracts what the second run knows from the sum of the first. A rest above 0 means lost
    // stars, one below 0 means stars that nobody won.
    for (const LevelInfoVO& level : robot.levels().passedLevelVOVec())
        stars -= level.stars;
    EXPECT_EQ(stars, 0);

    // The last win was not celebrated to its end. Then the map leads on.
    robot.until("the victory is told", [&] { return robot.sees<Victory>(); });
    robot.closeDialogs();
    robot.until("the level is opened", [&] { return robot.sees<EnterLevel>(); });
    robot.stage.wait(2);
    robot.look("level_entry");
    robot.press("BtnNext");
    robot.until("the level is there", [&] { return robot.level() && robot.canMove(); });
    // Levels 1 to 3 were won in the first run, so the map must offer the fourth.
    EXPECT_EQ(robot.level()->board()->model().id(), 4);
}

// From the moment the last apple is there until the victory is told, the game is killed at every fifth of a
// second.
TEST(Robot, NoKillTakesBackALevelWhoseGoalsAreReached) {
    TemporaryFolder folder;
    // Room for 40 copies. At one copy in twelve frames that covers 480 frames, or eight seconds at
    // 60 frames a second; later frames are not copied.
    std::vector<TemporaryFolder> kills(40);
    size_t killed = 0;
    Robot robot(folder.path);
    robot.press("BtnPlay");
    robot.until("the level is there", [&] { return robot.level() && robot.canMove(); });
    // Sharing the ownership keeps the model alive for the condition below, whatever the level does
    // with its own pointer.
    const std::shared_ptr<GameFieldModel> board = robot.levels().gameSessionFieldModel();
    // The goals are filled by hand, so the single move that follows is enough to win, whatever
    // gems it clears.
    for (const ObjectivePtr& goal : board->objectives())
        goal->setCurrentCount(goal->objectiveCount());
    robot.play(1);
    // The count is negative as long as the goals are not reached, so 0 is already a yes.
    robot.until("the goals are reached", [&] { return board->countAfterWin() >= 0; });
    // The frame counter lives inside the lambda, hence mutable. Copies are made at frames 0, 12,
    // 24 and so on, and before the victory is looked for, so the frame in which it appears can
    // still be copied.
    robot.until("the victory is told", [&, frame = 0]() mutable {
        if (frame++ % 12 == 0 && killed < kills.size())
            std::filesystem::copy(folder.path / "storage", kills[killed++].path / "storage",
                                  std::filesystem::copy_options::recursive);
        return robot.sees<Victory>();
    });
    // With few copies the loop below would pass without having tested much. Eleven copies mean
    // that the victory took at least 121 frames.
    EXPECT_GT(killed, 10);
    const MobileConfigVO& config = MobileConfigVO::installed();
    for (size_t kill = 0; kill < killed; ++kill) {
        Clock clock;
        // The copy is read without starting a game on it, so no repair at the start can hide a
        // damaged save. The salt is that of the installed config, which the game uses as well.
        Folder storage(kills[kill].path / "storage", clock);
        OfflineGameModel saves(storage, clock, config.saveSalt);
        const Json& save = saves.loadSave("no");
        // An assertion, because the next line reads the first entry and needs it to exist.
        ASSERT_EQ(save["user_levels"].size(), 1) << "after " << kill;
        EXPECT_GE(save["user_levels"][0]["stars"], 1);
        // Winning level 1 moves the player on to level 2, and both facts have to be in the same
        // save.
        EXPECT_EQ(save["profile"]["level"], 2);
        EXPECT_FALSE(saves.refused());
    }
}

TEST(Robot, LosesPlaysAgainTurnsThePhoneAndLeaves) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    // Asked anew at each use. The level is replayed further down, and a reference kept from before
    // could then point to a board that is gone.
    auto board = [&]() -> GameFieldModel& { return robot.level()->board()->model(); };
    robot.press("BtnPlay");
    robot.until("the level is there", [&] { return robot.level() && robot.isResting(); });
    auto& server = *robot.system().getController<ServerConnection>();
    Json save = server.gameServerManager().getOfflineSave();
    save["profile"]["coins"] = 40; // for a single offer
    // The coins go into the stored save and also, as sections, to the running game. With the first
    // step alone the models would still show the old amount.
    server.gameServerManager().saveOfflineSave(save);
    server.dispatchSections(save);
    // Two moves are enough to reach the end of the level quickly without reaching its goal.
    board().setCount(2);
    robot.play();
    robot.until("the moves are used up", [&] { return robot.sees<OutOfMoves>(); });
    robot.look("out_of_moves");
    robot.press("BtnBuy3");
    robot.until("the level goes on", [&] { return robot.canMove() && robot.isResting(); });
    // The moves stood at 0 when the offer came, so the whole count is what was bought: 0 + 5.
    EXPECT_EQ(board().count(), 5);
    robot.play();
    robot.until("the moves are used up again", [&] { return robot.sees<OutOfMoves>(); });
    robot.press("BtnClose");
    robot.until("the level is lost", [&] { return robot.sees<Defeat>(); });
    robot.look("defeat");

    robot.press("BtnReplay");
    robot.until("it begins anew", [&] { return robot.isResting() && !robot.dialogs().currentDialog(); });
    EXPECT_EQ(board().count(), board().startCount());
    EXPECT_EQ(board().objectives()[0]->currentCount(), 0);
    robot.play(3);
    robot.until("the turn is over", [&] { return robot.canMove(); });
    // Kept from before the turn. Laying the level out again must change neither the collected
    // goals nor the moves.
    const int collected = board().objectives()[0]->currentCount();
    robot.turn(768, 1024);
    robot.until("the phone is turned", [&] { return robot.isResting() && robot.canMove(); });
    robot.stage.wait(1); // the gems unfold
    robot.look("turned");
    // Three moves were played since the replay, and turning the phone costs none.
    EXPECT_EQ(board().count(), board().startCount() - 3);
    EXPECT_EQ(board().objectives()[0]->currentCount(), collected);

    robot.press("BtnSettings");
    robot.look("settings");
    robot.press("BtnExit");
    robot.until("it is asked whether to leave", [&] { return robot.sees<LeaveLevel>(); });
    robot.look("leave");
    robot.turn(1024, 768); // the level waits meanwhile
    robot.press("BtnBack");
    robot.play(1);
    // One more move than before the dialogs: 3 + 1 = 4. It shows that the level takes moves again
    // after the question was declined and the phone turned under it.
    EXPECT_EQ(board().count(), board().startCount() - 4);
    robot.until("the turn is over", [&] { return robot.canMove(); });
    // The back key has to lead to the same question as the settings did. This time it is answered
    // with yes.
    robot.stage->key({.back = true});
    robot.press("BtnCheck");
    robot.until("the lobby is there", [&] { return !robot.level() && robot.isResting(); });
    robot.look("lobby_after_leaving");
    // Neither the defeat nor leaving halfway may count as a passed level.
    EXPECT_TRUE(robot.levels().passedLevelVOVec().empty());
}

// Pictures of a large level in other windows than those above.
TEST(Robot, SeesEveryWindow) {
    for (const Point size : {Point{1280, 720}, Point{720, 1280}}) {
        TemporaryFolder folder;
        Robot robot(folder.path, {.hasBackstage = false, .width = int(size.x), .height = int(size.y)});
        const std::string window = "_" + std::to_string(int(size.x));
        robot.look("lobby" + window);
        // Goes straight to level 11, although this new player has won none of the ten before it.
        robot.system().getController<GameController>()->startGame(11);
        robot.until("the level is there",
                    [&] { return robot.level() && robot.canMove() && robot.isResting(); });
        robot.play(4);
        robot.until("the turn is over", [&] { return robot.canMove(); });
        robot.look("level" + window);
        EXPECT_EQ(robot.errors(), "");
    }
}

TEST(Robot, TheTenthLevelLeavesNoMoreThanTheSecond) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    SystemManager& system = robot.system();
    GameController& game = *system.getController<GameController>();
    // The order of the counts matters, because the comparison at the end goes place by place.
    auto left = [&] {
        return std::vector<int>{system.screenManager()->listenerCount(),
                                system.dialogManager()->listenerCount(),
                                system.languageManager()->listenerCount(),
                                system.resizeManager()->listenerCount(),
                                game.listenerCount(),
                                robot.stage->listenerCount(),
                                system.clock().waiting(),
                                system.screensLayer()->count()};
    };
    std::vector<int> before;
    int64_t bytesBefore = 0;
    for (int round = 1; round <= 10; ++round) {
        // Odd rounds play level 2 and even rounds level 1. Rounds 2 and 10 therefore end after the
        // same level, which makes their counts comparable.
        game.startGame(1 + round % 2); // always the same pictures
        robot.until("the level is there", [&] { return robot.level() && robot.canMove(); });
        robot.play(1);
        // Starting over inside the round tests that the board before the restart is let go as well
        // as the one that is left.
        game.restartGame();
        robot.play(1);
        game.exitGame();
        robot.until("the lobby is there", [&] { return !robot.level() && robot.isResting(); });
        // Gives delayed calls and closing animations time to end, or they would be counted as left
        // behind.
        robot.stage.wait(2);
        robot.stage->render();   // frames keep their textures until the next one
        robot.logged.lines = {}; // the robot's own copy of the log is not the game's memory
        // Measured after the second round, when both levels have been loaded once. What is loaded
        // once and then kept is thus part of the starting value and not taken for a leak.
        if (round == 2) {
            before = left();
            bytesBefore = ownMemory();
        }
    }
    constexpr int64_t LITTLE = 150'000;
    // Eight rounds lie between the two measurements, so the limit allows 150000 / 8 = 18750 bytes
    // a round. A board or screen that stays behind in each round should soon exceed it.
    EXPECT_LT(ownMemory() - bytesBefore, LITTLE);
    // No count may be higher than after round 2; a lower one is fine.
    EXPECT_THAT(left(), testing::Pointwise(testing::Le(), before));
    EXPECT_EQ(system.resourceManager()->holderCount("ScreenGameH"), 0);
}
