/*
 * Draws a fixed number of cells by chance, keeps them so that the player sees the same ones, and
 * gives each gem a bomb subtype when applied. The draw is made by getTargetCells, which must
 * therefore come before apply.
 */
#include "match3/mechanics/patterns/GemsTransformPattern.h"

bool GemsTransformPattern::canApplyToCell(const CellModel* cell) const {
    if (!BaseBoosterBehaviorPattern::canApplyToCell(cell) || !cell->gem() || cell->hasBlockMatchFeature())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return GemTypes::isTrueColorType(gem.type()) && !gem.hasLabel() && gem.count() < 1 &&
           (gem.subType() == GemSubType::SIMPLE || gem.subType() == GemSubType::BUG);
}

std::vector<CellModel*> GemsTransformPattern::getTargetCells() {
    if (!_targetCells.empty())
        return _targetCells;
    std::vector<CellModel*> cells = filterTargetCellsByPattern();
    // Nothing is stored here, so a later call tries again.
    if (static_cast<int>(cells.size()) < _count)
        return {};
    // The filtered list names no cell twice, so cutting it after the shuffle leaves _count
    // different cells.
    board().random().shuffle(cells);
    cells.resize(_count);
    return _targetCells = cells;
}

// Never the same kind twice in a row.
bool GemsTransformPattern::applyToCell(CellModel* cell) {
    if (!cell || !cell->gem() || _transformTypes.empty())
        return false;
    _oldRandomIndex =
        board().random().getNextRandomIndex(_oldRandomIndex, static_cast<int>(_transformTypes.size()));
    const int subType = _transformTypes[_oldRandomIndex];
    // These two bombs have no colour of their own, so the type is changed along with the subtype.
    if (subType == GemSubType::COLOR_BOMB || subType == GemSubType::PAINTER_BOMB)
        cell->gem()->setType(GemTypes::HAS_NO_COLOR);
    cell->gem()->setSubType(subType);
    if (view())
        view()->gemChanged(cell->gemPtr());
    return true;
}

bool GemsTransformPattern::applyInternal() {
    // The list is used up from its end, and once it is empty the next getTargetCells draws afresh.
    while (!_targetCells.empty()) {
        applyToCell(_targetCells.back());
        _targetCells.pop_back();
    }
    return true;
}
