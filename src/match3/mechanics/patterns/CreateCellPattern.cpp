/*
 * Lists the holes that may be opened and, cell by cell, makes them normal, refreshes the board's
 * links and tells the view.
 */
#include "match3/mechanics/patterns/CreateCellPattern.h"

#include "match3/board/machinery/PlatformsModel.h"

bool CreateCellPattern::canApplyToCell(const CellModel* cell) const {
    return BaseBoosterBehaviorPattern::canApplyToCell(cell) && !cell->ableToContain() &&
           !board().platformsModel().isCellIsWaypoint(cell->row(), cell->column());
}

std::vector<CellModel*> CreateCellPattern::getTargetCells() {
    if (_targetCells.empty())
        _targetCells = filterTargetCellsByPattern();
    return _targetCells;
}

bool CreateCellPattern::applyToCell(CellModel* cell) {
    // The target list is kept from its first making, so a cell must be tested again when its turn
    // comes.
    if (!canApplyToCell(cell))
        return false;
    cell->setType(CellModelType::NORMAL);
    board().refreshLinks();
    if (view())
        view()->cellChanged(*cell);
    return true;
}
