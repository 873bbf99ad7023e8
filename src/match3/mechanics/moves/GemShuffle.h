// Exchanges plain gems on a board without a move until it has one, and no match.
#pragma once

#include "match3/mechanics/moves/MoveSearch.h"

class GemShuffle {
public:
    static constexpr int MAX_SHUFFLING = 10;

    GemShuffle(GameFieldModel& board, CombinationsModel& combinations, MoveSearch& moves);

    // False when no attempt worked; every gem is then where it was.
    bool run();

private:
    // A swap of two neighbours, and the two cells that the second one's gem then lines up with.
    struct MovePattern {
        CellModel* swappingCell;
        std::vector<CellModel*> comboCells; // the neighbour is the last
    };

    void mix();
    bool breakMatches();
    bool moveAway(CellModel& cell, std::span<CellModel* const> avoid = {});
    bool createMove();
    bool createMoveAt(CellModel& cell);
    bool createMoveWith(CellModel& cell, const std::vector<CellModel*>& others);
    bool build(const MovePattern& pattern, int color);
    bool bring(int color, CellModel& cell, const MovePattern& pattern);

    bool isShuffled(const CellModel& cell) const;
    // False, with nothing changed, where either gem would be in a line.
    bool exchange(CellModel& a, CellModel& b);
    void takeBack(size_t done);

    GameFieldModel& _board;
    CombinationsModel& _combinations;
    MoveSearch& _moves;
    std::vector<CellModel*> _cells; // whose gems take part
    std::vector<Move> _done;
};
