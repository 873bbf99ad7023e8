// What a search finds, what it leaves of the board, and what counts toward the goals.
#include "TakeAway.h"
#include "match3/board/Logged.h"

#include <gtest/gtest.h>

namespace {

// A board, the combinations expected on it and what is left afterwards. The types are written as
// types() prints them: numbers in the order found, with blasts in brackets, or an empty text if
// nothing matches.
struct Case {
    const char* board;
    const char* types;
    const char* left;
};

// The expected board is parsed and printed again before it is compared, so spacing in the literals
// does not matter. The failure message shows the board the case began with.
void check(const Case& one) {
    const auto board = boardFromText(one.board);
    CombinationsModel combinations(*board);
    EXPECT_EQ(searchOnce(*board, combinations), one.types) << one.board;
    EXPECT_EQ(toText(*board), toText(*boardFromText(one.left))) << one.board;
}

// Adds a goal for 100 things, more than these boards hold, so that it does not fill up by
// accident. The list is a copy, so it has to be handed back to the board; the returned pointer is
// the goal the board now uses.
ObjectivePtr addGoal(GameFieldModel& board, int type, int kind = LevelObjectiveTypes::ENTITY_TYPE) {
    ObjectiveRecord record;
    record.type = type;
    record.objectiveType = kind;
    record.objectiveCount = 100;
    auto goals = board.objectives();
    goals.push_back(std::make_shared<LevelObjectiveVO>(record));
    board.setObjectives(goals);
    return goals.back();
}

}

TEST(Search, FindsEveryShapeOnce) {
    // Types 3 and 4 are lines of four across and down, 8 is a line of five, 7 a corner and 6 a
    // crossing. Gems that the shape does not need stay: the sixth R beside a line of five, or the
    // fourth R when a corner takes the first three of its row. Butterflies match too, and three 51
    // leave a 52 in the middle.
    const Case cases[] = {
        {"R R O R", "", "R R O R"},
        {"O R R R", "2", "O . . ."},
        {"R R R R", "3", ". R| . ."},
        {"R\nR\nR\nR", "4", ".\nR-\n.\n."},
        {"R R R R R", "8", ". . R@ . ."},
        {"R R R R R R", "8", ". . R@ . . R"},
        // Corners.
        {"R O G\nR G O\nR R R", "7", ". O G\n. G O\nR+ . ."},
        {"O G R\nG O R\nR R R", "7", "O G .\nG O .\n. . R+"},
        {"R R R\nO G R\nG O R", "7", ". . R+\nO G .\nG O ."},
        {"R R R\nR O G\nR G O", "7", "R+ . .\n. O G\n. G O"},
        // Crossings.
        {"R R R\nO R G\nG R O", "6", ". Rx .\nO . G\nG . O"},
        {"R O G\nR R R\nR G O", "6", ". O G\nRx . .\n. G O"},
        {"O R G\nG R O\nR R R", "6", "O . G\nG . O\n. Rx ."},
        {"O G R\nR R R\nG O R", "6", "O G .\n. . Rx\nG O ."},
        // The finer shape takes the gems that both need.
        {"R R R R R\nO G R O G\nG O R G O", "8", ". . R@ . .\nO G R O G\nG O R G O"},
        {"R R R R\nO G R O\nG O R G", "7", ". . R+ R\nO G . O\nG O . G"},
        {"51 51 51", "2", ". 52 ."},
        // What cannot match.
        {"R R~ R", "", "R R~ R"},
        {"S S S", "", "S S S"},
        {"L L L", "", "L L L"},
    };
    for (const Case& one : cases)
        check(one);
}

TEST(Search, TheSwappedGemBecomesTheSpecialOne) {
    const auto board = boardFromText("R R R R");
    // Without a selected gem the special one appears in the second cell of such a line, as in the
    // case above. The selection moves it to the last cell, where the player's gem lies.
    board->cells()[3]->gem()->isSelected = true;
    CombinationsModel combinations(*board);
    searchOnce(*board, combinations);
    EXPECT_EQ(toText(*board), ". . . R|");
}

TEST(Search, ClosedDoorsPartALine) {
    FieldEditorVO level = levelFromText("R R R R R\n"
                                        "O G O G O");
    // The door between columns 1 and 2 splits five reds into two and three. Two are too short for
    // a match, so the find is a plain line of three, type 2, and not type 8.
    level.doors.push_back({.position = {0, 1}, .direction = DirectionType::RIGHT});
    const auto board = boardFromLevel(level);
    CombinationsModel combinations(*board);
    EXPECT_EQ(searchOnce(*board, combinations), "2");
    EXPECT_EQ(toText(*board), "R R . . .\nO G O G O");
}

TEST(Search, SpecialGemsGoOffInTurn) {
    // Brackets nest when one blast sets off another. In the second board the line sets off the row
    // blast 10, which reaches V| and sets off the column blast 9, so the result is 2(10(9)). A
    // thing that loses one of several layers appears as a single find of its own: S2 and C3 give
    // the two trailing 1s.
    const Case cases[] = {
        {"R- R R O G", "2(10)", ". . . . ."},
        {"O G O G\nR R- R V|\nG O G O", "2(10(9))", "O G O .\n. . . .\nG O G ."},
        // One that makes a special gem goes off too, and its place is taken.
        {"R- R R R O", "3(10)", ". R| . . ."},
        // Layers and lives take one hit; ingredients, guns and what only neighbours clear stay.
        {"R- R R O S2 C3 L 42 17 O", "2(10) 1 1", ". . . . S1 C2 L 42 17 ."},
        {"R- R R O= O~ O==", "2(10)", ". . . O O O="},
        // Reeds and grids shield the bomb under them.
        {"R- R R V|~ V|= O", "2(10)", ". . . V| V| ."},
    };
    for (const Case& one : cases)
        check(one);
}

TEST(Search, ABigBombGoesOffTwice) {
    const auto board = boardFromText("O G O G O\n"
                                     "R R R@ G O\n"
                                     "O G O G O");
    // The first blast, 14, clears the other fourteen cells but leaves the bomb in place for its
    // second turn.
    CombinationsModel combinations(*board);
    EXPECT_EQ(searchOnce(*board, combinations), "2(14)");
    EXPECT_EQ(toText(*board), ". . .  . .\n. . R@ . .\n. . .  . .");

    // What fell around it meanwhile goes with it.
    for (int cell : {0, 6, 14})
        board->cells()[cell]->putGem(boardFromText("O")->cells()[0]->gemPtr());
    // The waiting bomb is reported before the next search. That search needs no line: it finds the
    // bomb alone, type 1, with its second blast. Afterwards nothing is waiting any more.
    EXPECT_TRUE(combinations.checkForPhaseActivated());
    EXPECT_EQ(searchOnce(*board, combinations), "1(14)");
    EXPECT_EQ(toText(*board), ". . . . .\n. . . . .\n. . . . .");
    EXPECT_FALSE(combinations.checkForPhaseActivated());
}

TEST(Search, HitsWhatLiesBesideAMatch) {
    // Each neighbour that is hit adds a single find. In the first board these are S2, which
    // becomes S1, S1, which goes, and the reed, which goes while its O stays. In the last board
    // nothing beside the line reacts, so the line stands alone.
    const Case cases[] = {
        {"R R R\nS2 S1 O~", "2 1 1 1", ". . .\nS1 . O"},
        {"R R R\nP2 C1 G", "2 1 1", ". . .\nP1 . G"},
        {"R R R\n42 L G", "2", ". . .\n42 L G"},
    };
    for (const Case& one : cases)
        check(one);
}

TEST(Search, OneMatchTakesOneLayer) {
    const auto board = boardFromText("R R R\n"
                                     "S3== O O");
    // The reed is added by hand with two layers, on the cell below the middle of the line.
    FeaturePtr reed = CellFeatureModel::create(CellFeatureTypes::REED_FEATURE_ELEMENT, 2);
    board->cells()[4]->addFeature(reed);
    CombinationsModel combinations(*board);
    EXPECT_EQ(searchOnce(*board, combinations), "2 1 1");
    EXPECT_EQ(reed->count(), 1);
    // The second search shows that a hit is not applied again: with no new match on the board,
    // both the reed and the grid keep their one remaining layer.
    EXPECT_EQ(searchOnce(*board, combinations), "") << "the hit is over";
    EXPECT_EQ(reed->count(), 1);
    EXPECT_EQ(board->cells()[3]->getFeatures()[0]->count(), 1);
}

TEST(Search, CollectsIngredientsAtTheExit) {
    // The ingredient has to stand on the exit: the first L is not on one and stays, and so does
    // the R, which is on an exit but is no ingredient.
    check({"L L$ R$", "1", "L . R"});
}

TEST(Search, CollectsAFullBasket) {
    FieldEditorVO level = levelFromText("R R R\n"
                                        "O 17 O");
    auto details = std::make_shared<GemDetails>();
    // The basket needs two reds. Three reds lie above it, but a match gives it just one, from the
    // cell right over it, so it takes two matches to fill.
    details->goals = {{0, 2}};
    level.screens[0].gems[4]->details = details;
    const auto board = boardFromLevel(level);
    CombinationsModel combinations(*board);
    EXPECT_EQ(searchOnce(*board, combinations), "2");
    for (int column = 0; column < 3; ++column)
        board->cells()[column]->putGem(boardFromText("R")->cells()[0]->gemPtr());
    // The second match brings the need from 1 to 0, and the full basket is collected in the same
    // search, as the extra 1.
    EXPECT_EQ(searchOnce(*board, combinations), "2 1");
    EXPECT_EQ(toText(*board), ". . .\nO . O");
}

TEST(Search, CountsTowardTheGoals) {
    const auto board = boardFromText("R R R R-\n"
                                     "P3 O= V R");
    const ObjectivePtr red = addGoal(*board, 0);
    const ObjectivePtr patch = addGoal(*board, GemTypes::PATCH);
    const ObjectivePtr grid =
        addGoal(*board, CellFeatureTypes::GRID_FEATURE_ELEMENT, LevelObjectiveTypes::CELL_FEATURE_TYPE);
    // The label has to be on the gem before the search. The gem then counts twice, once as a red
    // and once for its label.
    board->cells()[0]->gem()->appendLabel();
    const ObjectivePtr label = addGoal(*board, GemTypes::LABEL_ELEMENT_TYPE);
    CombinationsModel combinations(*board);
    searchOnce(*board, combinations);
    // All four gems of the line count, including the one that sets off its blast. The patch counts
    // for one layer of its three, while the grid beside the line adds nothing.
    EXPECT_EQ(red->currentCount(), 4);
    EXPECT_EQ(patch->currentCount(), 1);
    EXPECT_EQ(label->currentCount(), 1);
    EXPECT_EQ(grid->currentCount(), 0);
}

TEST(Search, ARepeatedGoalFillsStageByStage) {
    const auto board = boardFromText("R R R");
    const ObjectivePtr first = addGoal(*board, 0);
    const ObjectivePtr second = addGoal(*board, 0);
    // Both goals want red. The first takes two of the three gems and is full, so the third goes to
    // the second goal.
    first->setObjectiveCount(2);
    CombinationsModel combinations(*board);
    searchOnce(*board, combinations);
    EXPECT_EQ(first->currentCount(), 2);
    EXPECT_EQ(second->currentCount(), 1);
}

TEST(Search, NumbersTheFindsOfACascade) {
    const auto board = boardFromText("R R R\n"
                                     "O G O\n"
                                     "B B B");
    CombinationsModel combinations(*board);
    combinations.searchCombinations();
    // Two lines found in one search get the numbers 1 and 2. Clearing the finds does not reset the
    // numbering, so the next search goes on with 3.
    EXPECT_EQ(combinations.currentCombinations()[1]->cascadeIteration, 2);
    combinations.clearCurrentCombinations();
    // Clearing drops the finds but takes no gem away, so the same lines are found again.
    EXPECT_TRUE(combinations.searchCombinations()) << "the board was not played";
    EXPECT_EQ(combinations.currentCombinations()[0]->cascadeIteration, 3);
}

TEST(Search, AProbeChangesNothing) {
    const auto board = boardFromText("R- R O R\n"
                                     "O G R O");
    CombinationsModel combinations(*board);
    EXPECT_FALSE(combinations.hasMatch());
    // Swapping cells 2 and 6 brings the lower R between the others, while cells 0 and 4 give no
    // line. The empty firstMatch that follows shows that the trial swap was taken back.
    EXPECT_TRUE(combinations.hasMatchAfterSwap(*board->cells()[2], *board->cells()[6]));
    EXPECT_FALSE(combinations.hasMatchAfterSwap(*board->cells()[0], *board->cells()[4]));
    EXPECT_TRUE(combinations.firstMatch().empty());
    CellModel::swapGems(*board->cells()[2], *board->cells()[6]);
    EXPECT_EQ(combinations.firstMatch().size(), 3u) << "a line of four shows as one of three";
    // The search marks gems as reserved when it finds them. A probe must not, or a later search
    // would pass them over.
    EXPECT_FALSE(board->cells()[0]->gem()->combinationReserved);
}

TEST(Search, HasNoNameForABlast) {
    const auto board = boardFromText("R R- R2 G");
    const Logged log(*board);
    CombinationsModel combinations(*board);
    ASSERT_TRUE(combinations.searchCombinations());
    const GemCombinationModel& line = *combinations.currentCombinations().front();
    EXPECT_EQ(line.gems().size(), 2u);

    const std::string text = line.toString(board->context());
    EXPECT_TRUE(text.starts_with("[GemCombination:MATCH_3LINE_2 ")) << text;
    // Type 10 has no entry in the table of names, so the text falls back to its number and one
    // line goes to the log. The lookup still gives a usable text.
    EXPECT_NE(text.find("subCombinations:[GemCombination:NO_COMBINATION_10 "), std::string::npos) << text;
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_TRUE(log.lines[0].ends_with("getType() : no combination registered to this type : 10"));
}

TEST(Search, TheLastHitOnATraceryTakesTheWholePictureAndCountsOnce) {
    FieldEditorVO level = levelFromText("R R R G\n"
                                        "O O O Y");
    const auto lay = [&](CellPosition place, int group, int layers, int total) {
        level.cellFeatures.push_back({.type = CellFeatureTypes::TRACERY,
                                      .position = place,
                                      .count = layers,
                                      .group = group,
                                      .total = total});
    };
    // Group 1 has three pieces, and the match covers just the one at {0, 0}. The piece of group 2
    // lies under the same match.
    lay({0, 0}, 1, 2, 2);
    lay({1, 0}, 1, 2, 2);
    lay({0, 3}, 1, 1, 2);
    lay({0, 1}, 2, 3, 1);
    const auto board = boardFromLevel(level);
    const ObjectivePtr goal =
        addGoal(*board, CellFeatureTypes::TRACERY, LevelObjectiveTypes::CELL_FEATURE_TYPE);
    CombinationsModel combinations(*board);
    searchOnce(*board, combinations);
    // The pieces of group 1 outside the line go as well, and the goal gets 1, not 3. Group 2
    // merely drops from 3 layers to 2.
    EXPECT_EQ(goal->currentCount(), 1);
    const std::vector<FeaturePtr> left = board->fieldUtils().getCellFeatures(CellFeatureTypes::TRACERY);
    ASSERT_EQ(left.size(), 1u) << "the other picture stays";
    EXPECT_EQ(left[0]->count(), 2);
}

TEST(Search, OneMatchBesideAGridTakesOneLayerWhateverLiesUnderIt) {
    for (const char* covered : {"42", "S2", "P2", "17", "Y"}) {
        FieldEditorVO level = levelFromText("R R R\n" + std::string("G ") + covered + " O");
        level.cellFeatures = {
            {.type = CellFeatureTypes::GRID_FEATURE_ELEMENT, .position = {1, 1}, .count = 3}};
        const auto board = boardFromLevel(level);
        CombinationsModel combinations(*board);
        // The line is gone after the first search, so the three others must not take more. At
        // least 2 of 3 layers have to be left, whatever the grid covers.
        for (int search = 0; search < 4; ++search)
            searchOnce(*board, combinations);
        const CellFeatureModel* grid =
            board->cells()[4]->getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT);
        ASSERT_TRUE(grid) << covered;
        EXPECT_GE(grid->count(), 2) << covered;
    }
}

TEST(Search, AGemThatCannotBecomeSpecialPassesThatOn) {
    struct Case {
        const char* board;
        int heir;
    };
    // The gem in cell 1 is selected and would be the first choice. With a second layer or a grid
    // it cannot change, and cell 2 inherits; if it is already a big bomb, cell 0 does.
    for (const Case& one : {Case{"R R2 R R", 2}, Case{"R R== R R", 2}, Case{"R R@ R R", 0}}) {
        const auto board = boardFromText(one.board);
        board->cells()[1]->gem()->isSelected = true;
        CombinationsModel combinations(*board);
        combinations.searchCombinations();
        EXPECT_EQ(board->cells()[one.heir]->gem()->subType(), GemSubType::V_BOMB) << one.board;
        EXPECT_NE(board->cells()[1]->gem()->subType(), GemSubType::V_BOMB) << one.board;
    }
}

TEST(Search, ABoardMayHaveRewardsOfItsOwn) {
    // The position in the table is the combination type: the fourth entry, index 3, sets what a
    // line of four leaves. The check before it shows the usual reward on a board with its own
    // context.
    static constexpr GemCombinationType::Record GENEROUS[] = {
        {"NONE", 0}, {"ONE", 0}, {"THREE", 0}, {"FOUR", GemSubType::CROSS_BOMB}};
    check({"R R R R", "3", ". R| . ."});
    const auto board = boardFromText("R R R R");
    board->context().combinationTypes.setup(GENEROUS);
    CombinationsModel combinations(*board);
    combinations.searchCombinations();
    EXPECT_EQ(board->cells()[1]->gem()->subType(), GemSubType::CROSS_BOMB);
}

TEST(Search, TheSummaryHoldsTheBlastsOfAGemThatWasHitByItself) {
    const auto board = boardFromText("R- G O");
    CombinationsModel combinations(*board);
    combinations.generateMatchCombination(GemCombinationType::MATCH_SINGLE, {board->cells()[0]->gemPtr()});
    // The single hit and the row blast it sets off make 2 in total, but just the hit counts as a
    // match.
    EXPECT_EQ(combinations.combinationsInfo().totalCombinationsCount, 2);
    EXPECT_EQ(combinations.combinationsInfo().matchCombinationsCount, 1);
}

TEST(Search, AFinishedPizzaLeavesWholeAndCountsOnce) {
    FieldEditorVO level = levelFromText("R  R  R\n"
                                        "50 50 G\n"
                                        "50 50 O");
    std::vector<ColorCount> sides(8);
    // Only the first two sides still need a red; the other six are zero and therefore done.
    sides[0] = sides[1] = {0, 1};
    int part = 0;
    // The parts are numbered clockwise from the top left, so cells 7 and 6 come in that order.
    // Sides 0 and 1 then face the reds above, and one match fills both.
    for (const int cell : {3, 4, 7, 6})
        level.screens[0].gems[cell]->details =
            std::make_shared<GemDetails>(GemDetails{.goals = sides, .part = part++});
    const auto board = boardFromLevel(level);
    const ObjectivePtr goal = addGoal(*board, GemTypes::PIZZA);
    CombinationsModel combinations(*board);
    searchOnce(*board, combinations);
    EXPECT_EQ(toText(*board), ". . .\n. . G\n. . O");
    // Four gems leave the board, but they are one pizza and count once.
    EXPECT_EQ(goal->currentCount(), 1);
}
