/*
 * Strips the cell under the finger of its grid and the gem of its layers, then sends the gem off
 * as a combination of one.
 */
#include "match3/mechanics/patterns/EraseCellContentPattern.h"

#include "match3/match/HeardBeside.h"

bool EraseCellContentPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return !isLocked(gem) && !gem.isElementToCollect() && gem.type() != GemTypes::PIZZA &&
           (gem.type() != GemTypes::BASKET || gem.affectedByCellFeature());
}

std::vector<CellModel*> EraseCellContentPattern::getTargetCells() {
    if (hoverCell())
        _targetCells = {hoverCell()};
    return _targetCells;
}

bool EraseCellContentPattern::applyToCell(CellModel* cell) {
    // The conditions act as well as test: a butterfly that still has a next stage grows and the
    // use ends here, while one at the last stage goes on to be destroyed.
    if (!cell || !cell->gem() || changeButterfly(*cell) || changeDoorButton(*cell))
        return false;
    HeardBeside::tell(*cell, HeardBeside::HELPER);
    if (CellFeatureModel* grid = cell->getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT))
        grid->setCount(0);
    const GemPtr gem = cell->gemPtr();
    // Testing for a count above 0 leaves a gem without one, at -1, as it is. A stone of 3 goes to
    // 0 at once if it cannot move.
    if ((!gem->movable || gem->type() == GemTypes::COCOON) && gem->count() > 0)
        gem->setCount(0);
    checkAndProcessGun(*cell);
    checkAndProcessWitchGun(*cell);
    generateSingleTypeCombination({gem});
    return true;
}
