#include "attic/board/OtherRules.h"

#include "match3/board/cells/CellTypes.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <utility>

// A cocoon stays one; of the others, bombs and butterflies may lose their colour.
static int colorlessIf(bool isColorless, int type) {
    return GemTypes::isCocoonType(type) ? GemTypes::COCOON : isColorless ? GemTypes::HAS_NO_COLOR : type;
}

static bool isColorless(int subType) {
    return subType == GemSubType::COLOR_BOMB || GemTypes::isButterflyType(subType);
}

namespace {

class PellomaRules : public GemOptions {
public:
    constexpr PellomaRules() {
        _firstPatch = 10;
        _lastPatch = 14;
    }

    bool isSuperBomb(int) const override { return false; }
    int processType(int type, int subType) const override { return colorlessIf(isColorless(subType), type); }
    bool needCountUpdate() const override { return true; }
    GemPtr makeGem() const override { return std::make_shared<JXGemModel>(*this); }

    // It takes a level's row of four for a column, and its column for a row.
    void readGoal(ObjectiveRecord& goal) const override {
        const auto turned = [](int bomb) {
            return bomb == GemSubType::H_BOMB ? GemSubType::V_BOMB : GemSubType::H_BOMB;
        };
        if (goal.isLineOfFour)
            goal.subType = turned(goal.subType);
        if (goal.isRewardLineOfFour)
            goal.rewardSubType = turned(goal.rewardSubType);
    }

    // Some cells give their first gem a label, and may hold it fast for one or two hits.
    void startGem(BaseGemModel& gem, int spawnType) const override {
        if (spawnType < SpawnCellType::LABEL_AT_START || spawnType > SpawnCellType::LABEL_AT_START_TWO)
            return;
        gem.setSubType(GemSubType::SIMPLE);
        if (spawnType != SpawnCellType::LABEL_AT_START) {
            gem.movable = gem.canJump = false;
            gem.setCount(spawnType - SpawnCellType::LABEL_AT_START);
        }
        gem.appendLabel();
    }
};

class WrenfoldRules : public GemOptions {
public:
    bool isSuperBomb(int subType) const override { return subType == GemSubType::AROUND_BOMB; }
    int processType(int type, int subType) const override {
        return colorlessIf(isColorless(subType) || subType == GemSubType::CHAIN_CLONE_BOMB ||
                               subType == GemSubType::PAINTER_BOMB,
                           type);
    }
    bool hasSquareCombinations() const override { return true; }
};

constexpr PellomaRules PELLOMA_RULES;
constexpr WrenfoldRules WRENFOLD_RULES;

}

const GemOptions& OptionsSetKeys::rulesOf(int key) {
    if (key == PELLOMA)
        return PELLOMA_RULES;
    return key == WRENFOLD_SET ? static_cast<const GemOptions&>(WRENFOLD_RULES) : GAME_RULES;
}

int GemRules::optionKey(const GemOptions& options) {
    using namespace OptionsSetKeys;
    return &options == &PELLOMA_RULES ? PELLOMA : &options == &WRENFOLD_RULES ? WRENFOLD_SET : SORVANITH_SET;
}

std::vector<int> GemRules::getPatchTypes(const GemOptions& options) {
    std::vector<int> types;
    for (int type = options.firstPatchType(); options.isPatchType(type); ++type)
        types.push_back(type);
    return types;
}

bool GemRules::hasSplashBomb(const GemOptions& options) {
    return optionKey(options) != OptionsSetKeys::SORVANITH_SET;
}

bool GemRules::hasSuperColorBomb(const GemOptions& options) {
    return optionKey(options) == OptionsSetKeys::WRENFOLD_SET;
}

bool JXGemModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    if (objective.objectiveType() != LevelObjectiveTypes::ENTITY_TYPE || !objective.isActual || activated)
        return false;
    if (_interactive && _options.checkIsInteractive(objective.subType()))
        return true;

    const int origin = getSubTypeOrigin();
    const bool sameType = _type == objective.type();
    const bool anySubType = objective.subType() == GemSubType::SIMPLE;
    if (origin == GemSubType::SIMPLE && _startCount == -1)
        return sameType && anySubType && objective.startCount == -1;
    if (origin != GemSubType::SIMPLE) {
        if (_subType == GemSubType::BUG && objective.subType() == GemSubType::BUG)
            return true;
        return objective.startCount == -1 && sameType && (anySubType || origin == objective.subType());
    }
    return anySubType && sameType && _count < 2 && _type != GemTypes::STONE;
}
