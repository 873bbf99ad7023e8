/*
 * Moves platforms by exchanging their cells with the cells ahead, one hop at a time. The
 * constructors find each platform's main cell and turn its recorded stops into places in the whole
 * level. Once a move, updateStepMehanics() counts for the platforms in sight and collects the due
 * ones, whose targets are then set in board coordinates. canMoving() has to hold before
 * moveCellsModelToNextPoint(), and clearActiveMovableCells() starts the count again.
 * syncFlyingSettingsWithCells() must come before that count when a platform returns to sight, or
 * its way goes on from the old stop.
 */
#include "match3/board/machinery/PlatformsModel.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/machinery/LongField.h"

#include <algorithm>

// Platforms of these types never trade places with another platform.
static constexpr int FLYING_CELLS_START_ID = 100;

FlyingCellSettingModel::FlyingCellSettingModel(const PlatformRecord& record, GameFieldModel& board)
    : currentStep(record.currentStep),
      _record(record),
      _board(board) {
    // The list goes row by row and has null entries. The first main cell of this type wins, and
    // later ones are ignored.
    for (CellModel* cell : board.longField().longCells())
        if (!_initiator && cell && cell->isMovableMainInGroup && cell->type() == type())
            _initiator = cell;
    if (_initiator)
        findWay();
    bind();
}

CellPosition FlyingCellSettingModel::place(const CellModel& cell) const {
    return _board.longField().getCellGlobalPos(cell).value_or(CellPosition{-1, -1});
}

// A cyclic way leads out and back. Every way ends where the platform started, unless it is flown only once.
void FlyingCellSettingModel::findWay() {
    // Recorded stops count from the corner of the screen on which the main cell starts, so that
    // corner is added to each. With `cyclic`, the stops A, B, C become A, B, C, B, A, and the
    // start follows if A is a different place.
    const LongField& field = _board.longField();
    const CellPosition start = place(*_initiator);
    const CellPosition screen = field.pathes()[field.getIndexOfScreenContainingCellPos(start)];
    for (const CellPosition stop : _record.path)
        _path.push_back(screen + stop);
    if (_record.cyclic)
        for (size_t i = _record.path.size(); i-- > 1;)
            _path.push_back(_path[i - 1]);
    if (!_record.oneShot && !_path.empty() && _path.back() != start)
        _path.push_back(start);
}

void FlyingCellSettingModel::bind() {
    // A platform that stayed in sight keeps its block and its next stop.
    if (_active || !_initiator)
        return;
    _active = true;
    _distance = 0;
    _block.clear();
    for (CellModel* cell : _board.longField().longCells())
        if (cell && cell->type() == type())
            _block.push_back(cell);
}

bool FlyingCellSettingModel::isReadyToFly() const {
    return _active && _periodStep >= _record.period && !_block.empty();
}

void FlyingCellSettingModel::recalculateByStep() {
    // Out of sight the count stands still but isn't lost. Clearing the flag is also what lets
    // bind() start the way anew.
    _active = _initiator && _board.longField().isCellAtCurrentScreen(*_initiator);
    if (!_active)
        return;
    ++_periodStep;
    if (isReadyToFly())
        fillCurrentDistancePosition();
}

void FlyingCellSettingModel::fillCurrentDistancePosition() {
    // A stop in row 12 is row 3 of the board while the window begins at row 9. Without stops there
    // is no target, and canMoving() stays false.
    if (!_path.empty())
        _target = _path[_distance] - _board.longField().currentPosition();
}

void FlyingCellSettingModel::resetPeriodStep() {
    _periodStep = 0;
    _target.reset();
}

bool FlyingCellSettingModel::canMoving() const {
    // A target exists only with a way, and a way only with a main cell, so `_initiator` isn't null
    // past the first test.
    if (!_target || *_target == _initiator->position())
        return false;
    const CellPosition step = *_target - _initiator->position();
    return std::ranges::all_of(_block, [&](const CellModel* cell) {
        if (!_board.longField().isCellAtCurrentScreen(*cell))
            return false;
        const CellModel* target = _board.fieldUtils().getCellAt(cell->position() + step);
        // The block's own type is allowed because its cells may move into places that other cells
        // of the block leave.
        return target && (target->type() < FLYING_CELLS_START_ID || target->type() == type());
    });
}

std::vector<CellModel*> FlyingCellSettingModel::moveCellsModelToNextPoint() {
    const CellPosition step = *_target - _initiator->position();
    // The target stays as it was until it is filled again. A one-shot way stays at its last stop,
    // which equals the main cell's place after the flight, so canMoving() then refuses.
    if (++_distance >= static_cast<int>(_path.size()))
        _distance = _record.oneShot ? _distance - 1 : 0;

    // The cells in front go first, so that the others follow into the places they leave.
    std::vector<CellModel*> moved = _block;
    // With a step of one column and cells in columns 2 and 3, the cell in 3 trades with 4 first.
    // The displaced cell then trades on from 3 to 2.
    std::ranges::stable_sort(moved, std::greater(), [&](const CellModel* cell) {
        return cell->row() * step.row + cell->column() * step.column;
    });
    for (CellModel* cell : moved) {
        const CellPosition from = cell->position();
        _board.fieldUtils().place(*_board.fieldUtils().getCellAt(from + step), from);
        _board.fieldUtils().place(*cell, from + step);
    }
    // Looks at the places the block has left. In that example only column 2 holds a foreign cell,
    // which is added once though it moved twice. `moved` grows here, hence the bound from
    // `_block`.
    for (size_t i = 0; i < _block.size(); ++i)
        if (CellModel* left = _board.fieldUtils().getCellAt(moved[i]->position() - step);
            left->type() != type())
            moved.push_back(left);
    return moved;
}

bool FlyingCellSettingModel::isCellIsPlatformWaypoint(int row, int column) const {
    if (!_initiator)
        return false;
    const CellPosition asked = _board.longField().currentPosition() + CellPosition{row, column};
    const CellPosition main = place(*_initiator);
    // Works out where the main cell would be if this cell stood on the asked place. With the main
    // cell at column 2 and this one at 3, asking for 6 needs a stop at 5.
    return std::ranges::any_of(_block, [&](const CellModel* cell) {
        const CellPosition now = place(*cell);
        return asked == now || std::ranges::find(_path, asked - now + main) != _path.end();
    });
}

// `_active` points into this vector, so it must not grow after construction.
PlatformsModel::PlatformsModel(GameFieldModel& board) {
    for (const PlatformRecord& record : board.level().platforms)
        _platforms.emplace_back(record, board);
}

void PlatformsModel::syncFlyingSettingsWithCells() {
    for (FlyingCellSettingModel& platform : _platforms)
        platform.bind();
}

void PlatformsModel::updateStepMehanics() {
    _active.clear();
    for (FlyingCellSettingModel& platform : _platforms) {
        platform.recalculateByStep();
        if (platform.isReadyToFly())
            _active.push_back(&platform);
    }
}

bool PlatformsModel::hasAnyPlatformToMoveThisTurn() const {
    return std::ranges::any_of(_active, &FlyingCellSettingModel::canMoving);
}

// Platforms that were due but blocked are reset too, and wait a full period again.
void PlatformsModel::clearActiveMovableCells() {
    for (FlyingCellSettingModel* platform : _active)
        platform->resetPeriodStep();
    _active.clear();
}

bool PlatformsModel::isCellIsWaypoint(int row, int column) const {
    return std::ranges::any_of(_platforms, [&](const FlyingCellSettingModel& platform) {
        return platform.isCellIsPlatformWaypoint(row, column);
    });
}

bool PlatformsModel::isCellIsMaster(const CellModel& cell) const {
    return std::ranges::find(_platforms, &cell, &FlyingCellSettingModel::initiator) != _platforms.end();
}

// The main cell stays because every hop is measured from it.
void PlatformsModel::removeCell(const CellModel& cell) {
    if (isCellIsMaster(cell))
        return;
    for (FlyingCellSettingModel& platform : _platforms)
        platform.removeCell(cell);
}
