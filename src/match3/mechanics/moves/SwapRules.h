// What counts as a move besides a line: swaps with certain bombs, and chains drawn from a chain gem.
#pragma once

#include "match3/board/cells/CellModel.h"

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
