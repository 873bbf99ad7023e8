/*
 * Collects touches into two places and drops those on gems that may not be moved.
 */
#include "match3/mechanics/patterns/GemsSwapPattern.h"

bool GemsSwapPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem() || cell->hasBlockGemFeature())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return gem.type() == GemTypes::COCOON ||
           (gem.count() == -1 && !gem.isElementToCollect() && !gem.has(GemTypes::STAYS));
}

void GemsSwapPattern::onCellTouch(CellModel* cell) {
    if (!canApplyToCell(cell))
        return;
    // The first choice stays once made: after A and B, touching C gives A and C, and touching A
    // leaves A alone.
    if (!_targetCells[0])
        _targetCells[0] = cell;
    else
        _targetCells[1] = cell == _targetCells[0] ? nullptr : cell;
}
