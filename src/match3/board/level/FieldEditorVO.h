// A level as it was written: read and checked once, then never changed.
#pragma once

#include "match3/board/cells/CellPosition.h"
#include "match3/board/cells/CellTypes.h"
#include "match3/board/cells/DirectionType.h"
#include "match3/board/gems/GemTypes.h"
#include "match3/board/level/LevelTypes.h"

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

class BaseGemModel;

struct ColorCount {
    int color = 0;
    int count = 0;
};

// What a basket or a pizza still wants, for the log.
inline std::string goalsToString(const std::vector<ColorCount>& goals) {
    std::string text;
    for (const ColorCount& goal : goals)
        text += (text.empty() ? "" : ",") + ("{\"type\":" + std::to_string(goal.color)) +
                ",\"count\":" + std::to_string(goal.count) + "}";
    return "[" + text + "]";
}

// What a witch gun shoots.
struct BulletRecord {
    std::string type;
    int count = 0;
    std::vector<int> colors;
};

// What only guns, baskets, pizzas and door buttons have.
struct GemDetails {
    bool rotatable = false;
    int angle = 0;
    std::vector<ColorCount> colors; // a witch gun's have no count
    int period = 0;
    std::vector<BulletRecord> bullets;
    std::vector<ColorCount> goals; // a basket's one, a pizza's eight
    int group = 0;
    int part = 0;
    std::vector<ColorCount> doorButtonConfig;
};

// Marks that a gem otherwise gets in play, set by a level in advance.
struct GemMarks {
    std::vector<std::pair<bool BaseGemModel::*, bool>> flags;
    std::vector<std::pair<int BaseGemModel::*, int>> numbers;
};

// A gem that a level, a gun or a boss puts on the board.
struct GemRecord {
    int type = GemTypes::DEFAULT_GEM_TYPE;
    int subType = GemSubType::SIMPLE;
    int count = -1;
    int timer = -1;
    bool movable = true;
    bool canJump = true;
    bool isHasLabel = false;
    bool canTransform = true; // false keeps a match from making a special gem of it
    bool interactive = false; // true lets a chain begin at it, whatever its subtype
    int timeBonus = 0;
    std::shared_ptr<const GemDetails> details;
    std::shared_ptr<const GemMarks> marks;
};

struct ObjectiveRecord {
    int type = 0;
    int subType = GemSubType::SIMPLE;
    // The subtype, or the reward's, was given by that shape, which not all rules read alike.
    bool isLineOfFour = false, isRewardLineOfFour = false;
    int objectiveType = LevelObjectiveTypes::ENTITY_TYPE;
    int objectiveCount = 0;
    int currentCount = 0;
    int startCount = -1;
    int order = 0;
    int iteration = 0; // repeated so many times, one after the other
    bool isActual = true;
    int rewardType = 0;
    int rewardSubType = 0;
};

struct FeatureRecord {
    int type = 0;
    int screen = 0;
    CellPosition position; // on its screen
    int count = 0;
    int group = 0;
    int part = 0;
    int total = 0;
};

struct DoorRecord {
    int screen = 0;
    CellPosition position;
    int direction = DirectionType::NO;
    int color = 0;
};

struct SpawnRule {
    int period = 0;
    int min = 0;
    int max = 0;
};

struct TimerBombRecord {
    std::vector<double> chances; // by colour
    int maxCount = 0;
    int timer = 0;
};

// What new gems of one screen are drawn by. A screen without an entry of its own has the previous one's.
struct GeneratorRecord {
    std::vector<double> chances; // in the order of GemTypes::COLOR_TYPES; at least one is above 0
    std::vector<double> cocoonChances;
    std::vector<SpawnRule> bowSettings; // one for each ingredient and the ball; without a maximum
    std::vector<SpawnRule> timeChances; // one for each colour; without a maximum
    std::optional<SpawnRule> labels;
    std::optional<SpawnRule> cocoons;
    std::optional<SpawnRule> bugs;
    TimerBombRecord timerBombs;
};

struct CellRecord {
    int type = CellModelType::CLOSED;
    int spawn = SpawnCellType::HAS_NO_SPAWN;
    int gravity = DirectionType::DOWN;
    bool isMovableMainInGroup = false;
};

struct ScreenRecord {
    CellPosition position;         // in the whole level
    std::vector<CellRecord> cells; // row by row
    std::vector<std::optional<GemRecord>> gems;
    std::vector<ObjectiveRecord> objectives;
    GeneratorRecord generator;
};

struct BossRecord {
    int skillId = 0;
    int skin = 0;
    int cooldown = 0;
    int health = 0;
    std::vector<int> hits;
    int value = 0;
    std::vector<CellPosition> cells;
    bool fixed = false;
    int timer = 0;
    int gradation = 0;
};

// The way of one ball, by the cells of the whole level where it starts and goes.
struct BallRecord {
    std::string key;
    CellPosition start;
    std::vector<CellPosition> path;
};

struct PlatformPathRecord {
    CellPosition position; // in the whole level
    int brush = 0;
};

struct PlatformRecord {
    int type = 0;
    int period = 0;
    int speed = 0;       // hops in one flight
    int currentStep = 0; // unless 0, the hops that follow the very first one
    bool cyclic = false;
    bool oneShot = false;
    std::vector<CellPosition> path; // of its main cell, on that cell's screen
};

struct FieldEditorVO {
    // None for a wrong level; `problem`, or else the log, then tells its number, the place and what was
    // expected.
    static std::shared_ptr<const FieldEditorVO> parse(nlohmann::json record, std::string* problem = nullptr);

    int id = 0;
    int levelType = LevelType::MOVES;
    int count = 0;
    std::vector<int> scoreTargets; // three, ascending, or none
    std::vector<int> entityTypes;
    int rowCount = 0; // of every screen
    int columnCount = 0;
    std::vector<ScreenRecord> screens; // at least one
    bool hasGravity = false;           // the level says how gems fall; otherwise straight down
    bool showGravitation = true;
    std::vector<FeatureRecord> cellFeatures;
    std::vector<DoorRecord> doors;
    std::optional<BossRecord> boss;
    bool hasBallConfig = false;
    std::vector<BallRecord> balls;
    std::vector<PlatformPathRecord> platformPath;
    std::vector<PlatformRecord> platforms;
    int cellViewWidth = 0;
    int cellViewHeight = 0;
    std::string levelFillEntityType;
    std::string cellBgAssetPrefixName;
    std::string cellEntityPrefixName;
    std::shared_ptr<const nlohmann::json> tutorial; // the level tutorial's steps, or none
    std::vector<std::string> remarks;               // what was put right while it was read
    // The whole record with its old keys rewritten, also the keys that the game does not read. None for a
    // level that was not read from a record.
    std::shared_ptr<const nlohmann::json> parsedObject;

    bool hasLongField() const { return screens.size() > 1; }
    bool isBossLevel() const { return levelType == LevelType::ERA_OF_TRANSITION && boss.has_value(); }
};
