/*
 * Puts veils on the view's cells and takes them off, keeping no record of its own. The update
 * methods find gems by type or subtype and end in updateGemState, which addresses the veil by the
 * gem's row and column.
 */
#include "match3/mechanics/moves/DimmerCommand.h"

void DimmerCommand::setAllEntityDisabled() {
    for (const CellModel* cell : _board.cells())
        if (cell->gem() && !cell->isInClosedByDoorsArea())
            _view.addLockedView(cell->position());
}

// Covers empty and shut-in cells too, so that no veil stays where a gem has since gone.
void DimmerCommand::setAllEntityEnabled() {
    for (const CellModel* cell : _board.cells())
        _view.removeLockedView(cell->position());
}

void DimmerCommand::updateGemState(const BaseGemModel& gem, bool isClear) {
    const CellPosition cell{gem.row(), gem.column()};
    isClear ? _view.disableLockedView(cell) : _view.enableLockedView(cell);
}

// With onlyWithoutCounter, a gem whose count is 0 or 5 is passed over, and one with -1 is updated.
void DimmerCommand::updateStateByType(int type, bool onlyWithoutCounter, bool isClear) {
    for (const GemPtr& gem : _board.fieldUtils().getGemsByTypeSubtype(type))
        if (!onlyWithoutCounter || gem->count() == -1)
            updateGemState(*gem, isClear);
}

void DimmerCommand::updateStateBySubtype(int subType, bool isClear) {
    for (const CellModel* cell : _board.cells())
        if (cell->gem() && cell->gem()->subType() == subType)
            updateGemState(*cell->gem(), isClear);
}
