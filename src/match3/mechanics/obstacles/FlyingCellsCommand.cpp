/*
 * Moves the active platforms in rounds, in which each platform makes at most one hop. `fly` calls
 * itself again after a round, through the view if there is one, until a round moves nothing; then
 * `land` refreshes the board and completes the command.
 */
#include "match3/mechanics/obstacles/FlyingCellsCommand.h"

#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"

#include <algorithm>

void FlyingCellsCommand::executeExt() {
    _flying = board().platformsModel().activeMovableCells();
    // A platform at step 0 starts a new flight, and any other goes on with its own. Speed 3 gives
    // step 2 and so three hops, at steps 2, 1 and 0; speed 0 still gives one.
    for (FlyingCellSettingModel* platform : _flying)
        if (platform->currentStep == 0)
            platform->currentStep = std::max(platform->speed() - 1, 0);
    board().dispatch(BaseGameFieldEvent::PLATFORM_FLY_BEGIN);
    fly();
}

// One hop of every platform that has hops left and room. One may free the way for another.
void FlyingCellsCommand::fly() {
    std::vector<FlyingCellSettingModel*> waiting = _flying;
    std::vector<CellModel*> cells;
    const auto hop = [&](FlyingCellSettingModel* platform) {
        if (!platform->canMoving())
            return false;
        const std::vector<CellModel*> moved = platform->moveCellsModelToNextPoint();
        cells.insert(cells.end(), moved.begin(), moved.end());
        if (platform->currentStep > 0) {
            --platform->currentStep;
            platform->fillCurrentDistancePosition();
        } else {
            std::erase(_flying, platform);
        }
        return true;
    };
    // A platform that hops leaves `waiting`, so it cannot hop twice in a round. Blocked ones are
    // tried again until a pass moves none.
    while (std::erase_if(waiting, hop) > 0)
        continue;

    if (cells.empty())
        return land();
    _moved = _isInAir = true;
    if (view())
        view()->showPlatformHop(cells, _alive.guard([this] { fly(); }));
    else
        fly();
}

void FlyingCellsCommand::updateBoard() {
    // Cleared first, so that `destroyExt` does not refresh the board again after a landing.
    _isInAir = false;
    board().platformsModel().clearActiveMovableCells();
    board().refreshLinks();
    board().longField().updateScreenCells();
    board().syncBallSettingsWithCells();
}

// A flight may be cut short between two hops.
void FlyingCellsCommand::destroyExt() {
    if (_isInAir)
        updateBoard();
}

void FlyingCellsCommand::land() {
    updateBoard();
    board().dispatch(BaseGameFieldEvent::PLATFORM_FLY_COMPLETE);
    commandComplete(_moved);
}
