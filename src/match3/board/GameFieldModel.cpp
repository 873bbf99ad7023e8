#include "match3/board/GameFieldModel.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/BallsSettings.h"
#include "match3/board/machinery/DoorsController.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/board/machinery/ReedController.h"
#include "match3/board/machinery/TimerBombModel.h"

#include <algorithm>
#include <cmath>
#include <limits>

static constexpr int POINTS_PER_PERCENT = 100;

GameFieldModel::GameFieldModel(std::shared_ptr<const FieldEditorVO> level, BoardContext context)
    : _level(std::move(level)),
      _context(std::move(context)),
      _fieldUtils(_context),
      _combinationsOptions(*this),
      _scoreTargets(_level->scoreTargets),
      _stars(std::numeric_limits<double>::quiet_NaN()),
      _longField(std::make_unique<LongField>(*this)),
      _doors(std::make_unique<DoorsController>(*this)),
      _reeds(std::make_unique<ReedController>(_fieldUtils)),
      _guns(std::make_unique<GunEntitiesController>(*this)) {
    for (const std::string& remark : _level->remarks)
        _context.error("[GameFieldModel] " + remark);
    setCount(_level->count);
    buildCells();
    buildObjectives();
    _platforms = std::make_unique<PlatformsModel>(*this);
    if (_level->hasBallConfig)
        _balls = std::make_unique<BallsSettings>(*this);
    _timerBombs = std::make_unique<TimerBombModel>(_level->screens.front().generator.timerBombs, _fieldUtils);
    if (checkIsBossLevel())
        _boss = std::make_unique<BossLevelModel>(*_level->boss);
}

GameFieldModel::~GameFieldModel() = default;

std::unique_ptr<GameFieldModel> GameFieldModel::clone(BoardContext context) const {
    return std::make_unique<GameFieldModel>(_level, std::move(context));
}

// Cells

void GameFieldModel::buildCells() {
    _fieldUtils._rowCount = _level->rowCount;
    _fieldUtils._columnCount = _level->columnCount;
    _fieldUtils._cellViewWidth = _level->cellViewWidth;
    _fieldUtils._cellViewHeight = _level->cellViewHeight;
    _fieldUtils._cells.assign(static_cast<size_t>(rowCount()) * columnCount(), nullptr);
    _gravity.assign(_fieldUtils._cells.size(), DirectionType::DOWN);
    _longField->placeScreens();
    _fieldUtils.setRealFieldSize();

    for (const FeatureRecord& feature : _level->cellFeatures)
        _longField->getCellByFieldId(feature.screen, feature.position)
            .addFeature(CellFeatureModel::create(feature, _context));
    for (const DoorRecord& door : _level->doors)
        _longField->getCellByFieldId(door.screen, door.position)
            .addFeature(CellFeatureModel::createDoor(door.direction, door.color));
    refreshLinks();
}

CellModel& GameFieldModel::closedCell() {
    if (!_outside) {
        _outside = &createCell(CellModelType::CLOSED);
        _outside->setPosition(-1, -1);
    }
    return *_outside;
}

void GameFieldModel::refreshLinks() {
    for (CellModel* cell : cells()) {
        std::array<CellModel*, DirectionType::COUNT> neighbors;
        for (int direction = 0; direction < DirectionType::COUNT; ++direction)
            neighbors[direction] = _fieldUtils.getCellAt(cell->position() + DirectionType::STEPS[direction]);
        cell->link(neighbors);
    }
    for (size_t i = 0; i < _gravity.size(); ++i) {
        if (!_level->doors.empty())
            cells()[i]->findReachable();
        cells()[i]->initGravity(_gravity[i]);
    }
    for (CellModel* cell : cells())
        cell->findPrevious();
    findFallingOrder();
    findIncomingPositions();
    findClosedAreas();
}

void GameFieldModel::exchangeCells(CellModel& a, CellModel& b) {
    const CellPosition place = a.position();
    a.setPosition(b.row(), b.column());
    b.setPosition(place.row, place.column);
    for (CellModel* cell : {&a, &b})
        _fieldUtils._cells[static_cast<size_t>(cell->row()) * columnCount() + cell->column()] = cell;
}

// Layer by layer from where gems come to rest. A cell joins once everything that it falls into is listed, and
// once for each of those in the last layer.
void GameFieldModel::findFallingOrder() {
    const auto isListed = [](const CellModel* cell) { return cell->_listed; };
    _fallingOrder.clear();
    for (CellModel* cell : cells())
        if ((cell->_listed = cell->isBottom()))
            _fallingOrder.push_back(cell);

    for (size_t begin = 0; begin < _fallingOrder.size();) {
        const size_t end = _fallingOrder.size();
        for (size_t i = begin; i < end; ++i) {
            CellModel* cell = _fallingOrder[i];
            if (std::find(_fallingOrder.begin() + begin, _fallingOrder.begin() + i, cell) !=
                _fallingOrder.begin() + i)
                continue;
            for (CellModel* previous : cell->strongPrevCellsByGravity())
                if (std::ranges::all_of(previous->nextCellsByGravity(), isListed))
                    _fallingOrder.push_back(previous);
        }
        for (size_t i = end; i < _fallingOrder.size(); ++i)
            _fallingOrder[i]->_listed = true;
        begin = end;
    }
}

// From the top of the falling order down, so that whatever leads to a cell is known before it.
void GameFieldModel::findIncomingPositions() {
    for (CellModel* cell : cells()) {
        cell->incomingPosesBitMatrix = CellBitMatrix(rowCount());
        cell->incomingPosesBitMatrix.addPosition(cell->row(), cell->column());
    }
    for (size_t i = _fallingOrder.size(); i-- > 0;)
        for (const CellModel* previous : _fallingOrder[i]->prevCellsByGravity())
            _fallingOrder[i]->incomingPosesBitMatrix.addMatrix(previous->incomingPosesBitMatrix);
}

// Floods the board from its outer edge: what closed doors keep dry is a closed area. Holes carry the flood.
void GameFieldModel::findClosedAreas() {
    if (_level->doors.empty())
        return;
    std::vector<CellModel*> flooded;
    std::vector<bool> isFlooded(cells().size());
    const auto flood = [&](CellModel* cell) {
        const size_t index = static_cast<size_t>(cell->row()) * columnCount() + cell->column();
        if (!isFlooded[index])
            flooded.push_back(cell);
        isFlooded[index] = true;
    };
    for (CellModel* cell : cells())
        for (int side : DirectionType::SIDES)
            if (!cell->strongNeighbors()[side] && !cell->hasClosedDoorByDirection(side))
                flood(cell);
    for (size_t i = 0; i < flooded.size(); ++i)
        for (int side : DirectionType::SIDES)
            if (CellModel* neighbor = flooded[i]->getNeighborAt(side))
                flood(neighbor);
    for (size_t i = 0; i < isFlooded.size(); ++i)
        cells()[i]->setInClosedByDoorsArea(!isFlooded[i]);
}

int GameFieldModel::getGravityInCell(int row, int column) const {
    return _fieldUtils.getCellAt(row, column) ? _gravity[static_cast<size_t>(row) * columnCount() + column]
                                              : DirectionType::NO;
}

bool GameFieldModel::hasEntityType(int type) const {
    return std::ranges::find(_level->entityTypes, type) != _level->entityTypes.end();
}

const std::vector<double>& GameFieldModel::chances() const {
    return _longField->generatorSettings().chances;
}

const std::vector<double>& GameFieldModel::cocoonChances() const {
    return _longField->generatorSettings().cocoonChances;
}

// Goals

// The oldest rules take a level's row of four for a column, and its column for a row.
static void turnLinesOfFour(ObjectiveRecord& goal) {
    const auto turned = [](int bomb) {
        return bomb == GemSubType::H_BOMB ? GemSubType::V_BOMB : GemSubType::H_BOMB;
    };
    if (goal.isLineOfFour)
        goal.subType = turned(goal.subType);
    if (goal.isRewardLineOfFour)
        goal.rewardSubType = turned(goal.rewardSubType);
}

void GameFieldModel::buildObjectives() {
    for (const ScreenRecord& screen : _level->screens) {
        std::vector<ObjectivePtr> objectives;
        for (ObjectiveRecord record : screen.objectives) {
            if (gemOptions().optionKey() == OptionsSetKeys::PELLOMA)
                turnLinesOfFour(record);
            // A repeated goal is one goal for each of its stages.
            for (int stage = record.iteration; stage >= std::min(record.iteration, 1); --stage) {
                const auto objective = std::make_shared<LevelObjectiveVO>(record);
                objective->iteration = stage;
                objective->isActual = record.isActual && stage == 0;
                _objectiveListeners.push_back(
                    objective->on(BaseGameFieldEvent::GAME_OBJECTIVE_CHANGE, [this] { updateCompletion(); }));
                objectives.push_back(objective);
            }
        }
        std::ranges::stable_sort(objectives, {}, [](const ObjectivePtr& one) { return one->iteration; });
        if (!objectives.empty())
            objectives.front()->isActual = true;
        _longField->_objectives.push_back(std::move(objectives));
    }
    _objectives = _longField->_objectives.front();
}

void GameFieldModel::updateCompletion() {
    int target = 0;
    int collected = 0;
    bool done = true;
    for (const ObjectivePtr& objective : _objectives) {
        target += objective->objectiveCount();
        collected += objective->currentCount();
        // The next stage begins when everything before it is complete.
        if (done)
            objective->isActual = true;
        done = done && objective->percentComplete() >= 1;
    }
    _completePercent = target ? static_cast<int>(collected * 100.0 / target) : 0;
    _stars = getStarsFromPercents(_completePercent);
    points = _completePercent * POINTS_PER_PERCENT + bonusPoints;
    dispatch(BaseGameFieldEvent::GAME_TOTALOBJECTIVE_CHANGE);
}

double GameFieldModel::getStarsFromPercents(double percent) const {
    if (_scoreTargets.size() != 3)
        return 0;
    // Between two stars, as far as the way between their targets; equal targets are reached together.
    const auto part = [&](double from, double to) {
        return to > from ? (percent - from) / (to - from) : 1.0;
    };
    const auto& targets = _scoreTargets;
    if (percent <= targets[0])
        return part(0, targets[0]);
    if (percent <= targets[1])
        return 1 + part(targets[0], targets[1]);
    return 2 + part(targets[1], targets[2]);
}

// Counters

void GameFieldModel::setCount(int count) {
    _count = count;
    if (_startCount == -1)
        _startCount = count;
}

void GameFieldModel::addCount(int count) {
    setCount(_count + count);
    _additionalCount += count;
}

void GameFieldModel::saveCount() {
    if (_countAfterWin == -1)
        _countAfterWin = _count;
}
