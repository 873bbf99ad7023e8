// A level from its first fall to its end, and what the game around it hears.
#include "Game.h"

#include "../mechanics/Play.h"

#include "match3/board/level/LevelCatalogue.h"
#include "match3/mechanics/moves/CheckMatchCommand.h"
#include "match3/turn/BonusRoundCommands.h"
#include "tools/TestMachine.h"

#include <algorithm>

namespace {

// Puts the moves and goals of a case in place of what levelFromText() set. The goals replace the
// list of the first screen, so nothing is left of the objectives that were there.
FieldEditorVO level(const char* rows, int moves, std::vector<ObjectiveRecord> goals) {
    FieldEditorVO level = levelFromText(rows);
    level.count = moves;
    level.screens[0].objectives = std::move(goals);
    return level;
}

}

// Each case swaps the O in column 2 with the R in column 3, which gives R R R O and clears three
// reds. The goal of 3 or 4 reds and the moves that are left then decide the end. With 5 moves and
// a goal of 3, four moves remain, the single O becomes a bomb for one of them, and the level is
// won with 3.
TEST(Turn, EndsInEveryWay) {
    struct Case {
        const char* what;
        const char* board;
        int moves;
        int reds;
        const char* log;
        const char* after;
        int movesAfter;
    };
    const Case cases[] = {
        {"the last move wins", "R R O R", 1, 3, "count matched begin won ", ". . . O", 0},
        {"the last move was not enough", "R R O R", 1, 4, "count matched begin lost ", ". . . O", 0},
        {"no move is left to make", "R R O R", 5, 4, "count matched begin complete stuck ", ". . . O", 4},
        {"the bonus round runs out of gems", "R R O R", 5, 3, "count matched begin bonus count won ",
         ". . . .", 3},
        {"a bomb for each move that is left", "R R O R\nB S G V", 4, 3,
         "count matched begin bonus count count count won ", ". . . .\n. . . O", 0},
        {"special gems go off without moves", "R R O R\nB G| G V", 1, 3, "count matched begin won ",
         ". . . O\nB . G V", 0},
        {"without a goal", "R R O R", 5, 0, "bonus count count count count won ", ". . . .", 1},
    };
    for (const Case& one : cases) {
        Game game(level(one.board, one.moves, {{.objectiveCount = one.reds}}), 1, Game::View::NONE, false);
        game.start();
        // With a goal of 0 reds the level is over before a swap is waited for. There is no swap
        // command then, and the log of the start is checked below as a whole.
        if (game.controller.swapCommand()) {
            // Asking also empties the log, so the comparison after the turn starts from the swap
            // and does not see this "complete" again.
            EXPECT_EQ(game.told(), "complete ") << one.what;
            EXPECT_TRUE(game.swap({0, 3}, {0, 2})) << one.what;
            game.run();
        }
        EXPECT_EQ(game.told(), one.log) << one.what;
        EXPECT_EQ(toText(*game.board), one.after) << one.what;
        EXPECT_EQ(game.board->count(), one.movesAfter) << one.what;
        // Whichever way the level ended, its queue must stand still afterwards.
        EXPECT_TRUE(game.controller.getGameCommandsMap()->isPaused()) << one.what;
    }
}

// The match clears columns 0 to 2 of the top row. The reed under column 3 touches none of them and
// spreads, from 1 to 2. The reed under column 0 lies next to the match and is cut, and the other
// one then stays alone.
TEST(Turn, LetsReedsSpreadUnlessOneWasCut) {
    for (const auto& [rows, reeds] : {std::pair{"R R O R\nB G V Y~", 2}, {"R R O R\nB~ G V Y~", 1}}) {
        // Three reds are cleared and nine are asked for, so the turn does not win the level and
        // reaches the point where reeds spread.
        Game game(level(rows, 5, {{.objectiveCount = 9}}), 1, Game::View::NONE, false);
        game.start();
        ASSERT_TRUE(game.swap({0, 3}, {0, 2}));
        game.run();
        EXPECT_EQ(std::ranges::count(toText(*game.board), '~'), reeds) << rows;
    }
}

// Bombs and moves left add up to the moves at the start, as in 24 + 6 = 30, except where one bomb
// more is made than there were moves: 1 move gives 2 bombs and 50 give 51. Gems can run out first:
// 9 gems use 9 of 20 moves and leave 11.
TEST(BonusRound, MakesABombForEachMove) {
    struct Case {
        int movesAtWin;
        int moves; // now
        int gems;
        int bombs;
        int movesLeft;
    };
    const Case cases[] = {
        {3, 3, 40, 3, 0},    {7, 7, 40, 6, 1},    {7, 1, 40, 2, 0}, // the one that finds no move is the last
        {30, 30, 40, 24, 6}, {50, 50, 60, 51, 0}, {20, 20, 9, 9, 11}, {5, 5, 0, 0, 5},
    };
    for (const Case& one : cases) {
        std::string rows;
        // The first cells get plain reds, the rest S and O! in turn. The case without reds expects
        // no bomb at all, so neither of these two may be changed or counted as special.
        for (int cell = 0; cell < 64; ++cell)
            rows += std::string(cell < one.gems ? "R" : cell % 2 ? "S" : "O!") + (cell % 8 == 7 ? "\n" : " ");
        const auto board = boardFromText(rows);
        // The count is saved while it still holds the moves at the win, and only then set to the
        // present one. In the other order the command could not tell 7 moves at the win from the 1
        // that is left.
        board->setCount(one.movesAtWin);
        board->saveCount();
        board->setCount(one.moves);
        play<CreateBombsAndLinearCommand>(*board);
        const auto bombs = std::ranges::count_if(board->cells(), [](const CellModel* cell) {
            return GemSubType::isSpecial(cell->gem()->subType()) != 0;
        });
        EXPECT_EQ(bombs, one.bombs) << one.movesAtWin;
        EXPECT_EQ(board->count(), one.movesLeft) << one.movesAtWin;
        // A second run must not spend anything more: where 7 moves left 1 over, that 1 is still
        // there.
        play<CreateBombsAndLinearCommand>(*board);
        EXPECT_EQ(board->count(), one.movesLeft) << "while special gems wait to go off";
    }
}

// With a view everything takes its time, and nothing else changes.
TEST(Turn, PlaysTheSameWithAndWithoutAView) {
    LevelCatalogue levels;
    levels.read(contentOf("tests/simulation/levels.json"));
    // An empty or unread file would let the loop below pass without playing a single level.
    ASSERT_GT(levels.ids().size(), 20u);
    for (const int id : levels.ids()) {
        SCOPED_TRACE("level " + std::to_string(id));
        Game blind(*levels.getLevelById(id), id);
        Game seen(*levels.getLevelById(id), id, Game::View::SLOW);
        for (Game* game : {&blind, &seen})
            game->start();
        // The game without a view sets the pace. Both get the same swap and run until they rest
        // before their boards are compared again, so a difference shows at the turn that made it
        // and not just at the end.
        while (!blind.hasEnded) {
            ASSERT_EQ(toText(*seen.board), toText(*blind.board));
            for (Game* game : {&blind, &seen}) {
                game->swapFirst();
                game->run();
            }
        }
        EXPECT_EQ(seen.told(), blind.told());
        EXPECT_EQ(seen.score.currentScore(), blind.score.currentScore());
        // Each action that the slow view took from the factory must have been given back by the
        // end of the level.
        EXPECT_EQ(seen.controller.fieldActions().factory().actionsInUse(), 0);
    }
}

// A lesson that asks just then, before the command has begun, would wait for ever.
TEST(Turn, TellsFromTheFirstMomentThatItWaits) {
    Game game(plainLevel(), 3, Game::View::SLOW);
    game.start().swapFirst();
    bool isTold = false;
    const Listener waits = game.controller.on(TQSwapGamePlayController::WAITS_FOR_SWAP, [&] {
        // Set before anything is checked, because the loop below counts the game as waiting from
        // this event on, even while swapCommand() still returns nothing.
        isTold = true;
        EXPECT_TRUE(game.controller.isWaiting());
    });
    while (!game.isResting()) {
        game.step();
        // Checked after each step and in both directions: the game may neither claim to wait too
        // early nor deny it once it has told so.
        EXPECT_EQ(game.controller.isWaiting(), isTold || game.controller.swapCommand());
    }
    EXPECT_TRUE(isTold);
}

// A dialog may open at any moment. Whatever went on goes on, and one swap is waited for.
TEST(Turn, SurvivesADialogAtEveryMoment) {
    for (const Game::View view : {Game::View::NONE, Game::View::SLOW}) {
        // The same turn without a dialog is the measure for all the interrupted ones.
        Game whole(plainLevel(), 3, view);
        whole.start().swapFirst();
        whole.run();
        // The number of steps is found while playing, so the bound starts at 1 merely to get past
        // the first rounds and is counted anew in each round.
        for (int pauseAfter = 0, steps = 1; pauseAfter <= steps; ++pauseAfter) {
            Game game(plainLevel(), 3, view);
            game.start().swapFirst();
            steps = 0;
            // The second condition allows one more pass when the game already rests. If a turn
            // rests after 10 steps, the round with pauseAfter 10 still opens its dialog, at rest,
            // and the round with 11 ends without one.
            for (; !game.isResting() || steps == pauseAfter; ++steps) {
                if (steps == pauseAfter) {
                    game.controller.pauseGame();
                    // Time goes by while the dialog is open, and the turn must not come out
                    // differently for it.
                    game.clock.advance(3);
                    game.controller.resumeGame();
                }
                game.step();
            }
            game.run();
            ASSERT_EQ(toText(*game.board), toText(*whole.board)) << pauseAfter;
            EXPECT_EQ(game.board->count(), whole.board->count());
            // Resuming must not leave a second command in the queue behind the one that waits for
            // the swap.
            EXPECT_EQ(game.controller.getGameCommandsMap()->queueCommandsLength(), 0);
            EXPECT_FALSE(game.isLocked());
        }
    }
}

// The level may be left at any moment, also from inside what it says.
TEST(Turn, CanBeLeftAtEveryMoment) {
    for (const Game::View view : {Game::View::NONE, Game::View::SLOW})
        for (int leaveAfter = 0, steps = 1; leaveAfter <= steps; ++leaveAfter) {
            Game game(plainLevel(), 3, view);
            game.start().swapFirst();
            for (steps = 0; steps < leaveAfter && !game.isResting(); ++steps)
                game.step();
            // Keeps the outer loop going as long as the turn was still moving. Left after 4 steps
            // in mid-turn, the bound becomes 5 and another round follows; at rest it stays 4 and
            // the loop ends.
            steps = leaveAfter + !game.isResting();
            game.controller.clearGameSession();
            EXPECT_FALSE(game.isLocked());
            // Whatever is still due on the clock runs out after the session has gone, and must
            // neither fail nor keep an action in use.
            while (game.step()) {
            }
            EXPECT_EQ(game.controller.fieldActions().factory().actionsInUse(), 0);

            // The same controller has to take a new session after it was left at any of these
            // points.
            game.controller.runGameSession(boardFromLevel(plainLevel()));
            EXPECT_TRUE(game.controller.isGameRuning());
        }

    using namespace BaseGameFieldEvent;
    // Each event is tried on two courses of the level. A goal of 3 reds with 4 moves leads through
    // the bonus round to a win, and a goal of 4 with 1 move leads to a loss.
    for (const Event<>& event : {CASCADE_BEGIN, CASCADE_COMPLETE, MATCHED_COMBINATION, GAME_COUNT_UI_UPDATE,
                                 START_COOLZUNT, GAME_IS_WON, GAME_IS_LOST, GAME_NO_COMBINATIONS})
        for (const int reds : {3, 4}) {
            Game game(level("R R O R\nB S G V", reds == 3 ? 4 : 1, {{.objectiveCount = reds}}), 1,
                      Game::View::NONE, false);
            // The test gives up its own hold on the board before it ends the session, so that the
            // board is not kept alive from here while its own event is still being told.
            const Listener listener = game.board->on(event, [&] {
                game.board.reset();
                game.controller.clearGameSession();
            });
            game.controller.startGame();
            while (game.step()) {
                // The board is reached only while a swap is waited for. The listener drops the
                // board and the session together, so there is no swap command left by then.
                if (game.controller.swapCommand())
                    game.controller.swapCommand()->swap(*game.board->cells()[3], *game.board->cells()[2]);
            }
            // An event that does not occur on this course leaves the level to play to its end; one
            // that does occur must have ended the session.
            EXPECT_TRUE(game.hasEnded || !game.controller.isGameRuning()) << event.name;
        }
}

// The screen was turned: a new picture, the same turn.
TEST(Turn, GoesOnWithANewPicture) {
    for (int turnAfter = 0; turnAfter < 12; ++turnAfter) {
        Game game(plainLevel(), 3, Game::View::SLOW);
        game.start().swapFirst();
        for (int steps = 0; steps < turnAfter; ++steps)
            game.step();
        // Tells whether the swap had been paid for when the picture changed. If so, the turn is
        // finished and 19 of 20 moves remain. If not, the swap is dropped and costs nothing.
        const bool wasCounted = game.board->count() < 20;
        game.controller.inject(nullptr);
        game.controller.startGame();
        game.run();
        EXPECT_EQ(game.board->count(), wasCounted ? 19 : 20);
        // The fall must be played out: no line left over, no empty cell, and no gem still marked
        // as selected or reserved by the picture that is gone.
        EXPECT_FALSE(game.board->fieldUtils().hasLine());
        for (const CellModel* cell : game.board->cells())
            EXPECT_TRUE(cell->gem() && !cell->gem()->isSelected && !cell->gem()->combinationReserved);
    }
}

TEST(Turn, TakesOtherCommandsInPlaceOfItsOwn) {
    class NoMoves : public BaseGameCommand {
        void executeExt() override { commandComplete(false); }
    };
    Game game(plainLevel());
    // Has to come before start(), since the check already runs after the first fall.
    game.controller.adaptCommand(typeid(CheckMatchCommand), [] { return std::make_shared<NoMoves>(); });
    game.start();
    EXPECT_EQ(game.told(), "complete stuck ");
}

TEST(Turn, RefusesASecondSessionAndASecondEnd) {
    std::vector<std::string> warnings;
    Clock clock;
    TQSwapGamePlayController controller(clock);
    const std::shared_ptr<GameFieldModel> board = boardFromLevel(plainLevel());
    // Hooked in before the session starts, and keeps warnings alone, so that the list at the end
    // can be compared line by line.
    board->context().log = [&](LogLevel level, std::string_view, std::string_view line) {
        if (level == LogLevel::Warning)
            warnings.emplace_back(line);
    };
    controller.runGameSession(board);
    const GameCommandsMap* queue = controller.getGameCommandsMap();
    controller.runGameSession(board);
    // The refused call must leave the running session as it was, with the very same queue.
    EXPECT_EQ(controller.getGameCommandsMap(), queue);
    controller.clearGameSession();
    controller.clearGameSession();
    EXPECT_EQ(warnings, (std::vector<std::string>{
                            "[BaseGamePlayController]:: runGameSession, game is running...",
                            "[BaseGamePlayController]:: clearGameSession, game is not running..."}));
}

TEST(Turn, GoesOnAfterALossWithWhatWasBought) {
    // One move cannot reach a goal of 1000, so the first turn loses the level with 0 moves left.
    Game game(plainLevel(1000, 1));
    game.start().swapFirst();
    game.run();
    EXPECT_TRUE(game.hasEnded);
    game.controller.resumeGame();
    EXPECT_EQ(game.controller.swapCommand(), nullptr) << "a lost level stays lost";
    // Empties the log of the lost turn, so that what is compared below begins with the purchase.
    game.told();
    game.hasEnded = false;
    game.controller.addGameCount(5);
    game.run();
    EXPECT_EQ(game.board->count(), 5);
    EXPECT_EQ(game.board->additionalCount(), 5) << "the statistics tell what was added";
    EXPECT_EQ(game.told(), "count complete open ");
    EXPECT_NE(game.controller.swapCommand(), nullptr);
}

// The old picture is gone, the new one still loads, and the shop's answer comes in between.
TEST(Turn, GoesOnFromTheBoardWhenMovesWereBoughtWhileThePhoneTurned) {
    Game game(plainLevel(1000, 1), 1, Game::View::SLOW);
    game.start().swapFirst();
    game.run();
    game.controller.inject(nullptr);
    game.hasEnded = false;
    // The purchase arrives while there is no view. The later startGame() must build on the wait
    // for a swap that it has begun and not queue another fall on top, nor add the five moves
    // again.
    game.controller.addGameCount(5);
    game.run();
    game.controller.inject(&game.slowView);
    game.controller.startGame();
    game.run();
    EXPECT_EQ(game.controller.getGameCommandsMap()->queueCommandsLength(), 0) << "a fall waits for the move";
    EXPECT_EQ(game.board->count(), 5);
}

// Bombs that are there when the player moves run down; those that a turn brings wait for the next.
TEST(TimerBombs, EndALevelUnlessMoreTimeIsBought) {
    FieldEditorVO bombs = plainLevel(1000, 9);
    bombs.screens[0].gems[0] = {.type = 4, .subType = GemSubType::TIMER_BOMB, .timer = 2};
    Game game(bombs);
    game.start();
    // Held by the test itself, so that its timer can be read wherever the bomb has moved to in the
    // meantime.
    const GemPtr bomb = game.board->cells()[0]->gemPtr();
    while (!game.hasEnded) {
        game.swapFirst();
        game.run();
    }
    EXPECT_EQ(bomb->timer(), 0);
    EXPECT_TRUE(game.told().ends_with("lost "));
    // The timer of 2 allows two turns, and 9 - 2 leaves 7 moves. The level is lost by the bomb
    // alone.
    EXPECT_EQ(game.board->count(), 7);

    game.hasEnded = false;
    // With false the five go to the bomb and not to the moves, which stay at 7.
    game.controller.addGameCount(5, false);
    EXPECT_EQ(bomb->timer(), 5);
    EXPECT_EQ(game.board->count(), 7) << "there were moves left";
    game.controller.resumeGame();
    game.run();
    EXPECT_NE(game.controller.swapCommand(), nullptr);

    int exploded = 0;
    // Each call takes one from the timer and calls back, also after it has passed zero: 5 - 7 =
    // -2.
    for (int i = 0; i < 7; ++i)
        game.controller.explodeAvailableBomb([&] { ++exploded; });
    EXPECT_EQ(exploded, 7);
    EXPECT_EQ(bomb->timer(), -2);
}

// The swap brings the R of the top row down beside R! and R, so that bomb is matched away, while
// V! in the last corner stays. Both timers were due in this turn, and only the second bomb can
// still give the blast.
TEST(TimerBombs, TheLastBlastComesFromABombThatIsStillThere) {
    Game game(level("G  B R Y O V\n"
                    "R! R G B Y G\n"
                    "Y  O B R O B\n"
                    "O  G Y B R V!",
                    9, {{.objectiveCount = 1000}}),
              1, Game::View::NONE, false);
    game.start();
    // Cells are counted row by row, six to a row: 6 is the first cell of the second row and 23 the
    // last of the fourth.
    const GemPtr matched = game.board->cells()[6]->gemPtr(), left = game.board->cells()[23]->gemPtr();
    for (const GemPtr& bomb : {matched, left})
        bomb->setTimer(1);
    ASSERT_TRUE(game.swap({0, 2}, {1, 2}));
    game.run();
    EXPECT_TRUE(game.told().ends_with("lost "));
    EXPECT_TRUE(matched->isDestroyed());
    game.controller.explodeAvailableBomb([] {});
    // Its timer went from 1 to 0 in the turn and to -1 with the blast, which shows that the
    // destroyed bomb was passed over.
    EXPECT_EQ(left->timer(), -1);
}

// A stone may be on its way to its goal while the phone is turned.
TEST(Turn, WhatWasFlyingHasArrivedOnANewView) {
    Game game(plainLevel(), 1, Game::View::SLOW);
    game.start();
    LevelObjectiveVO& goal = *game.board->objectives()[0];
    // Raises the true count alone. The shown one lags behind, as it does while a stone flies.
    goal.setCurrentCount(goal.currentCount() + 1);
    EXPECT_NE(goal.visualCount(), goal.currentCount());
    // Takes away the view but not the session, so startGame() goes on with the same board and has
    // to bring the shown count up to the true one.
    game.controller.clear();
    game.controller.startGame();
    EXPECT_EQ(goal.visualCount(), goal.currentCount());
}

// The first fall may match by itself, and nothing keeps the phone from being turned meanwhile.
TEST(Turn, CountsEachGoalOnceHoweverThePhoneIsTurned) {
    // The middle row holds two lines from the start, R R R and O O O, both next to patches. The
    // patches have 4 layers above and 7 below, 11 together.
    const FieldEditorVO opening = level("P1 P2 P1 B G B\n"
                                        "R  R  R  O O O\n"
                                        "P1 P1 P2 G P1 P2",
                                        20, {{.type = GemTypes::PATCH, .objectiveCount = 100}});
    for (int turnAfter = 0; turnAfter < 30; ++turnAfter) {
        SCOPED_TRACE(turnAfter);
        Game game(opening, 1, Game::View::SLOW, false);
        game.controller.startGame();
        for (int steps = 0; steps < turnAfter; ++steps)
            game.step();
        game.controller.clear();
        game.controller.startGame();
        game.run();
        int left = 0;
        for (const CellModel* cell : game.board->cells())
            left += cell->gem() && cell->gem()->isPatch() ? cell->gem()->count() : 0;
        // Each layer that is gone must have been counted exactly once. If 5 are left the goal
        // stands at 6, and a match that was told again to the new view would make it more.
        EXPECT_EQ(game.board->objectives()[0]->currentCount(), 11 - left) << toText(*game.board);
    }
}
