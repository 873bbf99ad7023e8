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
