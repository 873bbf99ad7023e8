// Blocks of cells that fly from place to place with everything on them.
#pragma once

#include "match3/board/CellPosition.h"
#include "match3/board/FieldEditorVO.h"

#include <optional>
#include <vector>

class CellModel;
class GameFieldModel;

// One platform: its way, its cells, and when it flies next.
class FlyingCellSettingModel {
public:
    FlyingCellSettingModel(const PlatformRecord& record, GameFieldModel& board);

    int type() const { return _record.type; }
    int speed() const { return _record.speed; }
    CellModel* initiator() const { return _initiator; }
    const std::vector<CellModel*>& cellsBlock() const { return _block; }
    // Where its main cell goes with the next hop.
    std::optional<CellPosition> currentFlyPathPosition() const { return _target; }
    bool isReadyToFly() const;
    bool canMoving() const;
    bool isCellIsPlatformWaypoint(int row, int column) const;

    void bind(CellModel& cell);
    void recalculateByStep();
    void fillCurrentDistancePosition();
    void fillCellsOnPlatformPath();
    const std::vector<CellModel*>& moveCellsModelToNextPoint();
    void resetPeriodStep();
    void removeCell(CellModel& cell);

    int currentStep = 0; // hops still to make in the running flight

private:
    PlatformRecord _record;
    GameFieldModel& _board;
    std::vector<CellPosition> _path;
    std::vector<CellPosition> _waypoints;
    std::vector<CellModel*> _block;
    CellModel* _initiator = nullptr;
    std::optional<CellPosition> _target;
    int _distance = 0;
    int _periodStep = 0;
    bool _active = false;
};

class PlatformsModel {
public:
    explicit PlatformsModel(GameFieldModel& board);

    bool hasPlatforms() const { return !_platforms.empty(); }
    void syncFlyingSettingsWithCells();
    // Once a move.
    void updateStepMehanics();
    std::vector<FlyingCellSettingModel*>& activeMovableCells() { return _active; }
    bool hasAnyPlatformToMoveThisTurn() const;
    bool isCellIsWaypoint(int row, int column) const;
    bool isCellIsMaster(const CellModel& cell) const;
    void removeCell(CellModel& cell);

private:
    GameFieldModel& _board;
    std::vector<FlyingCellSettingModel> _platforms;
    std::vector<FlyingCellSettingModel*> _active; // due this turn
};
