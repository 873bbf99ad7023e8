// The ways that balls roll along, how far each has come, and which one moves next.
#pragma once

#include "match3/board/BaseGemModel.h"
#include "match3/board/FieldEditorVO.h"

#include <unordered_map>
#include <vector>

class CellModel;
class GameFieldModel;

class BallsSettings {
public:
    explicit BallsSettings(GameFieldModel& board);

    // Binds the ways to the cells that now stand where the level started.
    void syncWithCells();
    void fixPlatformPaths();

    // The cells of the balls on the board, the ball that came the shortest way first.
    std::vector<CellModel*> findBallsInField();
    // None for a ball without a way.
    const std::vector<CellModel*>* getPath(const BaseGemModel& ball) const;
    // Where on its way the ball goes next; -1 when that cell cannot be reached now.
    int getNextCellIndex(const BaseGemModel& ball, bool ignoreScreen = false) const;
    CellModel* getCellByPathIndex(const std::vector<CellModel*>& path, int index) const;
    // The cell that the ball enters now, or none; the ball then counts as having come that far.
    CellModel* getNextPathStep(CellModel& cell);
    // Where a piece of path leads; DirectionType::NO for other cells.
    int getPathDirection(const CellModel& cell, bool vertical = false) const;
    int getSpawnPathDirection(const CellModel& cell) const;

private:
    struct Way {
        std::vector<CellModel*> cells;
        int passed = 0;
    };

    GameFieldModel& _board;
    std::vector<BallRecord> _balls;
    std::unordered_map<const BaseGemModel*, Way> _ways;
};
