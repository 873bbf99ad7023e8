// Exchanges plain gems on a board without a move until it has one, and no match.
#pragma once

#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/mechanics/moves/SwapRules.h"

class GemShuffle {
public:
    static constexpr int MAX_SHUFFLING = 10;

    GemShuffle(GameFieldModel& board, CombinationsModel& combinations, MoveSearch& moves);

    // False when no attempt worked; every gem is then where it was.
    bool run();

private:
    using Cells = std::span<CellModel* const>;

    void mix();
    bool verify();

    bool breakMatches();
    // Leaves in `gems` those that are still in a line; true when none is.
    bool breakCombo(std::vector<GemPtr>& gems, Cells avoid = {});
    // Exchanges the cell's gem for one of another colour, so that neither is in a line afterwards.
    bool swapByCondition(CellModel& cell, Cells avoid);

    bool createMove();
    bool createMoveAt(CellModel& cell);
    bool build(const MovePattern& pattern, int color);
    bool bring(int color, CellModel& cell, const MovePattern& pattern);

    CellModel& cellOf(const BaseGemModel& gem) const { return *_board.fieldUtils().getCellByEntity(gem); }
    void exchange(CellModel& a, CellModel& b);
    // Undoes all exchanges but the first `kept`.
    void takeBack(size_t kept);
    bool logged(std::string_view step, bool result) const;

    GameFieldModel& _board;
    CombinationsModel& _combinations;
    MoveSearch& _moves;
    std::vector<CellModel*> _cells;         // whose gems take part
    std::vector<const BaseGemModel*> _gems; // of those cells, colour by colour; the colourless come last
    std::vector<Move> _done;
};
