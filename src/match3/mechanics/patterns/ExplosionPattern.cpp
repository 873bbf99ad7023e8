/*
 * Builds the cells of a shape around the aim and destroys their gems as one combination. The list
 * that getTargetCells stores is the one applyInternal uses, so it must be asked for after the last
 * change of aim and before apply. In contrast, applyToCell ignores the shape and hits just the
 * cell it is given.
 */
#include "match3/mechanics/patterns/ExplosionPattern.h"

#include "match3/match/HeardBeside.h"

#include <algorithm>

bool ExplosionPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem())
        return false;
    const BaseGemModel& gem = *cell->gem();
    const int traits = gem.options().traitsOf(gem.type());
    // Traits are bit flags: a gem with none fails this last test, and so does one that has
    // SHIELDED among others.
    return GemTypes::isTrueColorType(gem.type()) || gem.affectedByCellFeature() || gem.isSuperColorBomb() ||
           (traits != 0 && !(traits & GemTypes::SHIELDED));
}

std::vector<CellModel*> ExplosionPattern::getTargetCells() {
    using namespace DirectionType;
    CellModel* aim = hoverCell();
    if (!aim)
        return {};
    const FieldUtils& utils = board().fieldUtils();
    if (_shape == HORIZONTAL_EXPLOSION) {
        const auto row = utils.getCellsRow(aim->row());
        _targetCells.assign(row.begin(), row.end());
    } else if (_shape == VERTICAL_EXPLOSION) {
        _targetCells = utils.getCellsColumn(aim->column());
    } else {
        _targetCells = {aim};
        for (const int direction : _shape == CROSS_EXPLOSION
                                       ? std::array{LEFT, RIGHT, UP, DOWN}
                                       : std::array{UP_RIGHT, DOWN_LEFT, UP_LEFT, DOWN_RIGHT})
            std::ranges::copy(utils.getCellsFromStartToDirection(direction, *aim),
                              std::back_inserter(_targetCells));
    }
    // Hovering is allowed over any gem, which is wider than canApplyToCell, so the aim itself may
    // drop out of the list while its line stays.
    std::erase_if(_targetCells, [this](const CellModel* cell) { return !canApplyToCell(cell); });
    return _targetCells;
}

// Guns, baskets, pizzas and buttons beside the cell take the hit for a match.
void ExplosionPattern::hit(CellModel& cell) {
    checkAndProcessGun(cell);
    checkAndProcessWitchGun(cell);
    // A covered or mute gem is not announced to its neighbours, yet the gun handling above has
    // already run for it.
    if (!cell.hasBlockGemFeature() && !cell.gem()->has(GemTypes::IS_MUTE))
        HeardBeside::tell(cell, HeardBeside::HELPER);
}

bool ExplosionPattern::applyInternal() {
    std::vector<GemPtr> gems;
    for (CellModel* cell : _targetCells) {
        // The list was made earlier, so a cell may have lost its gem since.
        if (!cell->gem())
            continue;
        hit(*cell);
        gems.push_back(cell->gemPtr());
    }
    generateSingleTypeCombination(std::move(gems));
    return true;
}

bool ExplosionPattern::applyToCell(CellModel* cell) {
    if (!cell || !cell->gem())
        return false;
    // A button takes its damage and stays out of the combination, so it must be handled before
    // hit.
    if (damageDoorButton(*cell))
        return true;
    hit(*cell);
    generateSingleTypeCombination({cell->gemPtr()});
    return true;
}
