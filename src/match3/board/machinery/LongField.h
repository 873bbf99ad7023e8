// A level larger than the board: every screen's cells in one large grid, and the window that shows a part of
// it. A level of one screen has a window that never moves.
#pragma once

#include "match3/board/cells/CellPosition.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <optional>
#include <vector>

class CellModel;
class GameFieldModel;

class LongField {
public:
    explicit LongField(GameFieldModel& board);

    // Places in the whole level. Where no screen has a cell there is a hole.
    CellModel& getCellAt(int row, int column);
    CellModel& getCellByFieldId(int screen, CellPosition position);
    std::optional<CellPosition> getCellGlobalPos(const CellModel& cell) const;
    int gravityAt(CellPosition position) const;
    // Every cell of the level, row by row; none where no screen has one and nobody asked.
    const std::vector<CellModel*>& longCells() const { return _cells; }

    const std::vector<CellPosition>& pathes() const { return _pathes; } // where each screen lies
    // The first screen that holds the place; -1 where none does.
    int getIndexOfScreenContainingCellPos(CellPosition position) const;
    bool isPositionInWindow(CellPosition position) const { return isOnScreenAt(position, _currentPosition); }
    // Whether the board shows the cell. Cells that it does not show have row and column -1.
    bool isCellAtCurrentScreen(const CellModel& cell) const;

    CellPosition currentPosition() const { return _currentPosition; }
    CellPosition prevPosition() const { return _prevPosition; }
    int currentStep() const { return _currentStep; }
    const GeneratorRecord& generatorSettings() const; // of the current screen

    // False when another screen follows, which the next move then goes to.
    bool checkLastScreen();
    bool checkForMove() const;
    bool moveNext();
    // To a neighbouring screen, whatever the goals say; false where there is none.
    bool moveLogicNext() { return moveToStep(_currentStep + 1); }
    bool moveLogicPrevious() { return moveToStep(_currentStep - 1); }
    // Back to the first screen, the later ones as if they had never been seen.
    void resetCells();
    void clearAllCellsFromGems(); // of all screens but the first
    // Also beyond the window. Holes and what doors shut in are not open.
    bool hasCellOpenedNeighborByDirection(const CellModel& cell, int direction) const;
    // After platforms exchanged cells on the board.
    void updateScreenCells();

private:
    friend class GameFieldModel; // places the cells while it builds the board

    bool isOnScreenAt(CellPosition position, CellPosition origin) const;
    size_t indexOf(CellPosition position) const;
    bool isInside(CellPosition position) const;
    void placeScreens();
    // Shows the cells at this place.
    void moveTo(CellPosition position);
    bool moveToStep(int step);
    void showWindow();
    void hideLaterGems();

    // On ingredient levels the window follows the ingredients, cell by cell from screen to screen.
    bool moveFieldByIngredients(bool forward);
    bool moveOnPath(bool forward);
    bool checkEndScreen();
    bool isMovingValid(CellPosition position) const;
    std::vector<CellModel*> ingredientCells() const;
    bool isAllIngredientsAtBackLines() const;
    CellPosition backDirection() const;
    CellPosition directionOf(const CellModel& ingredient) const;
    bool isOnStraightLine(const CellModel& ingredient) const;
    void revealGems();

    GameFieldModel& _board;
    std::vector<CellPosition> _pathes;
    std::vector<std::vector<ObjectivePtr>> _objectives; // of each screen
    CellPosition _origin;                               // of the grid that holds all screens
    int _rows = 0;
    int _columns = 0;
    std::vector<CellModel*> _cells;
    std::vector<int> _gravity;
    CellPosition _currentPosition;
    CellPosition _prevPosition;
    int _currentStep = 0;
    bool _mustMove = false;
    std::vector<const GemRecord*> _hiddenGems; // of later screens, until the window first shows them
};
