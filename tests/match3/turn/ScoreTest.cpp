// What combinations are worth.
#include "match3/actions/CombinationToActionsAdapter.h"
#include "match3/actions/FieldActionsModel.h"
#include "match3/board/level/TextBoard.h"
#include "match3/match/CombinationsModel.h"
#include "match3/turn/GameScoreController.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

using namespace GemCombinationType;

namespace {

class Score : public testing::Test {
protected:
    // A combination of all gems in a drawing.
    struct Combination {
        explicit Combination(int type, const char* gems = "R O Y", std::optional<ExtScoreDataVO> mark = {})
            : board(boardFromText(gems)),
              model(type, board->fieldUtils().getCurrentGemsList(), false, nullptr, std::move(mark)) {}

        // Declared before the model, because members are built in this order and the model takes
        // its gems from the board.
        std::unique_ptr<GameFieldModel> board;
        GemCombinationModel model;
    };

    // Ties the score to the fixture's board, whose cascade events the tests send by hand. The
    // combinations stand on boards of their own.
    Score() { score.initialize(*board); }
    int collect(const GemCombinationModel& combination) {
        // Returns the gain and not the total, so earlier calls in a test do not disturb the
        // numbers.
        const int before = score.currentScore();
        score.collectCombination(combination);
        return score.currentScore() - before;
    }
    int collect(int type) { return collect(Combination(type).model); }

    std::unique_ptr<GameFieldModel> board = boardFromText("R");
    GameScoreController score;
};

}

TEST_F(Score, GrowsWhileACascadeRepeatsItself) {
    EXPECT_EQ(collect(MATCH_3LINE), 30);
    EXPECT_EQ(collect(MATCH_3LINE), 30) << "only in a cascade";
    board->dispatch(BaseGameFieldEvent::CASCADE_BEGIN);
    // A different type goes first, which shows that the following line of three still starts at
    // its plain 30.
    collect(MATCH_T);
    // Inside a cascade, a type that follows itself is worth 10 more each time: 30, 40, 50. Another
    // type starts from its own base, and horizontal and vertical lines of four count as different.
    // Single matches stay at 30.
    const std::pair<int, int> cascade[] = {
        {MATCH_3LINE, 30},   {MATCH_3LINE, 40},   {MATCH_3LINE, 50}, {MATCH_4LINE_H, 60},
        {MATCH_4LINE_V, 60}, {MATCH_4LINE_V, 70}, {MATCH_3LINE, 30}, {MATCH_SINGLE, 30},
        {MATCH_SINGLE, 30},  {MATCH_5LINE, 200},  {MATCH_3LINE, 30},
    };
    for (const auto& [type, points] : cascade)
        EXPECT_EQ(collect(type), points) << getType(type).name;
    board->dispatch(BaseGameFieldEvent::CASCADE_COMPLETE);
    board->dispatch(BaseGameFieldEvent::CASCADE_BEGIN);
    // The last one collected was also a line of three, so without the reset this would be 40.
    EXPECT_EQ(collect(MATCH_3LINE), 30);
}

TEST_F(Score, DependsOnWhatWentAndWhy) {
    const ExtScoreDataVO bow{"1", true, false};
    struct Case {
        const char* what;
        Combination combination;
        int points;
        int unit;
    };
    // The unit is the worth of one gem where gems count singly: two ingredients give 2 * 150 = 300
    // and the red between them nothing. The blast reaches six gems but pays 5 * 10, as the line
    // bomb is left out. The bow likewise pays 3 * 1500 = 4500 for four gems.
    Case cases[] = {
        {"ingredients", Combination(MATCH_SINGLE, "L R L"), 300, 150},
        {"a basket", Combination(MATCH_SINGLE, "17 R"), 50, 0},
        {"a cocoon", Combination(MATCH_SINGLE, "C"), 50, 0},
        {"a colour bomb that was swapped", Combination(MATCH_3LINE, "R*"), 0, 30},
        {"a blast", Combination(ACTIVATE_H_BOMB, "R O Y G| B V"), 50, 10},
        {"the bow, which shows points on bombs but counts none", Combination(MATCH_SINGLE, "R O- Y G", bow),
         4500, 1500},
        {"the mirror", Combination(MATCH_SINGLE, "R O", ExtScoreDataVO{"2", true, false}), 200, 100},
        {"the lamp", Combination(MATCH_SINGLE, "R O", ExtScoreDataVO{"3", true, false}), 0, 0},
        {"a hero", Combination(MATCH_SINGLE, "R O&", ExtScoreDataVO{"2", false, true}), 20, 10},
    };
    for (Case& one : cases) {
        for (const GemPtr& gem : one.combination.model.gems())
            gem->colectedFromBombActivation = true;
        EXPECT_EQ(score.getCombinationScore(one.combination.model), one.unit) << one.what;
        EXPECT_EQ(collect(one.combination.model), one.points) << one.what;
    }
    // The indices 4 and 5 mean the blast and the bow, so a case added before them shifts both.
    EXPECT_EQ(collect(cases[4].combination.model), 0) << "gems count for the first blast that reaches them";
    EXPECT_EQ(cases[5].combination.model.gems()[1]->points, 1500);
}

TEST_F(Score, AddsTheHeroesBonusAndTellsWhatItCounted) {
    score.setBonusPoints(5);
    // Initialised again after the bonus was set, since the fixture had already done it without
    // one.
    score.initialize(*board);
    const GemCombinationModel* told = nullptr;
    const Listener listener =
        score.on(ScoreEvent::CHANGE, [&](const GemCombinationModel* combination) { told = combination; });
    const Combination line(MATCH_3LINE);
    EXPECT_EQ(collect(line.model), 35);
    EXPECT_EQ(told, &line.model);
    // The middle gem of the line shows the whole sum, 30 + 5.
    EXPECT_EQ(line.model.gems()[1]->points, 35);
    EXPECT_EQ(collect(MATCH_L), 125);
    score.dispose();
    EXPECT_EQ(score.currentScore(), 0);
    // Disposing drops the bonus along with the points, so a line is back to 30.
    EXPECT_EQ(collect(MATCH_3LINE), 30);
}

namespace {

// Walks the whole tree, since the points of a blast may sit in actions far below the head.
int pointsIn(const FieldAction& action) {
    int points = action.points;
    for (const FieldAction* next : action.subActions)
        points += pointsIn(*next);
    return points;
}

}

// A special gem that a match leaves goes off in the next one, and has nothing left to show of the first.
TEST_F(Score, WhatIsShownAddsUpToWhatWasWon) {
    const auto field = boardFromText("R R| R R O\n"
                                     "O G  O B O\n"
                                     "G V  B V O");
    // The chosen gem is where the match of four leaves its new special gem, which the drawing
    // after the first round shows as R|.
    field->cells()[1]->gem()->isSelected = true;
    CombinationsModel combinations(*field);
    FieldActionsModel actions;
    const auto playAll = [&] {
        combinations.searchCombinations();
        int shown = 0;
        const int before = score.currentScore();
        for (const auto& combination : combinations.currentCombinations()) {
            // The combination and its blasts are scored before they are turned into actions, and
            // the points in those actions must add up to the gain.
            score.collectCombination(*combination);
            for (const auto& blast : combination->subCombinations())
                score.collectCombination(*blast);
            FieldAction& head =
                CombinationToActionsAdapter(*field, actions.factory()).convertToActionsChain(*combination);
            // Counted before the tree is handed over to be played.
            shown += pointsIn(head);
            actions.enqueueSingleAction(head, [] {});
        }
        combinations.clearCurrentCombinations();
        EXPECT_EQ(shown, score.currentScore() - before);
        return shown;
    };
    // Four reds in the top row give 60, the three O at the right 30, and the old line bomb takes G
    // and V below it for 10 each. The score hears another board, so no cascade raises these.
    EXPECT_EQ(playAll(), 60 + 30 + 2 * 10);
    ASSERT_EQ(toText(*field), ". R| . . .\n"
                              "O .  O B .\n"
                              "G .  B V .");
    // Reds on both sides of the new R| make a line of three. Its column is empty by now, so the
    // blast adds nothing to the 30.
    for (const int place : {0, 2})
        field->cells()[place]->putGem(boardFromText("R")->cells()[0]->gemPtr());
    EXPECT_EQ(playAll(), 30);
}
