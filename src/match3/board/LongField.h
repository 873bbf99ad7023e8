// A level larger than the board: every screen's cells in one large grid, and the window that shows a part of
// it. A level of one screen has a window that never moves.
#pragma once

#include "match3/board/CellPosition.h"
#include "match3/board/FieldEditorVO.h"
#include "match3/board/LevelObjectiveVO.h"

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
    const std::vector<CellPosition>& pathes() const { return _pathes; } // where each screen lies
    // -1 where no screen does.
    int getIndexOfScreenContainingCellPos(CellPosition position) const;
    bool isPositionInWindow(CellPosition position) const;
    // Whether the board shows the cell; those it does not show have no row and no column there.
    bool isCellAtCurrentScreen(const CellModel& cell) const;

    CellPosition currentPosition() const { return _currentPosition; }
    CellPosition prevPosition() const { return _prevPosition; }
    int currentStep() const { return _currentStep; }
    const GeneratorRecord& generatorSettings() const; // of the current screen

    // False when another screen follows, which the next move then goes to.
    bool checkLastScreen();
    bool checkForMove() const;
    bool moveNext();
    // After platforms exchanged cells on the board.
    void updateScreenCells();

private:
    friend class GameFieldModel; // fills it while the board is built

    void moveTo(CellPosition position);

    GameFieldModel& _board;
    std::vector<CellPosition> _pathes;
    std::vector<std::vector<ObjectivePtr>> _objectives; // of each screen
    int _rows = 0;
    int _columns = 0;
    std::vector<CellModel*> _cells; // of the whole level, row by row
    std::vector<int> _gravity;
    CellPosition _currentPosition;
    CellPosition _prevPosition;
    int _currentStep = 0;
    bool _mustMove = false;
};
