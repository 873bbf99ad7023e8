#include "match3/mechanics/patterns/CreateCellPattern.h"

#include "match3/board/machinery/PlatformsModel.h"

bool CreateCellPattern::canApplyToCell(const CellModel* cell) const {
    return BaseBoosterBehaviorPattern::canApplyToCell(cell) && !cell->ableToContain() &&
           !board().platformsModel().isCellIsWaypoint(cell->row(), cell->column());
}

std::vector<CellModel*> CreateCellPattern::getTargetCells() {
    _targetCells.assign(board().cells().begin(), board().cells().end());
    std::erase_if(_targetCells, [this](const CellModel* cell) { return !canApplyToCell(cell); });
    return _targetCells;
}

bool CreateCellPattern::applyToCell(CellModel* cell) {
    if (!canApplyToCell(cell))
        return false;
    cell->setType(CellModelType::NORMAL);
    board().refreshLinks();
    if (view())
        view()->cellChanged(*cell);
    return true;
}
