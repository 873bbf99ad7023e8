// The board of one level: its cells, goals and counters, and whatever moves, shoots or grows on it.
#pragma once

#include "match3/board/BoardContext.h"
#include "match3/board/BoardEvents.h"
#include "match3/board/FallingStep.h"
#include "match3/board/FieldUtils.h"
#include "match3/board/gems/CombinationsOptions.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

class BallsSettings;
class BossLevelModel;
class DoorsController;
class GemModelGenerator;
class GunEntitiesController;
class LongField;
class PlatformsModel;
class ReedController;
class TimerBombModel;

// Turns `count` gems of the first fill into specials of a kind.
struct StartGemBonusVO {
    int type;
    int count;
};

// Counts what happens on a board. While it stays the same, so does whatever matches there.
struct BoardVersion {
    unsigned links = 0;
    unsigned cells = 0;
    unsigned gems = 0;
    bool operator==(const BoardVersion&) const = default;
};

// What the turns and the lesson of a level remember. The board only holds it.
struct TurnMemory {
    std::vector<GemPtr> availableCombination; // the gems of a move that the player could make
    std::optional<std::pair<CellPosition, CellPosition>> availableCombinationSwap;
    GemPtr activateInteractiveEntity; // a chain gem that was tapped
    bool shuffling = false;           // the last look for a move had to shuffle
    bool hasMoved = false;            // the window went on this turn
    int currentTutorialStep = 0;
};

class GameFieldModel : public EventDispatcher, public TurnMemory {
public:
    // Builds the board without gems; `addCellEntityModelGenerator` fills it.
    explicit GameFieldModel(std::shared_ptr<const FieldEditorVO> level,
                            BoardContext context = BoardContext());
    ~GameFieldModel() override;

    // A fresh board of the same level.
    std::unique_ptr<GameFieldModel> clone(BoardContext context) const;

    const FieldEditorVO& level() const { return *_level; }
    int id() const { return _level->id; }
    int levelType() const { return _level->levelType; }
    bool checkIsBossLevel() const { return _level->isBossLevel(); }
    BoardContext& context() { return _context; }
    Random& random() { return _context.random; }
    const GemOptions& gemOptions() const { return *_context.gemOptions; }
    CombinationsOptions& combinationsOptions() { return _combinationsOptions; }

    // Cells.
    FieldUtils& fieldUtils() { return _fieldUtils; }
    const FieldUtils& fieldUtils() const { return _fieldUtils; }
    std::span<CellModel* const> cells() const { return _fieldUtils.cells(); }
    int rowCount() const { return _fieldUtils.rowCount(); }
    int columnCount() const { return _fieldUtils.columnCount(); }
    // In falling order: where gems come to rest first, then the cells above them. The cells of a gravity ring
    // are left out; a cell with two ways out may come twice.
    std::span<CellModel* const> cellsListByPriority() const { return _fallingOrder; }
    FallingStep& fallingStep() { return _fallingStep; }
    // After a door, a platform or the window changed: neighbours, gravity and the areas that closed doors
    // shut off, always together.
    void refreshLinks();
    BoardVersion version() const;
    int getGravityInCell(int row, int column) const;
    // Takes the window of a level with several screens on, if it can go; `hasMoved` then tells.
    void moveField();
    void syncBallSettingsWithCells();

    // Gems. Without a generator nothing fills the board, at the start or later.
    void addCellEntityModelGenerator();
    GemModelGenerator& gemModelGenerator() { return *_generator; }
    bool hasGemModelGenerator() const { return _generator != nullptr; }
    void updateGemGenerator();
    // Puts gems into the empty cells; none for a cell that stays as it is.
    void updateInitGems(std::span<const std::optional<GemRecord>> gems);
    void fillStartBonusGems(std::vector<StartGemBonusVO>& bonuses);
    // Whether the level itself placed a definite gem there.
    bool checkIsPredefinedGem(const BaseGemModel& gem) const;
    const std::vector<int>& entityTypes() const { return _level->entityTypes; }
    bool hasEntityType(int type) const;
    const std::vector<double>& chances() const;
    const std::vector<double>& cocoonChances() const;

    // Goals of the current screen.
    const std::vector<ObjectivePtr>& objectives() const { return _objectives; }
    void setObjectives(std::vector<ObjectivePtr> objectives) { _objectives = std::move(objectives); }
    // Of several goals that want it, the first that is not complete; none where no goal does.
    LevelObjectiveVO* objectiveOf(const FieldEntity& entity) const;
    int completeTasksPercent() const { return _completePercent; }
    double getStarsFromPercents(double percent) const;
    double stars() const { return _stars; } // not a number until something was collected
    const std::vector<int>& scoreTargets() const { return _scoreTargets; }
    void setScoreTargets(std::vector<int> targets) { _scoreTargets = std::move(targets); }
    int points = 0;
    int bonusPoints = 0;

    // Moves left, or seconds on a time level.
    int count() const { return _count; }
    void setCount(int count);
    int startCount() const { return _startCount; }
    int additionalCount() const { return _additionalCount; }
    void addCount(int count);
    int countAfterWin() const { return _countAfterWin; }
    void saveCount();
    // How many freezes run: while one does, moves cost nothing and the counter shows its seconds.
    int freezeStepOrTimeCounter = 0;
    int freezeSecondsLeft = 0;
    int shownCount() const { return freezeStepOrTimeCounter ? freezeSecondsLeft : _count; }

    // What belongs to some levels only; none elsewhere.
    BossLevelModel* bossLevelModel() { return _boss.get(); }
    BallsSettings* ballsSettings() { return _balls.get(); }
    // What every board has.
    TimerBombModel& timerBombModel() { return *_timerBombs; }
    PlatformsModel& platformsModel() { return *_platforms; }
    LongField& longField() { return *_longField; }
    GunEntitiesController& gunsController() { return *_guns; }
    ReedController& reedController() { return *_reeds; }
    DoorsController& doorsController() { return *_doors; }
    bool hasLongField() const { return _level->hasLongField(); }

protected:
    std::shared_ptr<const FieldEditorVO> _level;

private:
    void buildCells();
    void buildObjectives();
    void findFallingOrder();
    void findIncomingPositions();
    void updateCompletion();

    BoardContext _context;
    FieldUtils _fieldUtils;
    CombinationsOptions _combinationsOptions;
    FallingStep _fallingStep;
    std::vector<CellModel*> _fallingOrder;
    unsigned _linkChanges = 0;
    std::vector<ObjectivePtr> _objectives;
    std::vector<Listener> _objectiveListeners;
    std::vector<int> _scoreTargets;
    int _completePercent = 0;
    double _stars;
    int _count = 0;
    int _startCount = -1;
    int _additionalCount = 0;
    int _countAfterWin = -1;
    std::unique_ptr<LongField> _longField;
    std::unique_ptr<DoorsController> _doors;
    std::unique_ptr<ReedController> _reeds;
    std::unique_ptr<GunEntitiesController> _guns;
    std::unique_ptr<TimerBombModel> _timerBombs;
    std::unique_ptr<BossLevelModel> _boss;
    std::unique_ptr<BallsSettings> _balls;
    std::unique_ptr<PlatformsModel> _platforms;
    std::unique_ptr<GemModelGenerator> _generator;
};
