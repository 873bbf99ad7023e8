// What counts as a move: swaps with certain bombs, chains drawn from a chain gem, and swaps that make a line.
#pragma once

#include "match3/board/FieldUtils.h"

#include <vector>

// Such swaps always go through. Either cell may be none.
namespace SpecialSwap {

bool canSwapWithSuperColorBomb(const CellModel* a, const CellModel* b);
bool canSwapWithPainterBomb(const CellModel* a, const CellModel* b);

}

namespace ChainGemMechanics {

inline constexpr int MIN_GEMS_FOR_USE = 1;

// Whether the cell's gem may be part of a chain.
bool canInteractWithCell(const CellModel* cell);
// The gems around the cell that a chain may begin with. A longer `minimum` asks for neighbours of one colour.
std::vector<GemPtr> getAvailableGems(const CellModel& cell, int minimum = MIN_GEMS_FOR_USE);
bool hasAvailableCombinations(const CellModel& cell, int minimum = MIN_GEMS_FOR_USE);

}

// The shape of a move: once its combo cells share a colour, a swap of the last one with the swapping cell
// makes a match.
struct MovePattern {
    CellModel* swappingCell;
    std::vector<CellModel*> comboCells;

    // One for each walk from `cell` that meets only coloured gems and keeps clear of the partner.
    static std::vector<MovePattern> generatePatterns(CellModel& cell, CellModel& partner,
                                                     std::span<const FieldUtils::Walk> walks);
    bool hasCellInCombo(const CellModel* cell) const;
    // Whether all of the gems lie in the combo cells or in the swapping cell.
    bool containAllGems(const std::vector<GemPtr>& gems) const;
};
