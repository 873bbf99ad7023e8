// The ways that balls roll along, and how far each ball has come.
#pragma once

#include "match3/board/gems/BaseGemModel.h"

#include <map>
#include <string>
#include <vector>

class CellModel;
class GameFieldModel;

class BallsSettings {
public:
    // A way consists of the cells themselves: it follows them wherever platforms take them.
    explicit BallsSettings(GameFieldModel& board);
    // Cells have come or moved. The ways have followed them already, so only the log is told.
    void syncWithCells() const;

    // The cells of the balls on the board, the ball that came the shortest way first. Good until the next
    // call.
    const std::vector<CellModel*>& findBallsInField();
    // None for a ball without a way.
    const std::vector<CellModel*>* getPath(const BaseGemModel& ball) const;
    // Where on its way the ball goes next; -1 when the way ends, or leads behind doors or off the board.
    int getNextCellIndex(const BaseGemModel& ball, bool ignoreScreen = false) const;
    // None where the way has no such cell, or has it behind doors or off the board.
    CellModel* getCellByPathIndex(const std::vector<CellModel*>& path, int index) const;
    // How many cells of its way the ball has entered.
    int getPassedIndex(const BaseGemModel& ball) const;
    std::map<const BaseGemModel*, int> getPassedIndexes() const; // of every ball that has a way
    // The cell that the ball enters now, or none; the ball then counts as having come that far.
    CellModel* getNextPathStep(const CellModel& cell);

    // Where a piece of path leads; DirectionType::NO for other cells.
    int getPathDirection(const CellModel& cell, bool vertical = false) const;
    // Where balls come from when they enter an exit; DirectionType::NO for other cells.
    int getSpawnPathDirection(const CellModel& cell) const;

private:
    struct Way {
        CellModel* start;
        std::vector<CellModel*> cells;
        std::string key; // of the level file
    };
    struct Ball {
        GemPtr gem;
        const Way* way;
        int passed = 0;
    };

    const Ball* find(const BaseGemModel& gem) const;
    void bind(const CellModel& cell);
    void validate(const Way& way) const;

    GameFieldModel& _board;
    std::vector<Way> _ways;
    std::vector<Ball> _balls;
    std::vector<CellModel*> _found;
};
