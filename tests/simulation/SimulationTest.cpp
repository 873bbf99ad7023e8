// Levels of every kind, played by both players; and the rules that are checked before each of their moves.
#include "Simulation.h"
#include "BoardCheck.h"
#include "RandomLevel.h"
#include "Report.h"

#include "match3/board/level/LevelCatalogue.h"
#include "match3/board/level/TextBoard.h"
#include "tools/TestMachine.h"

#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

// Reads the file on the first call and shares the result with every test after it, so a test that
// changes a level works on a copy. The path is relative, so the tests have to run from the root of
// the project.
LevelCatalogue& levels() {
    static LevelCatalogue catalogue = [] {
        LevelCatalogue read;
        read.read(contentOf("tests/simulation/levels.json"));
        return read;
    }();
    return catalogue;
}

// Seeds run from 1 to count, so the same call gives the same games each time.
std::vector<Game> gamesOf(int level, Player player, int count) {
    std::vector<Game> games;
    for (int seed = 1; seed <= count; ++seed)
        games.push_back({levels().getLevelById(level), player, static_cast<uint64_t>(seed)});
    return games;
}

// Winning or losing makes no difference here; only a broken rule fails. Results come in the order
// of the games, and the message gives level, player, seed and move, which is what it takes to play
// the game again.
void expectSound(const std::vector<Game>& games) {
    const std::vector<GameResult> results = playGames(games, 4);
    for (size_t i = 0; i < games.size(); ++i)
        EXPECT_NE(results[i].end, GameResult::BROKEN)
            << "level " << games[i].level->id << ", " << PLAYER_NAMES[static_cast<int>(games[i].player)]
            << ", seed " << games[i].seed << ", move " << results[i].turns << ": " << results[i].brokenRule;
}

int countWins(const std::vector<GameResult>& results) {
    return static_cast<int>(std::ranges::count(results, GameResult::WON, &GameResult::end));
}

}

TEST(Simulation, NoLevelBreaksTheBoardsRules) {
    // Pins the size of the file, as an empty catalogue would let the test pass without a single
    // game.
    ASSERT_EQ(levels().ids().size(), 26u);
    std::vector<Game> games;
    for (const int id : levels().ids())
        for (const Player player : {Player::CARELESS, Player::CLEVER})
            for (Game& game : gamesOf(id, player, 4)) {
                // Seeds 3 and 4 play with helpers, 1 and 2 without. In all that makes 26 levels *
                // 2 players * 4 seeds = 208 games.
                game.hasHelpers = game.seed > 2;
                games.push_back(game);
            }
    expectSound(games);
}

// A lesson's first move is made like any other, so that no child is asked for a swap that does nothing.
TEST(Simulation, NorDoesAnyLevelOfTheGame) {
    std::vector<Game> games;
    for (const auto& entry : std::filesystem::directory_iterator("content/levels")) {
        LevelCatalogue catalogue;
        // The catalogue reads a list, while each of these files holds a single level, hence the
        // brackets.
        catalogue.read("[" + contentOf(entry.path()) + "]");
        const auto level = catalogue.getLevelById(catalogue.ids().front());
        ASSERT_TRUE(level) << entry.path();
        for (const Player player : {Player::CARELESS, Player::CLEVER})
            for (const bool hasHelpers : {false, true})
                games.push_back({level, player, 1, hasHelpers});
    }
    expectSound(games);
}

// Its lesson shows both moves, and chance seldom takes the gems of the second.
TEST(Simulation, TheBombOfTheSecondLevelCanBeMatchedAtOnce) {
    LevelCatalogue catalogue;
    catalogue.read("[" + contentOf("content/levels/02-a-crown.json") + "]");
    int matched = 0;
    for (uint64_t seed = 1; seed <= 50; ++seed) {
        LevelPlay play(catalogue.getLevelById(2), seed);
        // The second swap starts where the first has put the gem, so it is tried only if the first
        // was accepted. A seed counts when both succeed, and one of the 50 may fail.
        matched += play.swap({3, 3}, {4, 3}) && play.swap({4, 3}, {5, 3});
    }
    EXPECT_GE(matched, 49);
}

TEST(Simulation, ALessonThatPointsBesideTheBoardIsNamed) {
    // One arrow ends beyond the board, one starts before it, one has no cells and one is no list.
    // All must end in a named rule and not in a crash.
    for (const char* arrow : {"[[0, 0], [40, 0]]", "[[-1, 0], [0, 0]]", "[]", "7"}) {
        FieldEditorVO level = *levels().getLevelById(1);
        level.tutorial = std::make_shared<Json>(Json::array({{{"arrow", Json::parse(arrow)}}}));
        const GameResult result = playGame({std::make_shared<FieldEditorVO>(level), Player::CLEVER, 1});
        EXPECT_EQ(result.brokenRule, std::string("the lesson's move is refused")) << arrow;
    }
}

TEST(Simulation, NotEvenLevelsThatNobodyWouldDraw) {
    std::vector<Game> games;
    // The seed makes both the level and the game, so it is enough to repeat a failure. Odd and
    // even seeds take different players and every third has helpers, which gives each player 25
    // games with them and 50 without.
    for (int seed = 1; seed <= 150; ++seed)
        games.push_back({RandomLevel(seed).level(), static_cast<Player>(seed % 2),
                         static_cast<uint64_t>(seed), seed % 3 == 0});
    expectSound(games);
}

TEST(Simulation, TheCleverPlayerWinsMoreOften) {
    // Of the same 16 seeds the careless player may win at most 10 and the clever one must win at
    // least 14. A change to the board's rules or to the order of random draws can move these
    // counts.
    EXPECT_LT(countWins(playGames(gamesOf(1, Player::CARELESS, 16), 4)), 11);
    EXPECT_GT(countWins(playGames(gamesOf(1, Player::CLEVER, 16), 4)), 13);
}

TEST(Simulation, AGameThatCrashesTakesNoOtherAlong) {
    std::vector<Game> games = gamesOf(1, Player::CLEVER, 12);
    // A game without a level stands for one that crashes. It sits in the middle so that games
    // before and after it would show any harm.
    games[5].level = nullptr;
    const std::vector<GameResult> results = playGames(games, 3);
    for (size_t i = 0; i < games.size(); ++i) {
        if (i == 5) {
            EXPECT_EQ(results[i].end, GameResult::BROKEN);
            // Left out before the comparison below, which plays each game directly and without the
            // protection of playGames.
            continue;
        }
        // Being played beside others, and beside a crash, must not change a game: the end, score
        // and turns are the same as when it is played alone.
        const GameResult alone = playGame(games[i]);
        EXPECT_EQ(results[i].end, alone.end);
        EXPECT_EQ(results[i].score, alone.score);
        EXPECT_EQ(results[i].turns, alone.turns);
    }
}

TEST(Report, ShowsAllPlayersOfALevelInOneLine) {
    FieldEditorVO level;
    level.id = 7;
    level.count = 20;
    level.scoreTargets = {100, 200, 12000};
    // The results are grouped by player: the first two belong to the careless one, the last two to
    // the clever one. One win in two gives 50%, and the score range also takes in the lost game's
    // 12,900. Over all four games, 2 shuffles make 50 in 100, and two ends without a move make
    // 50%.
    std::vector<GameResult> results(4);
    results[0] = {.end = GameResult::WON, .shuffles = 2, .movesLeft = 3, .score = 12345};
    results[1] = {.end = GameResult::LOST, .score = 12900};
    results[2] = results[3] = {.end = GameResult::NO_MOVES};
    const Report report({Player::CARELESS, Player::CLEVER}, false);
    const std::string line = report.line(level, results);
    EXPECT_THAT(line, testing::StartsWith("    7    20   █████ "));
    EXPECT_THAT(line, testing::HasSubstr(" 50%   3 (3–3)     100%  12,900 (12,345–12,900) "));
    EXPECT_THAT(line, testing::HasSubstr(" 0%  "));
    EXPECT_THAT(line, testing::EndsWith(" 50 shuffles in 100 games 50% end without a move\n"));
}

TEST(Report, NamesAGoalThatNobodyCanReach) {
    // A copy, because the catalogue's level is shared with the other tests.
    FieldEditorVO level = *levels().getLevelById(1);
    ASSERT_FALSE(level.screens[0].objectives.empty());
    level.screens[0].objectives[0].type = 51; // no butterfly ever comes
    const auto changed = std::make_shared<FieldEditorVO>(level);
    std::vector<Game> games;
    for (uint64_t seed = 1; seed <= 4; ++seed)
        games.push_back({changed, Player::CLEVER, seed});
    const std::string line = Report({Player::CLEVER}, false).line(level, playGames(games, 2));
    // Goals are numbered from 1 in the report, so objective 0 is goal 1. The advice on how many
    // should win must be missing, as it makes no sense for a goal out of reach.
    EXPECT_THAT(line, testing::HasSubstr("nobody reaches goal 1, which always lacks "));
    EXPECT_THAT(line, testing::Not(testing::HasSubstr("should win")));
}

// Each case damages a sound board in one way and expects the rule that names it. The board has six
// columns, counted row by row: cell 7 is the second of the second row, and 6, 7 and 8 lie side by
// side.
TEST(BoardCheck, SeesWhatIsWrong) {
    struct Case {
        const char* rule;
        std::function<void(GameFieldModel&)> harm;
    };
    // The first case does no harm and shows that the board is sound to begin with; without it, the
    // others could pass because of a fault that was there all along.
    const Case cases[] = {
        {"", [](GameFieldModel&) {}},
        {"a gem in a hole", [](GameFieldModel& board) { board.cells()[0]->setType(CellModelType::CLOSED); }},
        {"one gem in two cells",
         [](GameFieldModel& board) { board.cells()[0]->putGem(board.cells()[1]->gemPtr()); }},
        {"elsewhere", [](GameFieldModel& board) { board.cells()[7]->gem()->setPosition(0, 0); }},
        {"destroyed", [](GameFieldModel& board) { board.cells()[7]->gem()->destroy(); }},
        {"marks of the last turn", [](GameFieldModel& board) { board.cells()[7]->gem()->activated = true; }},
        {"waits for its paint",
         [](GameFieldModel& board) { board.cells()[7]->gem()->reserveColorToChange(1); }},
        {"could still fall", [](GameFieldModel& board) { board.cells()[12]->clearGem(); }},
        {"still matches",
         [](GameFieldModel& board) {
             for (const int place : {6, 7, 8})
                 board.cells()[place]->gem()->setType(5);
         }},
        {"out of date",
         [](GameFieldModel& board) {
             const FeaturePtr door = CellFeatureModel::createDoor(DirectionType::DOWN, 1);
             board.cells()[7]->addFeature(door);
         }},
        {"no move",
         [](GameFieldModel& board) {
             for (CellModel* cell : board.cells())
                 cell->gem()->movable = false;
         }},
    };
    for (const Case& one : cases) {
        FieldEditorVO level = levelFromText("? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?");
        level.screens.front().objectives.push_back({.objectiveCount = 100});
        level.doors.push_back({.position = {0, 0}, .direction = DirectionType::UP});
        // A new board for each case keeps the harm of one out of the next. The fixed seed gives
        // all of them the same gems.
        LevelPlay play(std::make_shared<FieldEditorVO>(level), 3);
        one.harm(play.board());
        EXPECT_THAT(findBrokenRule(play), testing::HasSubstr(one.rule));
        // Every text contains the empty one, so the check above proves nothing for the unharmed
        // board, and this one asks for no broken rule at all.
        if (!*one.rule) {
            EXPECT_EQ(findBrokenRule(play), "");
        }
    }
}
