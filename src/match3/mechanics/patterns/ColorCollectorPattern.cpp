/*
 * Finds the cells that share the type of the gem under the finger and handles them in a single
 * use. The list is made anew when the use is applied, so it reflects the board of that moment.
 * Door buttons are activated on the spot, while other gems are gathered into one combination.
 */
#include "match3/mechanics/patterns/ColorCollectorPattern.h"

#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/match/HeardBeside.h"

bool ColorCollectorPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem() || cell->hasBlockMatchFeature())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return GemTypes::isDoorButtonType(gem.type()) ||
           (GemTypes::isTrueColorType(gem.type()) && !gem.isPainter() && !gem.isSuperColorBomb());
}

std::vector<CellModel*> ColorCollectorPattern::getTargetCells() {
    if (hoverCell() && hoverCell()->gem()) {
        _targetCells = board().fieldUtils().getCellsByTypeSubtype(hoverCell()->gem()->type());
        // Only doors and blocking features are tested here; the stricter canApplyToCell governs
        // the aim, not each cell collected.
        std::erase_if(_targetCells, [](const CellModel* cell) {
            return cell->isInClosedByDoorsArea() || cell->hasBlockMatchFeature();
        });
    }
    return _targetCells;
}

bool ColorCollectorPattern::applyInternal() {
    const std::vector<CellModel*> cells = getTargetCells();
    std::vector<GemPtr> gems;
    // Goes from last to first: with 3 cells, i is 2, 1 and 0, and the test before the decrement
    // stops the unsigned index from wrapping.
    for (size_t i = cells.size(); i-- > 0;) {
        CellModel& cell = *cells[i];
        if (!cell.gem() || changeDoorButton(cell))
            continue;
        if (cell.gem()->isCountColorGem())
            cell.gem()->setCount(0);
        if (!cell.gem()->has(GemTypes::IS_MUTE))
            HeardBeside::tell(cell, HeardBeside::MIRROR);
        BaseGunGemModel::checkGunAroundAndChargeIt(cell, {.entity = cell.gem()});
        gems.push_back(cell.gemPtr());
    }
    generateSingleTypeCombination(std::move(gems));
    // Pressed buttons count as success too, though they add no gem to the combination.
    return !cells.empty();
}
