// Whoever hears anything of a level may leave it there and then, and start the next one.
#include "Ears.h"
#include "Game.h"

#include "match3/board/level/LevelCatalogue.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "tools/TestMachine.h"

#include <map>

namespace {

// Turns 0 and 2 are swaps, turn 1 is the booster.
constexpr int TURNS = 3;

// Hits all that stands in line with the last cell it can.
class Cross : public BaseBoosterCommand {
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override {
        return std::make_unique<ExplosionPattern>(session(), ExplosionPattern::CROSS_EXPLOSION);
    }
    void executeExt() override {
        BaseBoosterCommand::executeExt();
        // Every cell that qualifies is selected in board order, so the last one is what the
        // pattern is left with when it is applied.
        for (CellModel* cell : board().cells())
            if (behaviorPattern().canApplyToCell(cell))
                behaviorPattern().select(cell, true);
        behaviorPattern().getTargetCells();
        behaviorPattern().apply();
        commandComplete();
    }
};

// Steps by hand instead of calling run(), which would demand a rest that may not come once a
// handler has left the level. After the last turn nothing is stepped, so the caller has to finish
// what it set off.
void playTurns(Game& game) {
    game.controller.startGame();
    for (int turn = 0; turn < TURNS && game.controller.isGameRuning() && !game.hasEnded; ++turn) {
        while (game.controller.isGameRuning() && !game.isResting() && game.step()) {
        }
        // Without a swap command the level is over or gone, and a swap would have nothing to act
        // on.
        if (!game.controller.swapCommand())
            return;
        if (turn == 1)
            game.controller.runBoosterOrSkillCommand(std::make_shared<Cross>());
        else
            game.swapFirst();
    }
}

// Each event of a level the first time it is heard, and in the middle.
void leaveFromEverything(const FieldEditorVO& level, Game::View view, std::map<std::string, int>& left) {
    std::map<std::string, int, std::less<>> times;
    {
        Game game(level, 1, view);
        const Ears ears(*game.board, [&](std::string_view event) { ++times[std::string(event)]; });
        playTurns(game);
    }
    for (const auto& [event, count] : times)
        for (const int at : std::set{1, (count + 1) / 2}) {
            SCOPED_TRACE(event + " " + std::to_string(at));
            Game game(level, 1, view);
            int heard = 0;
            const Ears ears(*game.board, [&, &event = event](std::string_view name) {
                // The count grows for the wanted event alone, and the level is left once, when the
                // count equals the chosen number.
                if (name != event || ++heard != at)
                    return;
                // The old session is cleared before its board is replaced. The temporary Game
                // merely supplies a fresh board, which the shared pointer keeps alive.
                game.controller.clearGameSession();
                game.board = Game(plainLevel()).board;
                // The Game listens to the board it was built with, so an end of the old level must
                // be wiped by hand, or the new one would seem to be at rest.
                game.hasEnded = false;
                game.controller.runGameSession(game.board);
                game.controller.startGame();
            });
            playTurns(game);
            ASSERT_GE(heard, at);
            ++left[event];
            game.run();
            EXPECT_NE(game.controller.swapCommand(), nullptr) << "the next level goes on";
            // The next level runs without a view, so a lock left behind by the old one would still
            // show here.
            EXPECT_FALSE(game.isLocked());
        }
}

}

TEST(Leaving, IsPossibleFromInsideOfEverything) {
    LevelCatalogue levels;
    levels.read(contentOf("tests/simulation/levels.json"));
    std::map<std::string, int> left;
    for (const int id : levels.ids()) {
        SCOPED_TRACE("level " + std::to_string(id));
        // Odd levels run with the slow view and even ones without, which covers both ways at the
        // cost of one.
        const Game::View view = id % 2 ? Game::View::SLOW : Game::View::NONE;
        leaveFromEverything(*levels.getLevelById(id), view, left);
        if (testing::Test::HasFailure())
            return;
    }
    EXPECT_GT(left.size(), 15u);
}

TEST(Leaving, IsPossibleWhileGunsShoot) {
    FieldEditorVO level = plainLevel();
    // In the six-wide board these are {1, 1}, {1, 4}, {2, 2}, {3, 3}, {4, 1} and {4, 4}, so no gun
    // stands at the edge.
    for (const int cell : {7, 10, 14, 21, 25, 28}) {
        GemRecord& gun = *level.screens[0].gems[cell];
        gun.type = GemTypes::GUN;
        gun.details = std::make_shared<GemDetails>(
            GemDetails{.rotatable = true, .colors = {{0, 1}, {1, 1}, {2, 1}, {3, 1}}});
    }
    level.screens[0].objectives.push_back({.type = GemTypes::GUN_BULLET, .objectiveCount = 100});
    for (const Game::View view : {Game::View::NONE, Game::View::SLOW}) {
        std::map<std::string, int> left;
        leaveFromEverything(level, view, left);
        // Makes sure that the guns did shoot and that a level was left from inside a shot.
        EXPECT_TRUE(left.contains(BaseGunGemModel::SHOOT.name));
    }
}
