// How the window follows the ingredients of a level from screen to screen: on while one of them is well
// ahead, back when all of them are on their way back, and to the first screen once the last one has none
// left.
#include "match3/board/GameFieldModel.h"
#include "match3/board/machinery/BallsSettings.h"
#include "match3/board/machinery/LongField.h"

#include <algorithm>
#include <cmath>

// Rows or columns at the end that the window leaves behind; it waits while all ingredients are there.
static constexpr int SHIFT_SCREEN_BY_INGREDIENTS = 2;

static int stepsBetween(CellPosition a, CellPosition b) {
    return std::max(std::abs(a.row - b.row), std::abs(a.column - b.column));
}

bool LongField::moveFieldByIngredients(bool forward) {
    for (bool moved = false;; moved = true) {
        if (checkEndScreen())
            return true;
        if (!moveOnPath(forward))
            return moved;
    }
}

// One cell on between two screens: slanting as long as both row and column differ, then straight.
bool LongField::moveOnPath(bool forward) {
    const bool leavesBackwards = !forward && _currentPosition == _pathes[_currentStep];
    const int segment = _currentStep - leavesBackwards;
    if (segment < 0 || segment + 1 >= static_cast<int>(_pathes.size()))
        return false;
    const CellPosition from = _pathes[segment];
    const CellPosition to = _pathes[segment + 1];
    const int steps = stepsBetween(from, _currentPosition) + (forward ? 1 : -1);
    const auto towards = [&](int begin, int end) {
        return end > begin ? std::min(begin + steps, end) : std::max(begin - steps, end);
    };
    const CellPosition next{towards(from.row, to.row), towards(from.column, to.column)};
    if (!isMovingValid(next))
        return false;

    _currentStep = forward && next == to ? segment + 1 : segment;
    moveTo(next);
    revealGems();
    return true;
}

bool LongField::checkEndScreen() {
    if (_currentStep + 1 < static_cast<int>(_pathes.size()) || _currentPosition == _pathes.front() ||
        !ingredientCells().empty())
        return false;
    _currentStep = 0;
    moveTo(_pathes.front());
    revealGems();
    return true;
}

// No ingredient may be left behind, and one at least must be ahead of the rows or columns left next.
bool LongField::isMovingValid(CellPosition position) const {
    const std::vector<CellModel*> cells = ingredientCells();
    const CellPosition step = position - _currentPosition;
    const auto isTrailing = [](int place, int step, int size) {
        return (step > 0 && place < step + SHIFT_SCREEN_BY_INGREDIENTS) ||
               (step < 0 && place > step + size - 1 - SHIFT_SCREEN_BY_INGREDIENTS);
    };
    return std::ranges::all_of(cells,
                               [&](const CellModel* cell) { return isOnScreenAt(cell->position(), step); }) &&
           (cells.empty() || std::ranges::any_of(cells, [&](const CellModel* cell) {
                return !isTrailing(cell->row(), step.row, _board.rowCount()) &&
                       !isTrailing(cell->column(), step.column, _board.columnCount());
            }));
}

std::vector<CellModel*> LongField::ingredientCells() const {
    std::vector<CellModel*> cells;
    for (CellModel* cell : _board.cells())
        if (cell->gem() && GemTypes::isCollectableType(cell->gem()->type()))
            cells.push_back(cell);
    return cells;
}

bool LongField::isAllIngredientsAtBackLines() const {
    const std::vector<CellModel*> cells = ingredientCells();
    const CellPosition back = backDirection();
    return !cells.empty() && std::ranges::all_of(cells, [&](const CellModel* cell) {
        const CellPosition way = directionOf(*cell);
        return (way.row * back.row > 0 || way.column * back.column > 0) && isOnStraightLine(*cell);
    });
}

// Towards the screen before this one; the first lies opposite to the second.
CellPosition LongField::backDirection() const {
    if (_currentPosition != _pathes[_currentStep])
        return _pathes[_currentStep] - _currentPosition;
    if (_currentStep > 0)
        return _pathes[_currentStep - 1] - _currentPosition;
    return _pathes.size() > 1 ? _currentPosition - _pathes[1] : CellPosition();
}

// Where it goes next: balls along their way, all others with gravity.
CellPosition LongField::directionOf(const CellModel& cell) const {
    const CellPosition place = _currentPosition + cell.position();
    if (cell.gem()->type() != GemTypes::BALL)
        return DirectionType::relativePosition(gravityAt(place));
    const BallsSettings* balls = _board.ballsSettings();
    const int next = balls ? balls->getNextCellIndex(*cell.gem(), true) : -1;
    if (next < 0)
        return {};
    const CellPosition way = getCellGlobalPos(*(*balls->getPath(*cell.gem()))[next]).value_or(place) - place;
    return way.row == 0 || way.column == 0 ? way : CellPosition();
}

// Whether the rest of its way on the board has no turn.
bool LongField::isOnStraightLine(const CellModel& cell) const {
    if (cell.gem()->type() == GemTypes::BALL) {
        const BallsSettings& balls = *_board.ballsSettings();
        const int next = balls.getNextCellIndex(*cell.gem());
        if (next < 0)
            return true;
        const std::vector<CellModel*>& way = *balls.getPath(*cell.gem());
        const bool horizontal = way[next]->row() == cell.row();
        for (size_t i = next; i < way.size() && isCellAtCurrentScreen(*way[i]); ++i)
            if (horizontal ? way[i]->row() != cell.row() : way[i]->column() != cell.column())
                return false;
        return true;
    }
    const int gravity = gravityAt(_currentPosition + cell.position());
    const CellModel* next = &cell;
    // Gravity may lead round in a ring.
    for (size_t steps = 0; steps < _board.cells().size() && !next->isBottom(); ++steps) {
        next = next->nextCellsByGravity().front();
        if (gravityAt(_currentPosition + next->position()) != gravity)
            return false;
    }
    return true;
}

// What the level put into cells that the board has not shown before.
void LongField::revealGems() {
    std::vector<std::optional<GemRecord>> gems(_board.cells().size());
    for (size_t i = 0; i < gems.size(); ++i) {
        const CellModel& cell = *_board.cells()[i];
        const CellPosition place = _currentPosition + cell.position();
        if (cell.gem() || !isInside(place))
            continue;
        if (const GemRecord* hidden = std::exchange(_hiddenGems[indexOf(place)], nullptr))
            gems[i] = *hidden;
    }
    _board.updateInitGems(gems);
}
