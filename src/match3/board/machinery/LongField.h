// A level larger than the board: every screen's cells in one large grid, and the window that shows a part of
// it. A level of one screen has a window that never moves.
#pragma once

#include "match3/board/cells/CellModel.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <deque>
#include <optional>
#include <vector>

class GameFieldModel;

class LongField {
public:
    // Makes the cells of all screens, and puts those of the first one on the board.
    explicit LongField(GameFieldModel& board);

    // The goals of each screen, in the order of the screens.
    void addObjectivesForScreen(std::vector<ObjectivePtr> goals) { _objectives.push_back(std::move(goals)); }
    const std::vector<std::vector<ObjectivePtr>>& objectivesLists() const { return _objectives; }

    // Places in the whole level. Where no screen has a cell there is a hole.
    CellModel& getCellAt(int row, int column);
    CellModel& getCellByFieldId(int screen, CellPosition position);
    std::optional<CellPosition> getCellGlobalPos(const CellModel& cell) const;
    int gravityAt(CellPosition position) const;
    void setGravityAt(CellPosition position, int direction) { _gravity[indexOf(position)] = direction; }
    // Every cell of the level, row by row; none where no screen has one and nobody asked.
    const std::vector<CellModel*>& longCells() const { return _cells; }

    const std::vector<CellPosition>& pathes() const { return _pathes; } // where each screen lies
    // The first screen that holds the place; -1 where none does.
    int getIndexOfScreenContainingCellPos(CellPosition position) const;
    // Whether the place lies in a window that begins at `origin`.
    bool isPositionAtScreen(CellPosition position, CellPosition origin) const;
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
    // Shows the cells from this place on, which counts as the screen `step`, and gives them their gems.
    void moveTo(CellPosition position, int step);
    // To the next screen, whatever the goals say; false where there is none.
    bool moveLogicNext() { return moveToStep(_currentStep + 1); }
    // After platforms exchanged cells on the board.
    void updateScreenCells();

    // What nothing in the game asks for: the screen before, and the first one, with the later ones as if they
    // had never been seen.
    bool moveLogicPrevious() { return moveToStep(_currentStep - 1); }
    void resetCells();
    void clearAllCellsFromGems(); // of all screens but the first

private:
    size_t indexOf(CellPosition position) const;
    bool isInside(CellPosition position) const;
    CellModel& createCell(int type);
    void placeScreens();
    bool moveToStep(int step);
    void showWindow();
    void hideLaterGems();
    void revealGems();

    GameFieldModel& _board;
    std::vector<CellPosition> _pathes;
    std::vector<std::vector<ObjectivePtr>> _objectives;
    CellPosition _origin; // of the grid that holds all screens
    int _rows = 0;
    int _columns = 0;
    std::deque<CellModel> _storage; // owns every cell, and never moves one
    CellModel* _outside;            // the hole that stands for every place beyond the grid
    std::vector<CellModel*> _cells;
    std::vector<int> _gravity;
    CellPosition _currentPosition;
    CellPosition _prevPosition;
    int _currentStep = 0;
    bool _mustMove = false;
    std::vector<const GemRecord*> _hiddenGems; // of later screens, until the window first shows them
};
