#include "match3/board/machinery/LongField.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/machinery/IngredientFollower.h"

#include <algorithm>

LongField::LongField(GameFieldModel& board) : _board(board), _outside(&createCell(CellModelType::CLOSED)) {
    placeScreens();
    hideLaterGems();
    _currentPosition = _prevPosition = _pathes.front();
    showWindow();
}

CellModel& LongField::createCell(int type) {
    CellModel& cell = _storage.emplace_back(type);
    cell.setPosition(-1, -1);
    return cell;
}

// Screens may lie in any direction from the first, and may overlap: the later one's cells then count.
void LongField::placeScreens() {
    const FieldEditorVO& level = _board.level();
    CellPosition last;
    for (const ScreenRecord& screen : level.screens) {
        _pathes.push_back(screen.position);
        _origin = {std::min(_origin.row, screen.position.row),
                   std::min(_origin.column, screen.position.column)};
        last = {std::max(last.row, screen.position.row), std::max(last.column, screen.position.column)};
    }
    _rows = last.row - _origin.row + level.rowCount;
    _columns = last.column - _origin.column + level.columnCount;
    _cells.assign(static_cast<size_t>(_rows) * _columns, nullptr);
    _gravity.assign(_cells.size(), DirectionType::DOWN);

    for (const ScreenRecord& screen : level.screens) {
        for (int i = 0; i < static_cast<int>(screen.cells.size()); ++i) {
            const CellRecord& record = screen.cells[i];
            const CellPosition place{i / level.columnCount, i % level.columnCount};
            CellModel& cell = createCell(record.type);
            cell.rowAtStart = place.row;
            cell.columnAtStart = place.column;
            cell.setSpawnType(record.spawn);
            cell.isMovable = record.type > CellModelType::MOVABLE_CELLS;
            cell.isMovableMainInGroup = record.isMovableMainInGroup;
            _cells[indexOf(screen.position + place)] = &cell;
            _gravity[indexOf(screen.position + place)] = record.gravity;
        }
    }
}

void LongField::hideLaterGems() {
    const FieldEditorVO& level = _board.level();
    _hiddenGems.assign(_cells.size(), nullptr);
    for (const ScreenRecord& screen : std::span(level.screens).subspan(1))
        for (int i = 0; i < static_cast<int>(screen.gems.size()); ++i) {
            const CellPosition place{i / level.columnCount, i % level.columnCount};
            _hiddenGems[indexOf(screen.position + place)] = screen.gems[i] ? &*screen.gems[i] : nullptr;
        }
}

bool LongField::isInside(CellPosition position) const {
    const CellPosition place = position - _origin;
    return place.row >= 0 && place.row < _rows && place.column >= 0 && place.column < _columns;
}

size_t LongField::indexOf(CellPosition position) const {
    const CellPosition place = position - _origin;
    return static_cast<size_t>(place.row) * _columns + place.column;
}

CellModel& LongField::getCellAt(int row, int column) {
    if (!isInside({row, column}))
        return *_outside;
    CellModel*& cell = _cells[indexOf({row, column})];
    if (!cell)
        cell = &createCell(CellModelType::CLOSED);
    return *cell;
}

CellModel& LongField::getCellByFieldId(int screen, CellPosition position) {
    const CellPosition place = _pathes[screen] + position;
    return getCellAt(place.row, place.column);
}

std::optional<CellPosition> LongField::getCellGlobalPos(const CellModel& cell) const {
    if (isCellAtCurrentScreen(cell))
        return _currentPosition + cell.position();
    const auto found = std::ranges::find(_cells, &cell);
    if (found == _cells.end())
        return {};
    const int index = static_cast<int>(found - _cells.begin());
    return _origin + CellPosition{index / _columns, index % _columns};
}

int LongField::gravityAt(CellPosition position) const {
    return isInside(position) ? _gravity[indexOf(position)] : DirectionType::DOWN;
}

bool LongField::isPositionAtScreen(CellPosition position, CellPosition origin) const {
    const CellPosition place = position - origin;
    return place.row >= 0 && place.row < _board.rowCount() && place.column >= 0 &&
           place.column < _board.columnCount();
}

int LongField::getIndexOfScreenContainingCellPos(CellPosition position) const {
    for (size_t screen = 0; screen < _pathes.size(); ++screen)
        if (isPositionAtScreen(position, _pathes[screen]))
            return static_cast<int>(screen);
    return -1;
}

bool LongField::isCellAtCurrentScreen(const CellModel& cell) const {
    return _board.fieldUtils().getCellAt(cell.position()) == &cell;
}

const GeneratorRecord& LongField::generatorSettings() const {
    return _board.level().screens[_currentStep].generator;
}

// Moving

bool LongField::checkLastScreen() {
    const bool last = _currentStep + 1 >= static_cast<int>(_pathes.size());
    _mustMove = !last;
    return last;
}

bool LongField::checkForMove() const {
    return _mustMove || _board.levelType() == LevelType::FULL_DOWN_ELEMENTS;
}

bool LongField::moveNext() {
    _board.context().write(LogLevel::Warning, "", "moveNext");
    _prevPosition = _currentPosition;
    if (_board.levelType() == LevelType::FULL_DOWN_ELEMENTS)
        return IngredientFollower(_board).moveFieldByIngredients();
    return std::exchange(_mustMove, false) && moveLogicNext();
}

bool LongField::moveToStep(int step) {
    if (step < 0 || step >= static_cast<int>(_pathes.size()))
        return false;
    _prevPosition = _currentPosition;
    moveTo(_pathes[step], step);
    return true;
}

void LongField::resetCells() {
    clearAllCellsFromGems();
    hideLaterGems();
    moveToStep(0);
}

void LongField::clearAllCellsFromGems() {
    for (const CellPosition screen : std::span(_pathes).subspan(1))
        for (int row = 0; row < _board.rowCount(); ++row)
            for (int column = 0; column < _board.columnCount(); ++column)
                _cells[indexOf(screen + CellPosition{row, column})]->clearGem();
}

void LongField::showWindow() {
    for (CellModel* cell : _board.cells())
        if (cell)
            cell->setPosition(-1, -1);
    for (int row = 0; row < _board.rowCount(); ++row)
        for (int column = 0; column < _board.columnCount(); ++column)
            _board.fieldUtils().place(getCellAt(_currentPosition.row + row, _currentPosition.column + column),
                                      {row, column});
}

// An ingredient level keeps the goals and the generator of its first screen.
void LongField::moveTo(CellPosition position, int step) {
    _currentPosition = position;
    _currentStep = step;
    showWindow();
    _board.refreshLinks();
    _board.syncBallSettingsWithCells();
    if (_board.levelType() == LevelType::FULL_DOWN_ELEMENTS)
        return revealGems();
    _board.setObjectives(_objectives[step]);
    _board.updateGemGenerator();
    _board.updateInitGems(_board.level().screens[step].gems);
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

void LongField::updateScreenCells() {
    for (CellModel* cell : _board.cells())
        _cells[indexOf(_currentPosition + cell->position())] = cell;
}
