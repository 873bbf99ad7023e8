/*
 * Touches fill a list of limited length, and applying it destroys the picks in the order they were
 * made, each as a combination of its own.
 */
#include "match3/mechanics/patterns/SelectiveExplosionPattern.h"

#include "match3/match/HeardBeside.h"

#include <algorithm>

bool SelectiveExplosionPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem())
        return false;
    const BaseGemModel& gem = *cell->gem();
    // A covered cell may be picked whatever its gem; the exclusions hold only for uncovered ones.
    return cell->hasBlockGemFeature() ||
           !(gem.isElementToCollect() || GemTypes::isButterflyType(gem.type()) ||
             gem.has(GemTypes::SHIELDED));
}

void SelectiveExplosionPattern::onCellTouch(CellModel* cell) {
    // With a limit of 3, a fourth pick is ignored, and so is a repeated one, which uses up no
    // place.
    if (static_cast<int>(_targetCells.size()) < _countToExplose && canApplyToCell(cell) &&
        std::ranges::find(_targetCells, cell) == _targetCells.end())
        _targetCells.push_back(cell);
}

bool SelectiveExplosionPattern::applyInternal() {
    for (CellModel* cell : _targetCells)
        applyToCell(cell);
    return !_targetCells.empty();
}

bool SelectiveExplosionPattern::applyToCell(CellModel* cell) {
    if (!cell || !cell->gem())
        return false;
    const GemPtr gem = cell->gemPtr();
    if (gem->combinationReserved)
        return true; // the blast of an earlier pick has taken it
    // A cocoon is emptied without telling its neighbours. Other uncovered gems tell them only at a
    // count of 1 or less, so one with 2 layers left stays silent.
    if (gem->type() == GemTypes::COCOON)
        gem->setCount(0);
    else if (!cell->hasBlockGemFeature() && gem->count() <= 1)
        HeardBeside::tell(*cell, HeardBeside::HELPER);
    // A button ends the use here, after its neighbours were told and before a combination could
    // take it.
    if (changeDoorButton(*cell))
        return true;
    checkAndProcessGun(*cell);
    checkAndProcessWitchGun(*cell);
    generateSingleTypeCombination({gem});
    return true;
}
