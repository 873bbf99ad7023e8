// The level's screen around the board, in the real program.
#include "plays/level/Veteran.h"

#include "framework/layouts/VisibleBounds.h"
#include "game/VideoAdsController.h"
#include "game/screen/BoardControls.h"
#include "game/screen/VideoContinueButton.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/turn/GameScoreController.h"
#include "platform/text/Text.h"
#include "resource/ResourceManager.h"
#include "services/MobileController.h"

// The window changes its size while gems are still falling. The old view has to stay until the
// board is no longer busy, and the back key pressed meanwhile may not open a dialog.
TEST(LevelScreen, IsTurnedOnlyWhenTheCascadeIsOver) {
    Veteran robot;
    robot.practise();
    const auto view = robot.level()->viewObject();
    robot.score();
    robot.until("the gems are matched", [&] { return robot.level()->controls().isBoardBusy(); });
    robot.stage->resizeWindow(768, 1024);
    robot.stage->key({.back = true});
    // The check stands inside the condition, so it is made each time until() asks. It fails if the
    // view is ever found replaced while the board is busy.
    robot.until("the turn is over", [&] {
        EXPECT_TRUE(robot.level()->viewObject() == view || !robot.level()->controls().isBoardBusy());
        return robot.level()->viewObject() != view;
    });
    robot.rest();
    robot.stage.wait(1);
    robot.look("level_standing");
    // Both groups are united before the middle is taken, so they are centred together and not each
    // for itself. The middle of a window 768 wide is 384.
    const Rect buttons = visibleBounds(*robot.partOfLevel("Boosters"), nullptr)
                             .united(visibleBounds(*robot.partOfLevel("SpellPers"), nullptr));
    EXPECT_NEAR(buttons.center().x, 384, 5) << "boosters and skills stand in the middle";
    EXPECT_FALSE(robot.dialogs().currentDialog()) << "the back key waits, too";
    robot.play(1);
    // Two moves are gone: the one from score() and the one played after the turn.
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 2);
}

TEST(LevelScreen, EndsItsLevelWheneverThePhoneIsTurnedOnTheWayOut) {
    Veteran robot;
    robot.addPractice();
    // Flipped in each round, so that each turn really changes the window: the first gives 768 x
    // 1024, the second 1024 x 768, and so on.
    bool isStanding = false;
    // The turn comes at different moments after exitGame(), with three of them close together
    // between 0.6 and 0.7 seconds.
    for (double wait : {0.0, 0.6, 0.65, 0.7, 1.2}) {
        robot.begin(Veteran::PRACTICE);
        EXPECT_EQ(robot.board().count(), Veteran::MOVES);
        robot.play(1);
        robot.rest();
        robot.game().exitGame();
        robot.stage.wait(wait);
        isStanding = !isStanding;
        robot.turn(isStanding ? 768 : 1024, isStanding ? 1024 : 768);
        robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
        // No session may be left over, whatever moment the turn came at.
        EXPECT_FALSE(robot.levels().gameSessionFieldModel()) << wait;
        // Dialogs that came up on the map would stand in the way of the next round, and so would
        // missing lives; both are put right here.
        robot.dialogs().hideCurrDialogAndRemoveQueue();
        robot.save({{"profile", {{"level", 44}, {"life", 5}, {"max_life", 5}}}});
    }
}

TEST(LevelScreen, ALevelIsWonThoughTheLastOneWasAskedForBefore) {
    Veteran robot;
    robot.save({{"profile", {{"level", 9}, {"life", 5}, {"max_life", 5}}}});
    // The call matters as much as its answer: the last level is asked for before level 9 is
    // replaced below, and winning must still work afterwards.
    EXPECT_EQ(robot.game().lastLevelPlayed(), 9);
    // Takes the place of level 9 with a goal of three and only two moves, so that one score() wins
    // it. As it is the player's own level, winning leads to level 10.
    robot.addPractice({{"id", 9}, {"objectives", {{{"type", 0}, {"requirementCount", 3}}}}, {"count", 2}});
    robot.begin(9);
    robot.score();
    robot.until("the level is won",
                [&] { return robot.me().level() == 10 && robot.dialogs().currentDialog(); });
}

TEST(LevelScreen, ABossBeginsAnewWithTheLevel) {
    Veteran robot(1280, 720);
    robot.begin(15, "girl");
    robot.look("boss_lesson");
    const int moves = robot.board().count();
    // Counts the children of the boss's ring and of its progress part. A restart that drew the
    // pictures again without removing the old ones would show up as a higher number.
    const auto picturesOfRing = [&] {
        return std::pair(
            robot.partOfLevel("Elements.ProgressBar.CounterBoss")->count(),
            robot.partOfLevel("Elements.ProgressBar.CounterBoss.BossSpellProgressOver")->count());
    };
    const auto pictures = picturesOfRing();
    // Three moves change the count, so the wait for the old number after the restart cannot be
    // over too early.
    robot.play(3);
    robot.rest();
    robot.look("boss");

    robot.game().restartGame();
    robot.until("the level begins anew", [&] { return robot.board().count() == moves; });
    robot.rest();
    // Fetched only after the restart, so that it is the boss of the new game and not the earlier
    // one.
    const BossLevelModel& boss = *robot.board().bossLevelModel();
    EXPECT_EQ(boss.life(), boss.lifeMax());
    EXPECT_EQ(picturesOfRing(), pictures);
    // A move and a turn after the restart show that the boss still works on a rebuilt screen.
    robot.play(1);
    robot.rest();
    robot.turn(720, 1280);
    robot.rest();
    robot.stage.wait(1);
    robot.look("boss_standing");
}

TEST(LevelScreen, AVillainIsThereEvenWithoutAHero) {
    Veteran robot;
    // At level 1 the player has no hero yet, so the hero's place is hidden while the boss keeps
    // his.
    robot.save({{"profile", {{"level", 1}, {"life", 5}, {"max_life", 5}}}});
    robot.begin(15);
    EXPECT_FALSE(robot.partOfLevel("PersPosition")->visible());
    EXPECT_TRUE(robot.partOfLevel("BossPosition")->visible());
}

TEST(LevelScreen, ABossThatHealsSaysSoAndFriendsHelpAPlayerWhoIsStuck) {
    Veteran robot;
    // Sent as if the server had answered. It must come before the level begins, because the help
    // is counted into the moves at the start: MOVES + 3.
    robot.system().getController<ServerConnection>()->dispatchSections({{"jammed_help", 1}});
    // The value 7 is what the label has to name later as "Health +7".
    const Json boss = Json::parse(R"({"skillID": 2, "skinID": 4, "cooldown": 1, "health": 9000, "hits": [0],
                                      "skillInfo": {"value": 7, "cells": []}})");
    robot.addPractice({{"id", robot.me().level()},
                       {"levelType", LevelType::ERA_OF_TRANSITION},
                       {"objectives", Json::array()},
                       {"boss", boss}});
    robot.begin(robot.me().level());
    EXPECT_EQ(robot.board().count(), Veteran::MOVES + 3);

    // The label is looked for as the last child of the display root, so on top of everything. If
    // something else lies there the cast gives null, which also serves as "the label has gone".
    const auto label = [&] {
        return std::dynamic_pointer_cast<Text>(robot.system().displayRoot()->children().back());
    };
    robot.score();
    robot.until("the boss heals", [&] { return label() != nullptr; });
    robot.look("boss_heals");
    EXPECT_EQ(label()->text(), "Health +7");
    // The last argument limits the wait: the label may stay for little more than a second.
    robot.until("the label has gone", [&] { return !label(); }, 1.1);
}

TEST(LevelScreen, OnlyALevelAgainstTimeShowsAStopwatch) {
    // Both kinds are played, since a stopwatch that is always shown would pass the first check
    // alone.
    for (bool isTimed : {true, false}) {
        Veteran robot;
        robot.addPractice({{"levelType", isTimed ? static_cast<int>(LevelType::TIME) : 0}});
        robot.begin(Veteran::PRACTICE);
        EXPECT_EQ(robot.partOfLevel("Elements.PanelTimeMoves")->find("Stopwatch")->visible(), isTimed);
    }
}

TEST(LevelScreen, AVipHasMoreMovesButNeverSoManyThatTheyOverflow) {
    // The practice level has 20 moves. A bonus of 2 gives 22, the largest int gives 20 + 9999 =
    // 10019, so the bonus is capped at 9999, and a negative one is ignored and leaves 20.
    for (auto [bonus, moves] : {std::pair{2, 22}, {INT_MAX, 10019}, {-50, 20}}) {
        Veteran robot;
        robot.save(
            {{"profile",
              {{"level", 44}, {"life", 5}, {"vip_type", 30}, {"vip_expires", Timestamp::time() + 999}}}});
        // The bonus belongs to the shop's offer, so the offer has to arrive before the level
        // starts.
        robot.system().getController<ServerConnection>()->dispatchSections({{"shop_items",
                                                                             {{{"id", 5},
                                                                               {"name", "vip_30"},
                                                                               {"type", "service"},
                                                                               {"visible", 1},
                                                                               {"price", 299},
                                                                               {"duration", 2592000},
                                                                               {"bonus_moves", bonus}}}}});
        robot.practise();
        EXPECT_EQ(robot.board().count(), moves);
        // The restart begins from the level's own moves again; a bonus added to the old total
        // would give 24 instead of 22.
        robot.game().restartGame();
        EXPECT_EQ(robot.board().count(), moves) << "when the level is tried again";
    }
}

TEST(LevelScreen, FriendsFallOffTheRulerAsTheyArePassedAndTheChampionLast) {
    Veteran robot(RobotSetup{.isLoggedIn = true, .level = 44});
    const auto& friends = robot.system().getController<PlayerController>()->appFriendIDVec();
    // An ASSERT and not an EXPECT, because the next lines read the first three friends by index.
    ASSERT_GE(friends.size(), 3u);
    Json top;
    // The size of the list before each push is the index of the next friend: 0, 1 and 2 get 500,
    // 2500 and 6000 points.
    for (int score : {500, 2500, 6000})
        top.push_back({{"user_id", friends[top.size()]}, {"score", score}});
    robot.addPractice({{"id", 12}});
    robot.begin(12, "cat", std::make_shared<Json>(top));
    // Counts the ruler's direct children of that name that can really be seen. One that has faded
    // out or is hidden may still hang there and is not counted.
    const auto seen = [&](std::string_view name) {
        const auto ruler = robot.partOfLevel("Elements.ProgressBar");
        int count = 0;
        for (int i = 0; i < ruler->count(); ++i)
            count += ruler->at(i)->name() == name && ruler->at(i)->visible() && ruler->at(i)->alpha() > 0;
        return count;
    };
    // Brings the score up to the wished number: the gap is set as bonus points, and collecting a
    // match hands them out. With 100 points standing, 1200 needs a bonus of 1100. The scores asked
    // for must therefore rise.
    const auto reach = [&](int score) {
        auto& scores = *robot.system().getController<GameScoreController>();
        const GemPtr gem = robot.cellAt({0, 0}).gemPtr();
        scores.setBonusPoints(score - scores.currentScore());
        scores.collectCombination(GemCombinationModel(GemCombinationType::MATCH_3LINE, {gem}, false));
        // The avatars need time to fall before they are counted.
        robot.stage.wait(4);
        robot.look("ruler_" + std::to_string(score));
    };
    // At 100 points the friends with 500 and 2500 are still ahead, and the one with 6000 is shown
    // as the champion, not as a friend. 1200 passes the first, 4000 the second.
    reach(100);
    EXPECT_EQ(seen("friendAvatar"), 2);
    reach(1200);
    EXPECT_EQ(seen("friendAvatar"), 1);
    reach(4000);
    EXPECT_EQ(seen("friendAvatar"), 0);
    EXPECT_EQ(seen("playerAvatar"), 1);
    // Passing 6000 removes the player's own avatar from the ruler, while the champion's place
    // stays filled.
    reach(6500);
    EXPECT_EQ(seen("playerAvatar"), 0) << "the player has taken the champion's place";
    EXPECT_EQ(seen("topAvatar"), 1);
}

TEST(LevelScreen, AGuestWhoLogsInDuringALevelMeetsFriendsOnTheRuler) {
    Veteran robot(RobotSetup{.level = 44});
    robot.begin(12);
    // The same ruler is used before and after the login, so the avatars have to be added to the
    // running level and not to a new screen.
    const auto ruler = robot.partOfLevel("Elements.ProgressBar");
    EXPECT_FALSE(ruler->find("playerAvatar"));
    robot.system().getController<MobileController>()->mobile().socialLogIn("fb");
    robot.until("the player rides the fill", [&] { return ruler->find("playerAvatar") != nullptr; });
    // Logging in asks for the list of the best exactly once.
    EXPECT_EQ(robot.calls("level/gettop").size(), 1u);
    // Which of them appears depends on the friends' scores, so either a friend or the champion
    // will do.
    EXPECT_TRUE(ruler->find("friendAvatar") || ruler->find("topAvatar")->visible());
    robot.look("ruler_after_login");
}

TEST(LevelScreen, WhereAVideoIsAllowedItGivesMoves) {
    Veteran robot(RobotSetup{.level = 44});
    // Registered twice the timeout ago, so the player is clearly old enough for videos.
    const int64_t longAgo = Timestamp::time() - 2 * VideoAdsController::VIDEO_ADS_TIMEOUT;
    robot.save({{"profile", {{"level", 44}, {"life", 5}, {"max_life", 5}, {"register", longAgo}}}});
    robot.practise();
    robot.me().setServerTime(Timestamp::time()); // a guest's age is counted at the server's answers
    // These are conditions of the test and not its subject, so it stops here if they do not hold.
    ASSERT_GT(robot.me().timeSinceRegistrationSec(), VideoAdsController::VIDEO_ADS_TIMEOUT);
    ASSERT_TRUE(robot.system().getController<VideoAdsController>()->checkAvailableVideo());
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnVideo"));
    // The test puts the button on the level itself. The component is kept in a variable so that it
    // lives until the end.
    const auto button = makeComponent<VideoContinueButton>(robot.board(), true);
    button->setViewObject(robot.partOfLevel("BtnVideo"));
    robot.look("video_button");
    robot.press("BtnVideo");
    // The phone is turned while the video is running. The moves must still arrive, and the rebuilt
    // screen may not show the button again.
    robot.turn(768, 1024);
    robot.stage.wait(4);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES + VideoAdsController::MOVES_BONUS);
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnVideo"));
}

TEST(LevelScreen, HasADrawingOfItsOwnInABrowser) {
    Veteran robot;
    robot.practise();
    // A browser would fetch these from its server, so they are taken from the installation beforehand.
    std::vector<std::string> names{"CommonElements", "CommonElementsBox", "HeroSkins",  "AnimPersAndSkill_1",
                                   "AnimBooster",    "ScreenGameV",       "ScreenGameH"};
    // The board's own pictures come from several packs, and all of them have to be on the list.
    for (const BoardArt::Source& source : BoardArt::SOURCES)
        names.push_back(source.pack);
    const Pack pack = robot.system().resourceManager()->getAssetManagerByPackName("ScreenGame", names);
    pack->load();
    // A pack can be loaded before its children are, so both are waited for.
    robot.until("the packs are there", [&] { return pack->isLoaded() && pack->isAllChildrenLoaded(); });
    // This must come after the packs are loaded and before the turn, because it is the turn that
    // builds the screen anew, now as in a browser.
    Device::initialize(false);
    const auto view = robot.level()->viewObject();
    robot.turn(768, 1024);
    robot.until("it is built anew", [&] { return robot.level()->viewObject() != view && robot.canMove(); });
    // The name proves that the browser's own drawing was taken.
    EXPECT_EQ(robot.level()->viewObject()->name(), "ScreenGame");
    robot.play(1);
    robot.look("level_in_browser");
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
    EXPECT_EQ(robot.errors(), "");
}

TEST(LevelScreen, IsLeftOnlyWhenAMoveThatHasJustBegunIsOver) {
    Veteran robot;
    robot.practise();
    robot.score();
    // Pressed right after the swap, while the gems still move. The question may come only when the
    // move is over.
    robot.stage->key({.back = true});
    EXPECT_FALSE(robot.dialogs().currentDialog());
    robot.await<LeaveLevel>();
    robot.stage.wait(1);
    // The second press closes the question again, and the move that was under way has counted.
    robot.stage->key({.back = true});
    robot.until("the question is closed", [&] { return !robot.dialogs().currentDialog(); }, 2);
    robot.rest();
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}

TEST(LevelScreen, GoesOnWhenADialogIsClosedWhileATurnedPhoneStillLoads) {
    Veteran robot;
    robot.practise();
    robot.stage->key({.back = true});
    robot.until("the question is there", [&] { return robot.sees<LeaveLevel>(); });
    robot.stage->resizeWindow(768, 1024);
    // Steps single frames until the old screen is gone and the new one is not yet there. The
    // dialog is closed in exactly this gap.
    while (robot.level()->isShown())
        robot.stage->step(1.0 / 60);
    robot.dialogs().currentDialog()->hide(true);
    // Nothing is on the screen now, neither level nor dialog, and still the board has to become
    // playable by itself.
    EXPECT_FALSE(robot.level()->isShown() || robot.dialogs().currentDialog());
    robot.until("the board waits for a move", [&] { return robot.isResting() && robot.canMove(); });
    robot.play(1);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}

TEST(LevelScreen, BeginsAnewThoughATurnedPhoneStillLoads) {
    Veteran robot;
    robot.practise();
    robot.play(1);
    robot.rest();
    robot.stage->resizeWindow(768, 1024);
    while (robot.level()->isShown())
        robot.stage->step(1.0 / 60);
    // The restart falls into the gap in which no screen is shown. The new screen must show the new
    // game with all its moves.
    robot.game().restartGame();
    robot.until("the board waits for a move", [&] { return robot.isResting() && robot.canMove(); });
    EXPECT_EQ(robot.board().count(), Veteran::MOVES);
    robot.play(1);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}

TEST(LevelScreen, LeavesNothingBehindThoughATurnedPhoneStillLoads) {
    Veteran robot;
    robot.addPractice();
    // The level is left while its turned screen loads, once directly and once after a restart in
    // the same gap.
    for (const bool isPlayedAgain : {false, true}) {
        robot.begin(Veteran::PRACTICE);
        // The first round leaves the window turned, so the new size is chosen from the present
        // one; otherwise the second round would change nothing.
        const bool isStanding = robot.stage->pixelHeight() > robot.stage->pixelWidth();
        // Loading is made to take three seconds, so that leaving surely happens before the new
        // screen is ready. Passing nullptr below takes this back.
        robot.setStorageSeconds([] { return 3; });
        robot.stage->resizeWindow(isStanding ? 1024 : 768, isStanding ? 768 : 1024);
        while (robot.level()->isShown())
            robot.stage->step(1.0 / 60);
        if (isPlayedAgain)
            robot.game().restartGame();
        robot.game().exitGame();
        robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
        EXPECT_FALSE(robot.levels().gameSessionFieldModel());
        robot.setStorageSeconds(nullptr);
        robot.dialogs().hideCurrDialogAndRemoveQueue();

        // A second game shows that nothing of the first is left: one move must cost exactly one.
        robot.begin(Veteran::PRACTICE);
        robot.play(1);
        EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
        robot.game().exitGame();
        robot.until("the map is back", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
        robot.dialogs().hideCurrDialogAndRemoveQueue();
    }
}

TEST(LevelScreen, AChainIsPlayedWhenTheFingerLetsGoOrNever) {
    Veteran robot;
    Json gems = Veteran::practice()["entities"];
    // Replaces the gem at row 2, column 3, where the chain begins.
    gems[2][3] = {{"type", -2}, {"subType", 9}};
    robot.addPractice({{"entities", gems}});
    robot.begin(Veteran::PRACTICE);
    const auto drawChain = [&] {
        // exchange() hands out the old value and stores the new one, so the first cell gets BEGAN
        // and the others MOVED. ENDED is left to the caller, because the moment of letting go is
        // what is tested.
        TouchPhase phase = TouchPhase::BEGAN;
        for (const CellPosition cell : {CellPosition{2, 3}, {2, 2}, {2, 1}}) {
            robot.stage->touch(0, std::exchange(phase, TouchPhase::MOVED), robot.middle(cell));
            robot.stage.wait(0.1);
        }
    };
    drawChain();
    robot.stage->key({.back = true});
    robot.await<LeaveLevel>();
    // The finger lets go while the question is open, so the chain must be dropped and not kept for
    // later.
    robot.stage->touch(0, TouchPhase::ENDED, robot.middle({2, 1}));
    robot.dialogs().currentDialog()->hide();
    robot.rest();
    // This tap would play a chain that had been kept, and the count below would show it.
    robot.stage.tap(robot.middle({5, 4}));
    robot.stage.wait(2);
    EXPECT_EQ(robot.board().count(), Veteran::MOVES) << "a tap somewhere else has played it";

    drawChain();
    robot.stage->touch(0, TouchPhase::ENDED, robot.middle({2, 1}));
    // This time the finger lets go before the turn, so the move must be counted although the
    // screen is rebuilt right after it.
    robot.turn(768, 1024);
    robot.rest();
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1) << "the turned phone has lost it";
}

// A frog that the window slides past has no place on the board any more, and is still drawn on its way out.
TEST(LevelScreen, TheWindowSlidesFromOneIngredientToTheNextPastAFrog) {
    Json level = Veteran::practice(), screen = level["entities"], spawns;
    constexpr int INGREDIENT = 6, FROG = 11;
    // Six rows of six: the top row is 1 and the others are -1, before the exit is set below.
    for (const int row : {0, 1, 2, 3, 4, 5})
        spawns.push_back(std::vector<int>(6, row == 0 ? 1 : -1));
    spawns[5][1] = 0; // the exit
    // Swapping (4, 2) and (5, 2) takes away what the ingredient stands on.
    screen[5] = {{{"type", 1}}, {{"type", 1}}, {{"type", 0}}, {{"type", 1}}, {{"type", 4}}, {{"type", 0}}};
    // Copied after the bottom row is set and before the ingredient is placed, so the middle screen
    // has no ingredient and only the outer two do.
    Json middle = screen;
    // The ingredient stands at (4, 1), right above the exit at (5, 1). The bottom row begins 1, 1,
    // 0, 1; when the swap puts a 1 into column 2 the four go, and the ingredient drops into the
    // exit.
    screen[4][1] = {{"type", INGREDIENT}};
    middle[2][2] = {{"type", 0}, {"subType", FROG}};
    const Json goals = {{{"type", INGREDIENT}, {"requirementCount", 2}}}, cells = level["cells"];
    // Each of these lists has one entry for each of the three screens and must keep that length.
    // The middle one has no goals, so the window does not stop there.
    level.update({{"levelType", 1},
                  {"entityTypes", {0, 1, 2, 3, 4, INGREDIENT}},
                  {"cells", {cells, cells, cells}},
                  {"entities", {screen, middle, screen}},
                  {"spawns", {spawns, spawns, spawns}},
                  {"objectives", {goals, Json::array(), goals}},
                  {"fieldPath", {{{"x", 0}, {"y", 0}}, {{"x", 6}, {"y", 0}}, {{"x", 6}, {"y", 0}}}}});
    Veteran robot;
    robot.levels().addLevels(Json::array({level}));
    robot.begin(Veteran::PRACTICE);
    robot.look("frog_before");
    robot.swap({4, 2}, {5, 2});
    // One second after the swap the window is on its way past the frog, which is the moment that
    // this test is about.
    robot.stage.wait(1);
    robot.look("frog_passed");
    robot.rest();
    robot.look("frog_gone");
    // The whole way over two screens belongs to a single move.
    EXPECT_EQ(robot.board().count(), Veteran::MOVES - 1);
}
