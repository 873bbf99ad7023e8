// Films of what can happen on a board. Look at them: they lie beside the test program.
#include "match3/ShownBoard.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/machinery/LongField.h"
#include "match3/mechanics/moves/MoveSearch.h"

#include <nlohmann/json.hpp>

// Brings small boards into a chosen state, sets something off by a swap, a touch or a direct call
// to the view, and films it. Each test has a ShownBoard of its own. Several boards share the upper
// rows given here, in which swapping (0, 2) with (1, 2) sets an R beside the two in row 1. The
// films are for the eye; the expectations add what can be told without looking, often that the
// board waits for a swap again.
static constexpr const char* PLAIN = "G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V\nB Y O G B Y";

TEST(Films, ASwapWithoutAMatch) {
    ShownBoard shown(PLAIN);
    shown.settle();
    shown.swap({0, 0}, {0, 1});
    // No settle() follows, so the gems must be back and the board waiting within these 0.6
    // seconds.
    shown.film("no match", 0.6, 8);
    EXPECT_TRUE(shown.isWaiting());
}

TEST(Films, Start) {
    ShownBoard shown("G^ B^ R^ Y^ O V\nR R G B Y G\nY O B 6 O B\nO G Y$ B$ G V");
    // The board takes swaps at once, so no gem may be hidden.
    for (const CellModel* cell : shown.board->cells()) {
        const auto gem = shown.view->getEntityViewByModel(*cell->gem());
        EXPECT_TRUE(gem && gem->visible() && gem->scaleX() == 1) << cell->position().toString();
    }
    shown.film("start", 0.8, 8);
}

TEST(Films, Hint) {
    ShownBoard shown(PLAIN);
    shown.settle();
    // A gem counts as hinted while its view has an animator, so the board must be at rest first.
    const auto isHinted = [&](const GemPtr& gem) {
        return shown.view->getEntityViewByModel(*gem)->animator() != nullptr;
    };
    const std::vector<GemPtr>& move = shown.board->availableCombination;
    ASSERT_FALSE(move.empty());
    EXPECT_TRUE(std::ranges::none_of(move, isHinted));
    shown.waitUntil([&] { return isHinted(move.front()); }, 5);
    EXPECT_TRUE(std::ranges::all_of(move, isHinted));
    shown.film("hint", 1.6);
}

TEST(Films, Shuffle) {
    // Equal letters in a row stand three apart, and each letter fills only two rows, so no swap
    // can line up three. The board has to shuffle by itself, and the film begins at once to catch
    // it.
    ShownBoard shown("R G B R G B\nG B R G B R\nO Y V O Y V\nY V O Y V O");
    shown.film("shuffle", 1.6);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, BugsAndReeds) {
    ShownBoard shown("G B R Y O V\nR R G& B Y~ G\nY O B G 18 B\nO G& Y B G V\nB Y O G B Y");
    shown.settle();
    shown.swap({0, 2}, {1, 2});
    shown.stage.wait(1);
    shown.film("bugs and reeds", 2.4, 24, 6);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, Platform) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY O B G O B\nO G # # # #\nB Y # # # #");
    // Rows have six cells, so 22 and 23 are (3, 4) and (3, 5). The number 91 ties them to the
    // platform below, only the first is marked as main, and the path names (4, 4), one row down
    // from it.
    for (const int cell : {22, 23}) {
        level.screens[0].cells[cell].type = 91;
        level.screens[0].cells[cell].isMovableMainInGroup = cell == 22;
        level.screens[0].gems[cell] = GemRecord{.type = 2};
    }
    level.platforms = {{.type = 91, .path = {{4, 4}}}};
    ShownBoard shown(level);
    shown.settle();
    shown.swap({0, 2}, {1, 2});
    shown.stage.wait(0.8);
    shown.film("platform", 1.6);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, Window) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V");
    level.screens.front().objectives.front().objectiveCount = 3;
    level.screens.push_back(withGoal("O G Y B G V\n# O O # Y G\n# # B G O B\nO G Y B G V").screens.front());
    // The second screen begins in row 3, so its first row lies on the last row of the first one;
    // both read O G Y B G V.
    level.screens.back().position = {3, 0};
    ShownBoard shown(level);
    shown.settle();
    shown.swap({0, 2}, {1, 2});
    shown.stage.wait(0.8);
    shown.film("window", 1.6);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

// The last level is a train, seen one wagon at a time.
TEST(Films, NightTrain) {
    std::ifstream file("content/levels/44-the-night-train.json");
    const auto level = FieldEditorVO::parse(nlohmann::json::parse(file));
    ASSERT_TRUE(level);
    ShownBoard shown(*level);
    shown.settle();
    // With every goal filled by hand, the next move is enough to finish this part of the train.
    for (const ObjectivePtr& goal : shown.board->objectives())
        goal->setCurrentCount(goal->objectiveCount());
    const Move move = *MoveSearch(*shown.board).first();
    shown.swap(move.from->position(), move.to->position());
    // Waits for the field to leave its first position, so the film starts with the ride and not
    // with the match.
    shown.waitUntil([&] { return shown.board->longField().currentPosition() != CellPosition{}; });
    shown.film("night train", 1.6, 16, 4);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, GravityAndDoors) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V");
    level.hasGravity = true;
    // Columns 0 to 2 fall up and 3 to 5 fall down, in all four rows.
    for (int cell = 0; cell < 24; ++cell)
        level.screens[0].cells[cell].gravity = cell % 6 < 3 ? DirectionType::UP : DirectionType::DOWN;
    for (const int side : {DirectionType::LEFT, DirectionType::RIGHT, DirectionType::DOWN, DirectionType::UP})
        level.doors.push_back({.position = {3, 5}, .direction = side, .color = side / 2});
    ShownBoard shown(level);
    shown.settle();
    shown.swap({0, 2}, {1, 2});
    shown.stage.wait(0.3);
    shown.film("falls up", 0.8, 8);
    shown.settle();
    shown.stage.wait(4);
    shown.film("gravity", 2.4, 8);
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
    for (const FeaturePtr& door : shown.board->cells()[23]->getFeatures())
        door->setActive(false);
    shown.film("doors", 0.4, 8);
}

TEST(Films, Guns) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY O B 42 O B\nO G Y B G V\nB Y O G B Y");
    GemDetails gun{.rotatable = true, .angle = 45, .colors = {{0, 3}, {4, 2}}};
    level.screens[0].gems[15]->details = std::make_shared<GemDetails>(gun);
    ShownBoard shown(level);
    shown.settle();
    shown.film("gun", 0.1, 1, 1);
    const auto model = std::dynamic_pointer_cast<BaseGunGemModel>(shown.board->cells()[15]->gemPtr());
    ASSERT_TRUE(model);
    shown.view->gunShot(*model);
    shown.film("shot", 0.4, 8);
    ASSERT_TRUE(model->targetPositions);
    // The gun stands in cell 15, which is (2, 3). At 45 degrees its line runs up and to the right
    // through (1, 4) and ends in the corner (0, 5); its own cell is no target.
    const std::vector<Point> ahead{shown.view->getCellCenterPoint({1, 4}),
                                   shown.view->getCellCenterPoint({0, 5})};
    EXPECT_EQ(*model->targetPositions, ahead);
}

// It covers the gems on its way with stones.
TEST(Films, WitchGun) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\n44 O B G O B\nO G Y B G V\nB Y O G B Y");
    level.screens[0].gems[12]->details =
        std::make_shared<GemDetails>(GemDetails{.angle = 90, .period = 1, .bullets = {{"stone", 2}}});
    ShownBoard shown(level);
    shown.settle();
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    const CellModel& last = *shown.board->cells()[17];
    // Holding the old gem keeps its address from being used again, so the comparison below cannot
    // take a new gem for it. Cell 17 is the far end of the gun's row, the last one to be covered.
    const GemPtr hidden = last.gemPtr();
    shown.waitUntil([&] { return last.gemPtr() != hidden; });
    shown.film("witch gun", 0.8, 12);
    EXPECT_TRUE(shown.view->getEntityViewByModel(*last.gem()));
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

// A soap bubble round a gem, a picture that goes as a whole, and things that count down before they go.
TEST(Films, LabelsAndTraceries) {
    FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY 17 B G O B\nO G Y B G V\nB Y O G B Y");
    ScreenRecord& screen = level.screens[0];
    // These are (1, 0), (1, 1) and (0, 2), the three R that the swap brings together, so one match
    // reaches all three labels. The tracery parts lie in the first two.
    for (const int cell : {6, 7, 2})
        screen.gems[cell]->isHasLabel = true;
    screen.gems[13]->details = std::make_shared<GemDetails>(GemDetails{.goals = {{0, 1}}});
    for (int part = 0; part < 2; ++part)
        level.cellFeatures.push_back({.type = CellFeatureTypes::TRACERY,
                                      .position = {1, part},
                                      .count = 2,
                                      .group = 1,
                                      .part = part,
                                      .total = 2});
    screen.objectives.push_back({.type = GemTypes::LABEL_ELEMENT_TYPE, .objectiveCount = 99});
    ShownBoard shown(level);
    shown.settle();
    for (const ObjectivePtr& goal : shown.board->objectives())
        goal->viewPointX = 480;
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    shown.stage.wait(0.2);
    shown.film("labels and traceries", 1.6, 24, 6);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, Blast) {
    ShownBoard shown(PLAIN);
    shown.settle();
    bool isOver = false;
    // Only the view is asked, without a turn; the callback must come before the one second of film
    // is over.
    shown.view->showBombBlast(shown.board->cells()[8]->gemPtr(), [&] { isOver = true; });
    shown.film("blast", 1);
    EXPECT_TRUE(isOver);
}

TEST(Films, Chain) {
    ShownBoard shown("G B R Y O V\nR R G B Y G\nY O B R O B\nO G Y B R V\nB Y O G B Y");
    shown.settle();
    shown.board->cells()[0]->gem()->setSubType(GemSubType::CHAIN_AROUND_BOMB);
    shown.view->gemChanged(shown.board->cells()[0]->gemPtr());
    shown.stage->touch(0, TouchPhase::BEGAN, shown.middle({0, 0}));
    shown.stage.wait(0.2);
    // The finger goes down column 0, one to the right and then diagonally up to the third R. The
    // columns 0, 1 and 2 give each film a name of its own.
    for (const CellPosition cell : {CellPosition{1, 0}, {1, 1}, {0, 2}}) {
        shown.stage->touch(0, TouchPhase::MOVED, shown.middle(cell));
        shown.film("chain " + std::to_string(cell.column), 0.3, 4);
    }
    EXPECT_GT(shown.view->entitisLayer().count(), 30u) << "other colours are veiled";
    // Held from here on, since the gem is collected once the touch ends and its cell would then
    // lead to another one.
    const auto link = shown.view->getEntityViewByModel(*shown.board->cells()[2]->gem());
    EXPECT_TRUE(link->highlight);
    shown.stage->touch(0, TouchPhase::ENDED, shown.middle({0, 2}));
    EXPECT_FALSE(link->gem()->isShouldAnimateForCollect) << "while it is drawn in";
    shown.film("chain", 1.6);
    EXPECT_FALSE(link->highlight);
    shown.settle();
    // Five rows of six: the veils are gone and each cell has one picture again.
    EXPECT_EQ(shown.view->entitisLayer().count(), 30u);
    EXPECT_GE(shown.board->objectives()[0]->currentCount(), 3);
    EXPECT_TRUE(shown.isWaiting()) << toText(*shown.board);
}

TEST(Films, EveryPicture) {
    ShownBoard shown(withGoal("R- O| Y+ Gx Bo V@ R!\n"
                              "O* Y% G& S1 S3 P1 P3\n"
                              "17 18 22 26 42 44 C2\n"
                              "6 7 8 9 10 R~ O=\n"
                              "51 52 53 36 # V== G===\n"
                              "R G B Y O V R"),
                     1, false);
    shown.stage.wait(1);
    shown.film("everything", 0.1, 1, 1);
    for (const CellModel* cell : shown.board->cells()) {
        // A cell without a gem passes. For the others a view alone is not enough: without width it
        // would show nothing.
        const auto gem = cell->gem() ? shown.view->getEntityViewByModel(*cell->gem()) : nullptr;
        EXPECT_TRUE(!cell->gem() || (gem && gem->bounds().width > 0)) << cell->position().toString();
    }
}
