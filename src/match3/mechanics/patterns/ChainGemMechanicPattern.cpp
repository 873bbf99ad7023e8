/*
 * Hovering over a gem gathers the cells of its colour as targets, and applyToCell then destroys
 * one link for each call.
 */
#include "match3/mechanics/patterns/ChainGemMechanicPattern.h"

#include "match3/match/HeardBeside.h"

bool ChainGemMechanicPattern::canApplyToCell(const CellModel* cell) const {
    return BaseBoosterBehaviorPattern::canApplyToCell(cell) && cell->canMatch() &&
           GemTypes::isTrueColorType(cell->gem()->type()) && !isLocked(*cell->gem());
}

void ChainGemMechanicPattern::onCellHover(CellModel* cell) {
    // A cell that cannot be used leaves the earlier targets in place, so the finger may cross it
    // without losing the colour.
    if (!canApplyToCell(cell))
        return;
    _targetCells = filterTargetCellsByPattern();
    std::erase_if(_targetCells,
                  [&](const CellModel* one) { return one->gem()->type() != cell->gem()->type(); });
}

bool ChainGemMechanicPattern::applyToCell(CellModel* cell) {
    if (!cell || !cell->gem())
        return false;
    if (cell->gem()->combinationReserved)
        return true; // the blast of an earlier link has taken it
    cell->sayNeighborsMatchByCondition([](const CellModel& neighbor) {
        return neighbor.gem() && HeardBeside::hears(HeardBeside::PIGS_CHAIN, *neighbor.gem());
    });
    checkAndProcessGun(*cell);
    // Each link makes a combination of its own, which is why a later link may find its gem already
    // reserved.
    generateSingleTypeCombination({cell->gemPtr()});
    return true;
}
