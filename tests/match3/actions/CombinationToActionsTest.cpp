// What a combination becomes: a tree of actions, and a board without the gems that went.
#include "match3/actions/CombinationToActionsAdapter.h"
#include "match3/actions/FieldActionsModel.h"
#include "match3/board/level/TextBoard.h"
#include "match3/match/CombinationsModel.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <nlohmann/json.hpp>

namespace {

// "MATCH(DROP 02, DROP 01)", with rows and columns.
std::string draw(const FieldAction& action) {
    // Cutting this out keeps the expected trees short: DROP_FIELD_ELEMENT becomes DROP.
    constexpr std::string_view OFTEN = "_FIELD_ELEMENT";
    std::string text = FieldActionType::getName(action.actionType);
    if (const size_t place = text.find(OFTEN); place != std::string::npos)
        text.erase(place, OFTEN.size());
    // Row and column follow each other without a separator, which is clear only while both are
    // below 10. An action without a cell, such as MATCH, shows its name alone.
    if (const CellModel* cell = action.cell.cell)
        text += " " + std::to_string(cell->row()) + std::to_string(cell->column());
    std::string children;
    // Children are written in the order of subActions, so an expected text fixes their order as
    // well.
    for (const FieldAction* child : action.subActions)
        children += (children.empty() ? "" : ", ") + draw(*child);
    return children.empty() ? text : text + "(" + children + ")";
}

// The trees of all combinations, one a line. They are applied to the board.
std::string play(GameFieldModel& board, CombinationsModel& combinations) {
    FieldActionsModel actions;
    std::string trees;
    for (const auto& combination : combinations.currentCombinations()) {
        CombinationToActionsAdapter adapter(board, actions.factory());
        FieldAction& head = adapter.convertToActionsChain(*combination);
        // The tree must be drawn before it is enqueued. No player is set, so nothing holds the
        // actions back, and they return to the factory, as the check for zero after the loop
        // confirms; head must not be read any more by then.
        trees += (trees.empty() ? "" : "\n") + draw(head);
        actions.enqueueSingleAction(head, [] {});
    }
    EXPECT_EQ(actions.factory().actionsInUse(), 0);
    return trees;
}

}

TEST(CombinationToActions, ShowsWhatHappensToEachGem) {
    const auto nothing = [](GameFieldModel&, CombinationsModel&) {};
    // Marks a gem as the one the player moved, which matters where a bomb stands in the line that
    // makes a new one.
    const auto select = [](int place) {
        return [place](GameFieldModel& board, CombinationsModel&) {
            board.cells()[place]->gem()->isSelected = true;
        };
    };
    // Makes a combination of a single gem, so that a bomb can go off without standing in a line.
    const auto setOff = [](int place) {
        return [place](GameFieldModel& board, CombinationsModel& combinations) {
            combinations.generateMatchCombination(GemCombinationType::MATCH_3LINE,
                                                  {board.cells()[place]->gemPtr()});
        };
    };
    struct Case {
        const char* what;
        const char* board;
        std::function<void(GameFieldModel&, CombinationsModel&)> prepare;
        const char* actions;
        const char* after;
    };
    // Each case gives a board, what is done to it before the search, the expected trees and the
    // board that is left. In "R R R R" all four gems drop beneath MATCH_TRANSFORM 01, and REPLACE
    // 01 then puts the bomb there, which leaves ". R| . .". Nothing refills these boards, so
    // emptied cells stay ".".
    const Case cases[] = {
        {"a line", "R R R O", nothing, "MATCH(DROP 02, DROP 01, DROP 00)", ". . . O"},
        {"a goal", "Y Y Y O", nothing, "MATCH(COLLECT 02, COLLECT 01, COLLECT 00)", ". . . O"},
        {"labels", "V V V O", nothing, "MATCH(DROP 02(COLLECT 02), DROP 01(COLLECT 01), DROP 00(COLLECT 00))",
         ". . . O"},
        {"four make a bomb", "R R R R", nothing,
         "MATCH(MATCH_TRANSFORM 01(DROP 03, DROP 02, DROP 01, DROP 00, REPLACE 01))", ". R| . ."},
        {"a bomb goes off in its place", "R R| R\nO G O", nothing,
         "MATCH(DROP 02, ACTIVATE_V_BOMB 01(DROP 11, DROP 01), DROP 00)", ". . .\nO . O"},
        {"the swapped bomb goes off and becomes another", "R R| R R\nO G O B", select(1),
         "MATCH(ACTIVATE_V_BOMB 01(DROP 11), DROP 01, "
         "MATCH_TRANSFORM 01(DROP 03, DROP 02, DROP 00, REPLACE 01))",
         ". R| . .\nO .  O B"},
        {"layers", "R R R\nP2 S2 P1", nothing,
         "MATCH(DROP 02, DROP 01, DROP 00)\nMATCH(DROP_GRADATION 10)\nMATCH(DOWNGRADE 11)\nMATCH(HIDE 12)",
         ".  .  .\nP1 S1 ."},
        {"a reed covers its gem", "R R R\nO~ G Y", nothing,
         "MATCH(DROP 02, DROP 01, DROP 00)\nMATCH(DROP_CELL_FEATURE 10)", ". . .\nO G Y"},
        {"a grid too", "R R== R", nothing, "MATCH(DROP 02, DROP 00, DOWNGRADE_CELL_FEATURE 01)", ". R= ."},
        {"a butterfly grows", "51 51 51 O", nothing,
         "MATCH(MATCH_TRANSFORM 01(DROP 02, DROP 01, DROP 00, REPLACE 01))", ". 52 . O"},
        {"a painter bomb", "R% O G B", setOff(0),
         "MATCH(ACTIVATE_PAINTER_BOMB 00(COLORIZE 02, COLORIZE 03, COLORIZE 01, DROP 00))", ". Y Y Y"},
        {"a colour bomb", "R* O G O", setOff(0), "MATCH(ACTIVATE_COLOR_BOMB 00(DROP 02, DROP 00))",
         ". O . O"},
        {"a super bomb stays for its second blast", "R@ O R\nG B V", setOff(0),
         "MATCH(ACTIVATE_BIG_AROUND_BOMB 00(DROP 01, DROP 02, DROP 10, DROP 11, DROP 12(COLLECT 12)))",
         "R@ . .\n.  . ."},
    };
    for (const Case& one : cases) {
        FieldEditorVO level = levelFromText(one.board);
        // The goals and labels must be in the level before the board is made from it. With them, Y
        // gems are collected instead of dropped, and labelled gems drop with a COLLECT beneath.
        // Nine is more than any case takes, so no goal is fulfilled midway.
        level.screens.front().objectives = {{.type = 2, .objectiveCount = 9},
                                            {.type = 36, .objectiveCount = 9}};
        for (auto& gem : level.screens.front().gems)
            gem->isHasLabel = gem->type == 5;
        const auto board = boardFromLevel(level);
        CombinationsModel combinations(*board);
        // What a case sets up comes before the search, since a selected gem has to be known by the
        // time the combinations are found.
        one.prepare(*board, combinations);
        combinations.searchCombinations();
        EXPECT_EQ(play(*board, combinations), one.actions) << one.what;
        EXPECT_EQ(toText(*board), one.after) << one.what;
        // Whatever gem remains must carry no trace of the actions: a colour reserved for it has to
        // be given back, and its count may not fall below -1. Empty cells are passed over.
        for (const CellModel* cell : board->cells())
            EXPECT_TRUE(!cell->gem() || (cell->gem()->reservedColor() == GemTypes::HAS_NO_COLOR &&
                                         cell->gem()->count() >= -1))
                << one.what;
    }
}

TEST(FieldAction, DescribesItselfForLogs) {
    const auto board = boardFromText("R O");
    FieldActionFactory factory;
    FieldAction& match = factory.receive(FieldActionType::MATCH);
    FieldAction& drop = factory.receive(FieldActionType::DROP_FIELD_ELEMENT);
    drop.cell = {board->cells()[1], board->cells()[1]->gemPtr(), nullptr};
    // The same cell stands here twice to show how several are joined, with a comma between them.
    match.triggerCells = {drop.cell, drop.cell};
    match.subActions = {&drop};
    const std::string gem = board->cells()[1]->gem()->toString();
    // Only what an action has is written: the match has no cell of its own and so no
    // "cellSnapshot", and the drop has no "triggerCells".
    EXPECT_EQ(match.toString(), R"({"actionType":"MATCH","triggerCells":")" + gem + "," + gem +
                                    R"(","subActions":[{"actionType":"DROP_FIELD_ELEMENT","cellSnapshot":")" +
                                    gem + R"("}]})");
    EXPECT_STREQ(FieldActionType::getName(FieldActionType::ACTIVATE_AROUND_BOMB), "ACTIVATE_BIG_CROSS_BOMB");
    // The type decides the keys: for a transformation, the trigger cells are written as
    // "transformFromCells" and the action's own cell as "transformToCell".
    match.actionType = FieldActionType::MATCH_TRANSFORM;
    match.cell = drop.cell;
    EXPECT_EQ(match.toJSON()["transformFromCells"], gem + "," + gem);
    EXPECT_EQ(match.toJSON()["transformToCell"], gem);
    // Gives back the match together with the drop beneath it, so neither reference may be used
    // afterwards. The action received next must come out blank, with no cells or children left
    // from an earlier use.
    factory.recycleTree(match);
    EXPECT_EQ(factory.receive(FieldActionType::HIDE_FIELD_ELEMENT).toString(),
              R"({"actionType":"HIDE_FIELD_ELEMENT"})");
}

TEST(FieldActionsModel, EndsAVisibleCascadeWithoutLosingAGem) {
    const auto board = boardFromText("R R R R");
    CombinationsModel combinations(*board);
    combinations.searchCombinations();
    FieldActionsModel actions;
    struct : IFieldActionsPlayer {
        // Keeps the callback instead of calling it, so that the test decides when each tree has
        // been shown to its end.
        void play(FieldAction&, std::function<void()> released) override { trees.push_back(released); }
        void stop() override {}
        std::vector<std::function<void()>> trees;
    } player;
    actions.setPlayer(&player);
    // A reference, not a copy, so that the tree enqueued later can be reached as shown[2].
    const auto& shown = player.trees;
    CombinationToActionsAdapter adapter(*board, actions.factory());
    int released = 0;
    int completed = 0;
    const Listener listener = actions.on(FieldActionsModel::COMPLETE, [&] { ++completed; });
    for (int i = 0; i < 2; ++i)
        actions.enqueueSingleAction(actions.factory().receive(FieldActionType::MATCH), [&] { ++released; });
    // The second tree ends before the first, and COMPLETE has to wait until none is left, so it
    // comes once, after shown[0].
    shown[1]();
    EXPECT_EQ(completed, 0);
    shown[0]();
    EXPECT_EQ(released, 2);
    EXPECT_EQ(completed, 1);

    actions.enqueueSingleAction(adapter.convertToActionsChain(*combinations.currentCombinations()[0]),
                                [&] { ++released; });
    // The four gems leave the board at once, while the bomb they make still waits for the tree to
    // be shown.
    EXPECT_EQ(toText(*board), ". . . .");
    // Ending the cascade early must still carry out what was waiting, so the bomb appears at 01
    // although its tree was never released.
    actions.reset();
    EXPECT_EQ(toText(*board), ". R| . .");
    // A player may call back late, after the reset. That call must change nothing, so the third
    // tree's callback isn't counted and released stays at 2.
    shown[2]();
    EXPECT_EQ(released, 2) << "what was ended comes back no more";
}

TEST(FieldActionTypes, TwoKindsOfBombShareOneName) {
    // The text doesn't follow the constant's own name, so whoever looks for this bomb in a log has
    // to search for ACTIVATE_BIG_CROSS_BOMB.
    EXPECT_EQ(FieldActionType::toString(FieldActionType::ACTIVATE_AROUND_BOMB),
              "name:ACTIVATE_BIG_CROSS_BOMB");
}
