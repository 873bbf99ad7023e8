/*
 * Builds the board of one level from its shared record and keeps up to date what follows from it:
 * links between cells, falling order, goal progress and counters. The constructor makes cells,
 * features and goals but no gems; addCellEntityModelGenerator then creates the generator and runs
 * the first fill. When links may have changed, refreshLinks works out neighbours, gravity, falling
 * order and closed areas anew, in that order. Goals report changes through listeners, and
 * updateCompletion turns these into percent, stars and points before it dispatches an event of its
 * own.
 */
#include "match3/board/GameFieldModel.h"

#include "match3/board/BoardFill.h"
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

// FieldUtils keeps a reference to its context, so it gets the member and not the parameter, which
// is moved from by then. This relies on `_level`, `_context` and `_fieldUtils` being declared in
// that order, since members are initialised in order of declaration.
GameFieldModel::GameFieldModel(std::shared_ptr<const FieldEditorVO> level, BoardContext context)
    : _level(std::move(level)),
      _context(std::move(context)),
      _fieldUtils(*_level, _context),
      _combinationsOptions(*this),
      _fallingStep(_fieldUtils),
      _scoreTargets(_level->scoreTargets),
      _stars(std::numeric_limits<double>::quiet_NaN()) {
    // The first makes the cells, and each may ask for what stands before it.
    _longField = std::make_unique<LongField>(*this);
    _doors = std::make_unique<DoorsController>(*this);
    _reeds = std::make_unique<ReedController>(_fieldUtils);
    _guns = std::make_unique<GunEntitiesController>(*this);
    for (const std::string& remark : _level->remarks)
        _context.write(LogLevel::Error, "", "[GameFieldModel] " + remark);
    setCount(_level->count);
    // Needs `_longField` and `_doors`, because buildCells ends in refreshLinks, which uses both.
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

// The two boards share the read-only level record. Gems, goal progress and counters are not
// carried over.
std::unique_ptr<GameFieldModel> GameFieldModel::clone(BoardContext context) const {
    return std::make_unique<GameFieldModel>(_level, std::move(context));
}

// Cells

void GameFieldModel::buildCells() {
    // On a hole it would catch the gems that fall through.
    for (const FeatureRecord& feature : _level->cellFeatures)
        if (CellModel& cell = _longField->getCellByFieldId(feature.screen, feature.position);
            cell.ableToContain())
            cell.addFeature(CellFeatureModel::create(feature, _context));
    // Unlike the features above, doors are added without asking ableToContain. They must be in
    // place before refreshLinks, which ends with checkClosedAreas.
    for (const DoorRecord& door : _level->doors)
        _longField->getCellByFieldId(door.screen, door.position)
            .addFeature(CellFeatureModel::createDoor(door.direction, door.color));
    refreshLinks();
}

// A completed goal is kept only as a fallback, and an unfinished one found later replaces it. If A
// and B are complete and C is not, and all want the entity, A is kept, B skipped and C returned;
// without C the answer is A, not null.
LevelObjectiveVO* GameFieldModel::objectiveOf(const FieldEntity& entity) const {
    LevelObjectiveVO* wanted = nullptr;
    for (const ObjectivePtr& objective : _objectives) {
        if ((wanted && objective->hasCompleted()) || !entity.isRequiredBy(*objective))
            continue;
        wanted = objective.get();
        if (!wanted->hasCompleted())
            break;
    }
    return wanted;
}

// Only gems now on the board are summed, so the gem count can also fall when one leaves. Compare
// versions for equality, not for order.
BoardVersion GameFieldModel::version() const {
    BoardVersion version{.links = _linkChanges};
    for (const CellModel* cell : cells()) {
        version.cells += cell->changes();
        if (const BaseGemModel* gem = cell->gem())
            version.gems += gem->changes();
    }
    return version;
}

// Each pass finishes for the whole board before the next begins, so a later pass can read what an
// earlier one left on any cell.
void GameFieldModel::refreshLinks() {
    ++_linkChanges;
    for (CellModel* cell : cells()) {
        std::array<CellModel*, DirectionType::COUNT> neighbors;
        for (int direction = 0; direction < DirectionType::COUNT; ++direction)
            neighbors[direction] = _fieldUtils.getCellAt(cell->position() + DirectionType::STEPS[direction]);
        cell->fillNeighborCells(neighbors);
    }
    // Gravity is stored by place in the level, not in the window: with the window at row 5, the
    // cell in row 2 takes the gravity of row 7.
    for (CellModel* cell : cells())
        cell->initGravity(_longField->gravityAt(_longField->currentPosition() + cell->position()));
    for (CellModel* cell : cells())
        cell->findPreviousCells();
    // The order has to be rebuilt first, since findIncomingPositions walks along it.
    findFallingOrder();
    findIncomingPositions();
    _doors->checkClosedAreas();
}

// Layer by layer from where gems come to rest. A cell joins once everything that it falls into is listed, and
// once for each of those in the last layer.
void GameFieldModel::findFallingOrder() {
    CellBitMatrix listed(rowCount());
    const auto isListed = [&](const CellModel* cell) {
        return listed.hasPosition(cell->row(), cell->column());
    };
    _fallingOrder.clear();
    std::ranges::copy_if(cells(), std::back_inserter(_fallingOrder), &CellModel::isBottom);

    for (size_t begin = 0; begin < _fallingOrder.size();) {
        const size_t end = _fallingOrder.size();
        // The whole layer is marked before any of its cells looks upward. A cell that leads into
        // two cells of this layer therefore finds both listed, and joins once for each; if one of
        // them comes in a later layer, it waits for that layer.
        for (size_t i = begin; i < end; ++i)
            listed.addPosition(_fallingOrder[i]->row(), _fallingOrder[i]->column());
        // Indexes rather than iterators, because push_back may move the storage.
        for (size_t i = begin; i < end; ++i) {
            CellModel* cell = _fallingOrder[i];
            // A cell that stands twice in the layer is expanded only at its first place. Otherwise
            // each layer above would repeat its cells again.
            if (std::find(_fallingOrder.begin() + begin, _fallingOrder.begin() + i, cell) !=
                _fallingOrder.begin() + i)
                continue;
            for (CellModel* previous : cell->strongPrevCellsByGravity())
                if (std::ranges::all_of(previous->nextCellsByGravity(), isListed))
                    _fallingOrder.push_back(previous);
        }
        begin = end;
    }
}

// From the top of the falling order down, so that whatever leads to a cell is known before it.
void GameFieldModel::findIncomingPositions() {
    for (CellModel* cell : cells())
        cell->forgetIncoming(rowCount());
    // The test comes before the decrement, so the unsigned index runs down to 0 and stops without
    // wrapping; an empty order does nothing.
    for (size_t i = _fallingOrder.size(); i-- > 0;)
        for (const CellModel* previous : _fallingOrder[i]->prevCellsByGravity())
            _fallingOrder[i]->addIncomingOf(*previous);
}

// The place is checked against the board's own size, before the window's offset is added.
int GameFieldModel::getGravityInCell(int row, int column) const {
    if (!_fieldUtils.getCellAt(row, column))
        return DirectionType::NO;
    return _longField->gravityAt(_longField->currentPosition() + CellPosition{row, column});
}

void GameFieldModel::moveField() {
    hasMoved = _longField->moveNext();
}

void GameFieldModel::syncBallSettingsWithCells() {
    if (_balls)
        _balls->syncWithCells();
}

// Gems

void GameFieldModel::addCellEntityModelGenerator() {
    std::string line = "[GameFieldModel] addCellEntityModelGenerator :: Level: " + std::to_string(id());
    if (const std::optional<SpawnRule>& bugs = _longField->generatorSettings().bugs)
        line += " bugSettings: period " + std::to_string(bugs->period) + ", min " + std::to_string(bugs->min);
    _context.info(line);
    // Must be set before updateInitGems, which fills nothing while there is no generator.
    _generator = std::make_unique<GemModelGenerator>(*this);
    _generator->init();
    syncBallSettingsWithCells();
    updateInitGems(_level->screens.front().gems);
}

void GameFieldModel::updateGemGenerator() {
    if (_generator)
        _generator->init();
}

void GameFieldModel::updateInitGems(std::span<const std::optional<GemRecord>> gems) {
    // Runs even without a generator; only the fill depends on one.
    _platforms->syncFlyingSettingsWithCells();
    if (_generator)
        BoardFill(*this).fillInitGems(gems);
}

// Uses the bonuses up in list order and lowers the caller's counts. With counts 2 and 1, the first
// two suitable gems get the first kind and the third gem the second. If suitable gems run out, the
// counts left over show what was not placed.
void GameFieldModel::fillStartBonusGems(std::vector<StartGemBonusVO>& bonuses) {
    std::vector<CellModel*> shuffled(cells().begin(), cells().end());
    random().shuffle(shuffled);
    for (CellModel* cell : shuffled) {
        BaseGemModel* gem = cell->gem();
        if (!gem || cell->hasBlockGemFeature() || !GemTypes::isTrueColorType(gem->type()) ||
            gem->subType() != GemSubType::SIMPLE || gem->count() != -1)
            continue;
        const auto bonus =
            std::ranges::find_if(bonuses, [](const StartGemBonusVO& one) { return one.count > 0; });
        if (bonus == bonuses.end())
            return;
        gem->setSubType(bonus->type);
        --bonus->count;
    }
}

bool GameFieldModel::checkIsPredefinedGem(const BaseGemModel& gem) const {
    // Without this check a wrong column would read a neighbouring row: with 9 columns, row 2 and
    // column -1 give index 17, the last place of row 1.
    if (!_fieldUtils.getCellByEntity(gem))
        return false;
    const std::optional<GemRecord>& record =
        _level->screens.front().gems[static_cast<size_t>(gem.row()) * columnCount() + gem.column()];
    return record && record->type != GemTypes::DEFAULT_GEM_TYPE;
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

void GameFieldModel::buildObjectives() {
    for (const ScreenRecord& screen : _level->screens) {
        std::vector<ObjectivePtr> objectives;
        for (ObjectiveRecord record : screen.objectives) {
            gemOptions().readGoal(record);
            // A repeated goal is one goal for each of its stages.
            for (int stage = record.iteration; stage >= std::min(record.iteration, 1); --stage) {
                // An iteration of 3 gives the stages 3, 2 and 1, while 0 gives the single stage 0.
                const auto objective = std::make_shared<LevelObjectiveVO>(record);
                objective->iteration = stage;
                objective->isActual = record.isActual && stage == 0;
                // Goals of all screens are listened to, but updateCompletion adds up only those in
                // `_objectives`.
                _objectiveListeners.push_back(
                    objective->on(BaseGameFieldEvent::GAME_OBJECTIVE_CHANGE, [this] { updateCompletion(); }));
                objectives.push_back(objective);
            }
        }
        // Puts earlier stages first and keeps the record order within a stage. A goal with
        // iteration 2 followed by one with 0 becomes stage 0 of the second, then stages 1 and 2 of
        // the first.
        std::ranges::stable_sort(objectives, {}, [](const ObjectivePtr& one) { return one->iteration; });
        if (!objectives.empty())
            objectives.front()->isActual = true;
        // Screens without goals add an empty list too, so the lists stay in step with the screens.
        _longField->addObjectivesForScreen(std::move(objectives));
    }
    _objectives = _longField->objectivesLists().front();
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
        // Updated after the goal's own turn, so the first unfinished goal still becomes actual and
        // holds back those behind it. Nothing here sets isActual back to false.
        done = done && objective->percentComplete() >= 1;
    }
    // Cut down, not rounded: 199 of 200 gives 99. Without any target the percentage is 0 and
    // nothing is divided.
    _completePercent = target ? static_cast<int>(collected * 100.0 / target) : 0;
    _stars = getStarsFromPercents(_completePercent);
    points = _completePercent * POINTS_PER_PERCENT + bonusPoints;
    // Comes last, so that listeners read the new percent, stars and points.
    dispatch(BaseGameFieldEvent::GAME_TOTALOBJECTIVE_CHANGE);
}

// With targets 30, 60 and 100, 15 percent gives 0.5 stars, 45 gives 1 + 15/30 = 1.5 and 80 gives 2
// + 20/40 = 2.5. A list that does not hold three targets gives 0.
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
    // -1 means not set yet: the constructor's call fixes the start count, and later calls leave it
    // alone.
    if (_startCount == -1)
        _startCount = count;
}

// With a start of 20 and 12 left, adding 5 gives a count of 17 and an additional count of 5; the
// start count stays 20.
void GameFieldModel::addCount(int count) {
    setCount(_count + count);
    _additionalCount += count;
}

void GameFieldModel::saveCount() {
    // A later call does not overwrite the value saved first.
    if (_countAfterWin == -1)
        _countAfterWin = _count;
}
