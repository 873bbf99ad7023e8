#include "match3/mechanics/patterns/GemsSwapPattern.h"

bool GemsSwapPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem() || cell->hasBlockGemFeature())
        return false;
    const BaseGemModel& gem = *cell->gem();
    switch (gem.type()) {
    case GemTypes::COCOON:
        return true;
    case GemTypes::BASKET:
    case GemTypes::REED_GENERATOR:
    case GemTypes::GUN:
    case GemTypes::WITCH_GUN:
    case GemTypes::PIZZA:
    case GemTypes::DOOR_BUTTON_TYPE:
    case GemTypes::DOOR_MULTI_BUTTON_TYPE:
        return false;
    }
    return gem.count() == -1 && !gem.isElementToCollect() && !gem.options().isPatchLikeType(gem.type());
}

void GemsSwapPattern::onCellTouch(CellModel* cell) {
    if (!canApplyToCell(cell))
        return;
    if (!_targetCells[0])
        _targetCells[0] = cell;
    else
        _targetCells[1] = cell == _targetCells[0] ? nullptr : cell;
}
