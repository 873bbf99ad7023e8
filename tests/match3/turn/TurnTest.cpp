// A level from its first fall to its end, and what the game around it hears.
#include "Game.h"

#include "match3/board/LongField.h"

namespace {

FieldEditorVO level(const char* rows, int moves, std::vector<ObjectiveRecord> goals) {
    FieldEditorVO level = levelFromText(rows);
    level.count = moves;
    level.screens[0].objectives = std::move(goals);
    return level;
}

}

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
        {"the last move wins", "R R O R", 1, 3, "", "", 0},
        {"the last move was not enough", "R R O R", 1, 4, "", "", 0},
        {"no move is left to make", "R R O R", 5, 4, "", "", 0},
        {"nothing is left for the bonus round", "R R O R", 5, 3, "", "", 0},
        {"bombs for the moves that are left", "R R O R\nB S G V", 4, 3, "", "", 0},
        {"special gems go off first", "R R O R\nB G| G V", 1, 3, "", "", 0},
        {"a level without goals", "R R O R", 5, 0, "", "", 0},
    };
    for (const Case& one : cases) {
        Game game(level(one.board, one.moves, {{.objectiveCount = one.reds}}), 1, Game::View::NONE, false);
        game.start();
        if (game.controller.swapCommand()) {
            EXPECT_EQ(game.told(), "complete ") << one.what;
            EXPECT_TRUE(game.swap({0, 3}, {0, 2})) << one.what;
            game.run();
        }
        EXPECT_EQ(game.told(), one.log) << one.what;
        EXPECT_EQ(toText(*game.board), one.after) << one.what;
        EXPECT_EQ(game.board->count(), one.movesAfter) << one.what;
        EXPECT_TRUE(game.controller.getGameCommandsMap()->isPaused()) << one.what;
    }
}
