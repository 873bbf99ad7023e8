// Which cells each kind of bomb reaches when it goes off.
#pragma once

#include <vector>

class BaseGemModel;
class CellModel;
class GameFieldModel;

class CombinationsOptions {
public:
    explicit CombinationsOptions(GameFieldModel& board) : _board(board) {}

    // Fills `cells`, which is emptied first. False for a gem that does not go off. A colour bomb takes the
    // colour it clears; a painter bomb repaints its targets at once.
    bool getResultCells(BaseGemModel& gem, std::vector<CellModel*>& cells);
    // The combination type of a blast; -1 for a subtype that makes none.
    static int comboTypeFromSubType(int subType);

private:
    void findCellsOfColor(BaseGemModel& bomb, const CellModel& start, std::vector<CellModel*>& cells);
    void paint(const CellModel& start, std::vector<CellModel*>& cells);
    int choosePaint(const CellModel& start);
    int randomPaint();

    GameFieldModel& _board;
    int _sharedPaint = -1;
    int _lastPaint = -1;
};
