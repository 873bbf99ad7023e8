// One cascade of each kind, as rows of pictures to look at.
#include "match3/ShownBoard.h"

#include "match3/board/level/LevelObjectiveVO.h"

// Builds a seven by seven board for each listed cascade, makes the same swap on it and films what
// follows. levelOf() lays out a plain pattern and puts the cells of the Cascade over it; the
// parameterised test then settles the board, swaps, films and settles again. The films are for the
// eye: the test itself only asks that the swap is taken and that there is a swap command at the
// end.
struct Cascade {
    const char* name;
    std::map<std::pair<int, int>, std::string> cells; // what differs from the plain board
    int goal = -1;
    double seconds = 1.6;
};

// No two neighbours are alike; the swap of (2, 3) with the gem below makes a line of three or more.
static FieldEditorVO levelOf(const Cascade& cascade) {
    std::string rows;
    for (int row = 0; row < 7; ++row)
        for (int column = 0; column < 7; ++column) {
            const auto cell = cascade.cells.find({row, column});
            rows +=
                cell != cascade.cells.end() ? cell->second : std::string(1, "ROYGBV"[(column + row * 2) % 6]);
            rows += row == 0 ? "^" : "";
            rows += column == 6 ? "\n" : " ";
        }
    FieldEditorVO level = levelFromText(rows);
    // A move in the corner, so that no shuffle spoils the end.
    for (const int cell : {46, 41})
        level.screens.front().gems[cell]->type = 5;
    level.screens.front().objectives.push_back({.type = std::max(cascade.goal, 0), .objectiveCount = 500});
    return level;
}

// In "four" the V from (2, 3) lands at (3, 3), between those of columns 1, 2 and 4.
static const Cascade CASCADES[] = {
    {"goal", {{{3, 1}, "V"}, {{3, 2}, "V"}, {{2, 3}, "V"}}, 5},
    {"four", {{{3, 1}, "V"}, {{3, 2}, "V"}, {{2, 3}, "V"}, {{3, 4}, "V"}}},
    {"row", {{{3, 1}, "V"}, {{3, 2}, "V-"}, {{2, 3}, "V"}}},
    {"column", {{{3, 1}, "V"}, {{3, 2}, "V|"}, {{2, 3}, "V"}}},
    {"cross", {{{3, 1}, "V"}, {{3, 2}, "V+"}, {{2, 3}, "V"}}},
    {"diagonals", {{{3, 1}, "V"}, {{3, 2}, "Vx"}, {{2, 3}, "V"}}},
    {"around", {{{3, 1}, "V"}, {{3, 2}, "Vo"}, {{2, 3}, "V"}}},
    {"big around", {{{3, 1}, "V"}, {{3, 2}, "V@"}, {{2, 3}, "V"}}},
    {"colour bomb", {{{2, 3}, "O*"}}, 0, 2.4},
    {"patches",
     {{{3, 1}, "V"},
      {{3, 2}, "V"},
      {{2, 3}, "V"},
      {{4, 1}, "P3"},
      {{4, 2}, "P1"},
      {{4, 3}, "S2"},
      {{3, 4}, "C2"}}},
    {"features", {{{3, 1}, "V="}, {{3, 2}, "V==="}, {{2, 3}, "V"}, {{4, 1}, "G~"}, {{4, 2}, "R~"}}},
    {"butterflies", {{{3, 1}, "51"}, {{3, 2}, "51"}, {{2, 3}, "51"}}},
    {"painter", {{{2, 3}, "O%"}}, 0, 2.4},
};

class CascadeFilms : public testing::TestWithParam<Cascade> {};

TEST_P(CascadeFilms, Film) {
    const Cascade& cascade = GetParam();
    ShownBoard shown(levelOf(cascade));
    for (const ObjectivePtr& goal : shown.board->objectives()) {
        goal->viewPointX = 480;
        goal->viewPointY = 20;
    }
    shown.settle();
    ASSERT_TRUE(shown.swap({2, 3}, {3, 3}));
    shown.stage.wait(0.15);
    shown.film(cascade.name, cascade.seconds, 24, 6);
    shown.settle();
    EXPECT_TRUE(shown.controller.swapCommand());
}

INSTANTIATE_TEST_SUITE_P(, CascadeFilms, testing::ValuesIn(CASCADES), [](const auto& cascade) {
    std::string name = cascade.param.name;
    // Test names may not hold spaces: "big around" runs as "bigaround", while the film keeps its
    // name.
    std::erase(name, ' ');
    return name;
});
