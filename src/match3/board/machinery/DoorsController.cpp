#include "match3/board/machinery/DoorsController.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/gems/DoorButton.h"

void DoorsController::setDoorButtonsActivated() {
    for (const CellModel* cell : _board.cells()) {
        auto* button =
            cell->gem() && cell->gem()->activated ? dynamic_cast<DoorButton*>(cell->gem()) : nullptr;
        if (!button)
            continue;
        (button->isMultiButton() ? _multiColors : _singleColors).push_back(button->prevDoorCurColor());
        button->activated = false;
    }
}

bool DoorsController::updateDoors() {
    if (_singleColors.empty() && _multiColors.empty())
        return false;
    const std::vector<FeaturePtr> doors = _board.fieldUtils().getCellFeatures(CellFeatureTypes::DOOR);
    for (int color : std::exchange(_singleColors, {}))
        for (const FeaturePtr& door : doors)
            if (door->color() == color)
                door->setActive(false);
    // A button of several colours closes the doors of all others.
    for (int color : std::exchange(_multiColors, {}))
        for (const FeaturePtr& door : doors)
            door->setActive(door->color() != color);
    _board.refreshLinks();
    return true;
}

// Floods the board from its outer edge: what closed doors keep dry is a closed area. Holes carry the flood.
void DoorsController::checkClosedAreas() {
    if (_board.level().doors.empty())
        return;
    std::vector<const CellModel*> flooded;
    flooded.reserve(_board.cells().size());
    CellBitMatrix isFlooded(_board.rowCount());
    const auto flood = [&](const CellModel* cell) {
        if (!cell || isFlooded.hasPosition(cell->row(), cell->column()))
            return;
        isFlooded.addPosition(cell->row(), cell->column());
        flooded.push_back(cell);
    };
    for (const CellModel* cell : _board.cells())
        for (int side : DirectionType::SIDES)
            if (!cell->strongNeighbors()[side] && !cell->hasClosedDoorByDirection(side))
                flood(cell);
    for (size_t i = 0; i < flooded.size(); ++i)
        for (int side : DirectionType::SIDES)
            flood(flooded[i]->getNeighborAt(side));
    for (CellModel* cell : _board.cells())
        cell->setInClosedByDoorsArea(!isFlooded.hasPosition(cell->row(), cell->column()));
}
