// Finds the moves that a player can make.
#pragma once

#include "match3/match/CombinationsModel.h"

#include <optional>
#include <vector>

// Two neighbours whose gems are swapped. A chain gem at the board's edge may have no other.
struct Move {
    CellModel* from = nullptr;
    CellModel* to = nullptr;
};

class MoveSearch {
public:
    explicit MoveSearch(GameFieldModel& board) : _board(board) {}

    // Row by row from the top left, each cell with its right and then with its lower neighbour.
    std::optional<Move> first();
    std::vector<Move> all();
    // Swaps that make a line, and those that need none.
    bool canSwapCellsWithCombo(CellModel& a, CellModel* b) const;

private:
    // Calls `found` with each move until it answers true.
    template <class Found> void search(Found found);

    GameFieldModel& _board;
    MatchMasks _masks;
};
