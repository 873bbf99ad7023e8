/*
 * Checks which gems the generator makes and in which cells they enter: colours by weight, timer
 * bombs, ingredients, balls, labels, cocoons and time bonuses. A test writes its rules into a
 * level, builds the board from it and then usually plays turns by hand. Such a turn is a recount,
 * which works out what is due, followed by a refill that empties one cell and lets the generator
 * fill the board. Without a recount the special drops stay away, so the order of the two matters.
 */
#include "match3/board/gems/GemModelGenerator.h"

#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

// The generator is added in a step of its own after the board is built, and the tests need it
// before they can ask for gems.
std::unique_ptr<GameFieldModel> filledBoard(const FieldEditorVO& level) {
    auto board = boardFromLevel(level);
    board->addCellEntityModelGenerator();
    return board;
}

// Returns a reference into the level, so rules have to be written before the board is made from
// it. Only the first screen is touched.
GeneratorRecord& rules(FieldEditorVO& level) {
    return level.screens[0].generator;
}

// Stands for the start of a move. It looks at the board as it is before refill() empties a cell,
// so a gem about to be cleared still counts.
void recount(GameFieldModel& board) {
    board.gemModelGenerator().recalculateLabelMechanics();
    board.gemModelGenerator().recalculateSpawnMechanics();
    board.gemModelGenerator().recalculateCocoonMechanics();
}

// Empties the cell and lets the generator fill the board once.
GemPtr refill(GameFieldModel& board, int cell = 0) {
    // The cell must be emptied first, since only empty cells are filled. Null means that no gem
    // entered, for instance because the cell is not the top of its column.
    board.cells()[cell]->clearGem();
    std::vector<GemPtr> added;
    board.gemModelGenerator().fillEmptyCells(added);
    return added.empty() ? nullptr : added.front();
}

}

TEST(GemModelGenerator, DrawsColorsByWeightAndNeverTwiceInARow) {
    FieldEditorVO level = levelFromText("R");
    // The weights add up to 8, so 8000 draws should give about 1000 for weight 1, 2000 for weight
    // 2 and 4000 for weight 4. The last entry, at index 8, stands for a butterfly and not for a
    // plain colour.
    rules(level).chances = {1, 1, 2, 0, 0, 0, 0, 0, 4};
    const auto board = filledBoard(level);
    std::map<int, int> drawn;
    for (int i = 0; i < 8000; ++i)
        ++drawn[board->gemModelGenerator().getRandomChanceFromElementsEnabled()];
    EXPECT_NEAR(drawn[0], 1000, 150);
    EXPECT_NEAR(drawn[2], 2000, 200);
    EXPECT_NEAR(drawn[GemTypes::BUTTERFLY_3], 4000, 250);
    // The raw draw above may repeat itself, but generate() may not. Starting from -1 lets any
    // first colour pass.
    for (int i = 0, last = -1; i < 200; ++i) {
        const int color = board->gemModelGenerator().generate()->type();
        EXPECT_NE(color, last);
        last = color;
    }
}

TEST(GemModelGenerator, GivesSomethingWhereColorsAreShort) {
    FieldEditorVO level = levelFromText("R");
    rules(level).chances = {0, 0, 1};
    EXPECT_EQ(filledBoard(level)->gemModelGenerator().generate()->type(), 2);
    // Stones alone offer no colour, and a patch cannot be generated by type; in both cases a
    // coloured gem comes instead of null.
    level.entityTypes = {GemTypes::STONE};
    const auto board = filledBoard(level);
    EXPECT_TRUE(board->gemModelGenerator().generate()->isColored());
    EXPECT_TRUE(board->gemModelGenerator().generateByType(GemTypes::PATCH)->isColored());
}

TEST(GemModelGenerator, MakesGemsByTypeAndByRecord) {
    const auto board = filledBoard(levelFromText("R"));
    GemModelGenerator& generator = board->gemModelGenerator();
    // The number carries the count as well: the cocoon type plus 3 gives a cocoon with count 3.
    const GemPtr cocoon = generator.generateByType(GemTypes::COCOON + 3);
    EXPECT_EQ(cocoon->type(), GemTypes::COCOON);
    EXPECT_EQ(cocoon->count(), 3);
    EXPECT_FALSE(generator.generateByType(GemTypes::BALL)->movable);
    const GemPtr labelled = generator.generateByType(GemTypes::LABEL_ELEMENT_TYPE);
    EXPECT_TRUE(labelled->isColored() && labelled->hasLabel());
    EXPECT_EQ(generator.generateByType(-1), nullptr);

    EXPECT_EQ(generator.generateByData({.type = GemTypes::HAS_NO_GEM_TYPE}), nullptr);
    const GemPtr stone = generator.generateByData({.type = GemTypes::STONE, .count = 2});
    EXPECT_EQ(stone->startCount(), 2);
    // A count of 0 in the record means no counter, and the gem shows this as -1 in both fields.
    const GemPtr plain = generator.generateByData({.type = 1, .count = 0, .isHasLabel = true});
    EXPECT_TRUE(plain->count() == -1 && plain->startCount() == -1 && plain->hasLabel());
}

TEST(GemModelGenerator, MakesTimerBombsUpToTheirNumber) {
    FieldEditorVO level = levelFromText("R O");
    // Only colour 2 has a chance, and it is the only weight, so a gem of that colour becomes a
    // bomb for certain while there is room for one.
    rules(level).timerBombs = {.chances = {0, 0, 1}, .maxCount = 1, .timer = 7};
    const auto board = filledBoard(level);
    EXPECT_FALSE(board->gemModelGenerator().generateByType(1)->isBomb());
    const GemPtr bomb = board->gemModelGenerator().generateByType(2);
    EXPECT_TRUE(bomb->isBomb() && bomb->timer() == 7);
    // The limit counts bombs on the board, so the bomb has to be placed before it can block the
    // next.
    board->cells()[0]->putGem(bomb);
    EXPECT_FALSE(board->gemModelGenerator().generateByType(2)->isBomb());
    // An activated bomb no longer counts toward the limit, although it still lies in its cell.
    bomb->activated = true;
    EXPECT_TRUE(board->gemModelGenerator().generateByType(2)->isBomb());
}

TEST(GemModelGenerator, FillsOnlyTheTopsOfColumns) {
    const auto board = filledBoard(levelFromText("R O # Y\n"
                                                 "O Y G #\n"
                                                 "Y R B R"));
    std::vector<CellModel*> announced;
    const Listener listener = board->gemModelGenerator().on(
        GameFieldEvent::GAME_FIELD_GEM_ADDED,
        [&](const GameFieldEvent::Added& added) { announced.push_back(added.cell); });
    // Cell 4 has a gem above it, so nothing enters there. Cell 6 lies under a hole and counts as a
    // top.
    EXPECT_EQ(refill(*board, 4), nullptr);
    EXPECT_NE(refill(*board, 0), nullptr);
    EXPECT_NE(refill(*board, 6), nullptr) << "below a hole";
    // Filling does not make gems fall, so this gap is still open after the other two refills.
    EXPECT_EQ(board->cells()[4]->gem(), nullptr);
    EXPECT_THAT(announced, ElementsAre(board->cells()[0], board->cells()[6]));
}

TEST(GemModelGenerator, AnIngredientIsTheLastToEnter) {
    FieldEditorVO level = levelFromText("R^\nO\nY");
    // With this spawn the newest gem is held back as an ingredient and is not announced yet. When
    // the next one enters, the held gem turns into a coloured one and is announced, and the
    // newcomer takes over its role. clearSpawnList() ends the waiting and announces the last,
    // which makes two events.
    level.screens[0].cells[0].spawn = SpawnCellType::SPAWN_COLLECT_FIRST;
    level.screens[0].objectives = {{.type = GemTypes::FIRST_TO_COLLECT, .objectiveCount = 1}};
    rules(level).bowSettings = {{.period = 2, .min = 1}};
    const auto board = filledBoard(level);
    EXPECT_TRUE(refill(*board)->isColored()) << "before the first move";

    recount(*board);
    std::vector<CellModel*> announced;
    const Listener listener = board->gemModelGenerator().on(
        GameFieldEvent::GAME_FIELD_GEM_ADDED,
        [&](const GameFieldEvent::Added& added) { announced.push_back(added.cell); });
    const GemPtr first = refill(*board);
    EXPECT_TRUE(first->isElementToCollect());
    EXPECT_TRUE(announced.empty());
    const GemPtr second = refill(*board);
    EXPECT_TRUE(first->isColored());
    EXPECT_TRUE(second->isElementToCollect());
    EXPECT_EQ(announced.size(), 1u);
    board->gemModelGenerator().clearSpawnList();
    EXPECT_EQ(announced.size(), 2u);
}

TEST(GemModelGenerator, IngredientsComeInTheirTimeWhileAGoalAsksForThem) {
    FieldEditorVO level = levelFromText("R O\n"
                                        "L O");
    level.screens[0].cells[0].spawn = SpawnCellType::SPAWN_GENERATE_COLLECT_GEM_RND;
    level.screens[0].objectives = {{.type = GemTypes::FIRST_TO_COLLECT, .objectiveCount = 3}};
    rules(level).bowSettings = {{.period = 2, .min = 1}, {.period = 2, .min = 1}};
    const auto board = filledBoard(level);
    // With a period of 2, two moves pass without an ingredient and the third brings one, then the
    // count starts over.
    std::vector<bool> came;
    for (int move = 0; move < 6; ++move) {
        recount(*board);
        came.push_back(refill(*board)->isElementToCollect());
        // Settles the ingredient held back in this move, so that it does not change in the next.
        board->gemModelGenerator().clearSpawnList();
    }
    EXPECT_THAT(came, ElementsAre(false, false, true, false, false, true));
    // Now 2 of 3 are collected, and the L on the board is enough for the one still wanted, so no
    // more come however many moves pass.
    board->objectives()[0]->setCurrentCount(2);
    for (int move = 0; move < 6; ++move) {
        recount(*board);
        EXPECT_FALSE(refill(*board)->isElementToCollect()) << "enough are there";
    }
}

TEST(GemModelGenerator, ASpawnOfBallsOpensWhenOneIsDue) {
    FieldEditorVO level = levelFromText("R\nO\nY");
    // The spawn lies in the middle of the column, where a gem could not otherwise enter because
    // cell 0 is filled.
    level.screens[0].cells[1].spawn = SpawnCellType::BALL;
    level.screens[0].objectives = {{.type = GemTypes::BALL, .objectiveCount = 1}};
    // The rule for balls is the fifth entry; the four before it stay empty.
    rules(level).bowSettings = {{}, {}, {}, {}, {.period = 0, .min = 1}};
    const auto board = filledBoard(level);
    recount(*board);
    EXPECT_EQ(refill(*board, 1)->type(), GemTypes::BALL);
    // Moves the ball down to cell 2, so the refill of cell 1 clears another gem. The ball stays on
    // the board, none is due, and the closed spawn leaves the cell empty.
    CellModel::swapGems(*board->cells()[1], *board->cells()[2]);
    recount(*board);
    EXPECT_EQ(refill(*board, 1), nullptr);
}

TEST(GemModelGenerator, LabelsDropWhileTheirGoalLeavesRoom) {
    FieldEditorVO level = levelFromText("R O\n"
                                        "O R");
    level.screens[0].cells[0].spawn = SpawnCellType::LABEL_GEM;
    level.screens[0].objectives = {{.type = GemTypes::LABEL_ELEMENT_TYPE, .objectiveCount = 5}};
    // At least 1 label is wanted at a time, so the first refill after a recount brings it and the
    // next does not. With 5 of 5 collected the goal leaves no room, and even a new recount brings
    // none.
    rules(level).labels = SpawnRule{.period = 3, .min = 1, .max = 5};
    const auto board = filledBoard(level);
    EXPECT_FALSE(refill(*board)->hasLabel()) << "before the first move";
    recount(*board);
    EXPECT_TRUE(refill(*board)->hasLabel());
    EXPECT_FALSE(refill(*board)->hasLabel()) << "one is enough for now";
    board->objectives()[0]->setCurrentCount(5);
    recount(*board);
    EXPECT_FALSE(refill(*board)->hasLabel());
}

TEST(GemModelGenerator, CocoonsComeFromTheirSpawnsOrFromAnyColumn) {
    // With a spawn of its own, a cocoon enters only at cell 1. Without one, the first refill
    // brings it at cell 0, where it stays, so the minimum of 1 is met and cell 1 gets a plain gem.
    for (bool ownSpawn : {true, false}) {
        FieldEditorVO level = levelFromText("R O\n"
                                            "O R");
        if (ownSpawn)
            level.screens[0].cells[1].spawn = SpawnCellType::COCOON_SPAWN;
        // The index of the chance gives the count less one: the weight at index 1 makes cocoons
        // with count 2. A plain gem has -1.
        rules(level).cocoonChances = {0, 1, 0, 0};
        rules(level).cocoons = SpawnRule{.period = 0, .min = 1, .max = 5};
        const auto board = filledBoard(level);
        recount(*board);
        EXPECT_EQ(refill(*board, 0)->type() == GemTypes::COCOON, !ownSpawn);
        recount(*board);
        const GemPtr second = refill(*board, 1);
        EXPECT_EQ(second->type() == GemTypes::COCOON, ownSpawn);
        EXPECT_EQ(second->count(), ownSpawn ? 2 : -1);
    }
}

TEST(GemModelGenerator, OneCocoonMoreThanTheMaximumMayDropWhereNoGoalAsksForThem) {
    FieldEditorVO level = levelFromText("C O\n"
                                        "O R");
    rules(level).cocoonChances = {0, 0, 0, 1};
    // The C in cell 0 already fills the maximum of 1, yet a second cocoon may drop. With a period
    // of 1 it comes on every other turn.
    rules(level).cocoons = SpawnRule{.period = 1, .min = 0, .max = 1};
    const auto board = filledBoard(level);
    std::vector<bool> dropped;
    for (int turn = 0; turn < 4; ++turn) {
        // The recount still sees the cocoon dropped the turn before, as refill() clears it only
        // afterwards.
        recount(*board);
        dropped.push_back(refill(*board, 1)->type() == GemTypes::COCOON);
    }
    EXPECT_EQ(dropped, (std::vector{false, true, false, true})) << "each takes the place of the one before";
}

TEST(GemModelGenerator, TheFirstGemsOfAColorBringTime) {
    FieldEditorVO level = levelFromText("R\nO");
    rules(level).chances = {1, 1};
    // Only colour 0 has a rule, with a minimum of 2. Of 20 gems exactly two carry the bonus, even
    // though each is cleared from the cell before the next one enters.
    rules(level).timeChances = {{.period = 0, .min = 2}};
    const auto board = filledBoard(level);
    int marked = 0;
    for (int i = 0; i < 20; ++i)
        marked += refill(*board)->timeBonus == 3;
    EXPECT_EQ(marked, 2);
}
