// Gives a board its first gems: those that the level names, then random ones that leave a move and no match.
#pragma once

#include "match3/board/GameFieldModel.h"

class BoardFill {
public:
    // The last random fill stays, whatever it is.
    static constexpr int MAX_ITERATIONS_FILL_RANDOM = 10;

    // The board has its generator already.
    explicit BoardFill(GameFieldModel& board) : _board(board), _generator(board.gemModelGenerator()) {}

    // Takes one record for each cell, or none for a cell that stays as it is.
    void fillInitGems(std::span<const std::optional<GemRecord>> gems);

private:
    void placeGem(CellModel& cell, const GemRecord& record);
    void fillUntilPlayable();
    void fillGemsToRandom();
    int drawColor(const CellModel& cell);

    GameFieldModel& _board;
    GemModelGenerator& _generator;
    std::vector<CellModel*> _leftToChance;
};
