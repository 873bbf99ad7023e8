// Blocks of cells that fly from place to place with everything on them.
#pragma once

#include "match3/board/cells/CellPosition.h"
#include "match3/board/level/FieldEditorVO.h"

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
    // The cell that leads the block; none on a level that forgot it, where the platform never flies.
    CellModel* initiator() const { return _initiator; }
    const std::vector<CellModel*>& cellsBlock() const { return _block; }
    // Where on the board its main cell goes with the next hop.
    std::optional<CellPosition> currentFlyPathPosition() const { return _target; }
    bool isReadyToFly() const;
    bool canMoving() const;
    // Whether the block covers the place now or at any stop of its way.
    bool isCellIsPlatformWaypoint(int row, int column) const;

    // Starts its way anew where the platform was out of sight.
    void bind();
    // Counts a move, unless the platform is out of sight.
    void recalculateByStep();
    void fillCurrentDistancePosition();
    // Exchanges its cells with those ahead. Returns every cell that has a new place, the block's own first.
    std::vector<CellModel*> moveCellsModelToNextPoint();
    void resetPeriodStep();
    void removeCell(const CellModel& cell) { std::erase(_block, &cell); }

    // The hops that are to follow its next one. A flight that was blocked leaves them for the next flight.
    int currentStep;

private:
    CellPosition place(const CellModel& cell) const; // in the whole level
    void findWay();

    PlatformRecord _record;
    GameFieldModel& _board;
    std::vector<CellPosition> _path; // in the whole level
    std::vector<CellModel*> _block;
    CellModel* _initiator = nullptr;
    std::optional<CellPosition> _target;
    int _distance = 0; // the stop it flies to next
    int _periodStep = 0;
    bool _active = false; // the board shows it
};

class PlatformsModel {
public:
    explicit PlatformsModel(GameFieldModel& board);

    bool hasPlatforms() const { return !_platforms.empty(); }
    // After the board got new gems, or shows another screen.
    void syncFlyingSettingsWithCells();
    // Once a move: finds out which platforms are due.
    void updateStepMehanics();
    const std::vector<FlyingCellSettingModel*>& activeMovableCells() const { return _active; }
    bool hasMovableCells() const { return !_active.empty(); }
    bool hasAnyPlatformToMoveThisTurn() const;
    // After a flight: every platform that was due starts to count again.
    void clearActiveMovableCells();

    bool isCellIsWaypoint(int row, int column) const;
    bool isCellIsMaster(const CellModel& cell) const;
    // Takes the cell out of its platform; a main cell stays.
    void removeCell(const CellModel& cell);

private:
    std::vector<FlyingCellSettingModel> _platforms;
    std::vector<FlyingCellSettingModel*> _active;
};
