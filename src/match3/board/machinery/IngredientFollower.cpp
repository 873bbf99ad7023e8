#include "match3/board/machinery/IngredientFollower.h"

#include "match3/board/machinery/BallsSettings.h"
#include "match3/board/machinery/LongField.h"

#include <algorithm>
#include <cmath>

// The window waits while every ingredient lies within so many rows or columns of its trailing edge.
static constexpr int SHIFT_SCREEN_BY_INGREDIENTS = 2;

static int stepsBetween(CellPosition a, CellPosition b) {
    return std::max(std::abs(a.row - b.row), std::abs(a.column - b.column));
}

bool IngredientFollower::moveFieldByIngredients() {
    const bool forward = !isAllIngredientsAtBackLines();
    for (bool moved = false;; moved = true) {
        if (checkEndScreen())
            return true;
        if (!moveOnPath(forward))
            return moved;
    }
}

// Moves the window one cell between two screens: diagonally while both row and column differ, then straight.
bool IngredientFollower::moveOnPath(bool forward) {
    const bool leavesBackwards =
        !forward && _field.currentPosition() == _field.pathes()[_field.currentStep()];
    const int segment = _field.currentStep() - leavesBackwards;
    if (segment < 0 || segment + 1 >= static_cast<int>(_field.pathes().size()))
        return false;
    const CellPosition from = _field.pathes()[segment];
    const CellPosition to = _field.pathes()[segment + 1];
    const int steps = stepsBetween(from, _field.currentPosition()) + (forward ? 1 : -1);
    const auto towards = [&](int begin, int end) {
        return end > begin ? std::min(begin + steps, end) : std::max(begin - steps, end);
    };
    const CellPosition next{towards(from.row, to.row), towards(from.column, to.column)};
    if (!isMovingValid(next))
        return false;

    _field.moveTo(next, forward && next == to ? segment + 1 : segment);
    return true;
}

bool IngredientFollower::checkEndScreen() {
    if (_field.currentStep() + 1 < static_cast<int>(_field.pathes().size()) ||
        _field.currentPosition() == _field.pathes().front() || !ingredientCells().empty())
        return false;
    _field.moveTo(_field.pathes().front(), 0);
    return true;
}

// No ingredient may be left behind, and at least one must be clear of the trailing edge.
bool IngredientFollower::isMovingValid(CellPosition position) const {
    const std::vector<CellModel*> cells = ingredientCells();
    const CellPosition step = position - _field.currentPosition();
    const auto isTrailing = [](int place, int step, int size) {
        return (step > 0 && place < step + SHIFT_SCREEN_BY_INGREDIENTS) ||
               (step < 0 && place > step + size - 1 - SHIFT_SCREEN_BY_INGREDIENTS);
    };
    const auto staysInSight = [&](const CellModel* cell) {
        return _field.isPositionAtScreen(cell->position(), step);
    };
    const auto isAhead = [&](const CellModel* cell) {
        return !isTrailing(cell->row(), step.row, _board.rowCount()) &&
               !isTrailing(cell->column(), step.column, _board.columnCount());
    };
    return cells.empty() || (std::ranges::all_of(cells, staysInSight) && std::ranges::any_of(cells, isAhead));
}

std::vector<CellModel*> IngredientFollower::ingredientCells() const {
    std::vector<CellModel*> cells;
    for (CellModel* cell : _board.cells())
        if (cell->gem() && GemTypes::isCollectableType(cell->gem()->type()))
            cells.push_back(cell);
    return cells;
}

bool IngredientFollower::isAllIngredientsAtBackLines() const {
    const std::vector<CellModel*> cells = ingredientCells();
    const CellPosition back = backDirection();
    return !cells.empty() && std::ranges::all_of(cells, [&](const CellModel* cell) {
        const CellPosition way = directionOf(*cell);
        return (way.row * back.row > 0 || way.column * back.column > 0) && isOnStraightLine(*cell);
    });
}

// The way back leads to the screen before this one. On the first screen it leads away from the second.
CellPosition IngredientFollower::backDirection() const {
    const std::vector<CellPosition>& screens = _field.pathes();
    const CellPosition window = _field.currentPosition();
    const int step = _field.currentStep();
    if (window != screens[step])
        return screens[step] - window;
    if (step > 0)
        return screens[step - 1] - window;
    return screens.size() > 1 ? window - screens[1] : CellPosition();
}

// A ball goes on along its path; every other ingredient goes with gravity.
CellPosition IngredientFollower::directionOf(const CellModel& cell) const {
    const CellPosition place = _field.currentPosition() + cell.position();
    if (!_board.gemOptions().isBallElement(cell.gem()->type()))
        return DirectionType::relativePosition(_field.gravityAt(place));
    const BallsSettings* balls = _board.ballsSettings();
    const int next = balls ? balls->getNextCellIndex(*cell.gem(), true) : -1;
    if (next < 0)
        return {};
    const CellPosition way =
        _field.getCellGlobalPos(*(*balls->getPath(*cell.gem()))[next]).value_or(place) - place;
    return way.row == 0 || way.column == 0 ? way : CellPosition();
}

// Whether the rest of its way on the board has no turn.
bool IngredientFollower::isOnStraightLine(const CellModel& cell) const {
    if (_board.gemOptions().isBallElement(cell.gem()->type())) {
        const BallsSettings& balls = *_board.ballsSettings();
        const int next = balls.getNextCellIndex(*cell.gem());
        if (next < 0)
            return true;
        const std::vector<CellModel*>& way = *balls.getPath(*cell.gem());
        const bool horizontal = way[next]->row() == cell.row();
        for (size_t i = next; i < way.size() && _field.isCellAtCurrentScreen(*way[i]); ++i)
            if (horizontal ? way[i]->row() != cell.row() : way[i]->column() != cell.column())
                return false;
        return true;
    }
    const int gravity = _board.getGravityInCell(cell.row(), cell.column());
    const CellModel* next = &cell;
    // Gravity may lead round in a ring.
    for (size_t steps = 0; steps < _board.cells().size() && !next->isBottom(); ++steps) {
        next = next->nextCellsByGravity().front();
        if (_board.getGravityInCell(next->row(), next->column()) != gravity)
            return false;
    }
    return true;
}
