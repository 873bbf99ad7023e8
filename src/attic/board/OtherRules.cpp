/*
 * Holds three constant rule sets, each a subclass of `GemOptions`, and finds them by number.
 * `rulesOf` turns a key into a reference to a shared object, and `optionKey` goes back from the
 * object to the key by its address. The `GemRules` questions either compare that key or ask the
 * options themselves. `JXGemModel`, the gem that the Pelloma set makes, decides here whether a
 * goal needs it.
 */
#include "attic/board/OtherRules.h"

#include "match3/board/cells/CellTypes.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <utility>

// A cocoon stays one; of the others, bombs and butterflies may lose their colour.
static int colorlessIf(bool isColorless, int type) {
    // The cocoon test comes first, so a cocoon stays `COCOON` even where its subtype would cost it
    // its colour.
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
        // Whatever is not `H_BOMB` comes out as `H_BOMB`, so the flags below must be tested first;
        // without them a goal for any other subtype would become one for a row bomb.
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
        // The spawn types from `LABEL_AT_START` to `LABEL_AT_START_TWO` are taken as one unbroken
        // range; a new number between them would be treated as a label cell too.
        if (spawnType < SpawnCellType::LABEL_AT_START || spawnType > SpawnCellType::LABEL_AT_START_TWO)
            return;
        gem.setSubType(GemSubType::SIMPLE);
        if (spawnType != SpawnCellType::LABEL_AT_START) {
            gem.movable = gem.canJump = false;
            // The distance from `LABEL_AT_START` is the count, so the spawn type one above it
            // gives 1.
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

class UnknownRules : public GemOptions {
public:
    constexpr UnknownRules() {
        _firstPatch = GemTypes::HAS_NO_GEM_TYPE;
        _lastPatch = _firstPatch - 1; // there are none
    }

    bool isSuperBomb(int) const override { return false; }
    // With `false` no subtype takes the colour away; cocoons alone are still brought to one type.
    int processType(int type, int) const override { return colorlessIf(false, type); }
};

constexpr PellomaRules PELLOMA_RULES;
constexpr WrenfoldRules WRENFOLD_RULES;
constexpr UnknownRules UNKNOWN_RULES;

}

// The sets live as long as the program, so the reference may be kept. A key that is not listed
// gets the unknown set instead of an error.
const GemOptions& OptionsSetKeys::rulesOf(int key) {
    switch (key) {
    case PELLOMA:
        return PELLOMA_RULES;
    case SORVANITH_SET:
        return GAME_RULES;
    case WRENFOLD_SET:
        return WRENFOLD_RULES;
    }
    return UNKNOWN_RULES;
}

// Compares addresses, not contents: a copy of a set, or options built elsewhere, count as
// `UNKNOWN_SET`, and so does the unknown set itself, which the loop leaves out.
int GemRules::optionKey(const GemOptions& options) {
    using namespace OptionsSetKeys;
    for (const int key : {PELLOMA, SORVANITH_SET, WRENFOLD_SET})
        if (&rulesOf(key) == &options)
            return key;
    return UNKNOWN_SET;
}

int GemRules::getLabelElementType(const GemOptions& options) {
    return optionKey(options) == OptionsSetKeys::UNKNOWN_SET ? GemTypes::HAS_NO_GEM_TYPE
                                                             : GemOptions::getLabelElementType();
}

bool GemRules::isBallElement(const GemOptions& options, int type) {
    return optionKey(options) != OptionsSetKeys::UNKNOWN_SET && GemOptions::isBallElement(type);
}

std::vector<int> GemRules::getPatchTypes(const GemOptions& options) {
    std::vector<int> types;
    // Stops at the first number that is no patch, so the patch types must follow each other
    // without a gap. If the first one already fails, the list is empty.
    for (int type = options.firstPatchType(); options.isPatchType(type); ++type)
        types.push_back(type);
    return types;
}

bool GemRules::isPatchLikeType(const GemOptions& options, int type) {
    return options.isPatchType(type) || type == GemTypes::STONE;
}

bool GemRules::hasSplashBomb(const GemOptions& options) {
    const int key = optionKey(options);
    return key == OptionsSetKeys::PELLOMA || key == OptionsSetKeys::WRENFOLD_SET;
}

bool GemRules::hasSuperColorBomb(const GemOptions& options) {
    return optionKey(options) == OptionsSetKeys::WRENFOLD_SET;
}

// The cases go from the widest to the narrowest, and their order matters: an interactive gem is
// accepted before its type is compared, and a gem without a bonus or start count is settled before
// bonuses and counted gems.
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
        // Looks at the present subtype, not the origin, and ignores both colour and start count.
        if (_subType == GemSubType::BUG && objective.subType() == GemSubType::BUG)
            return true;
        // A gem that began as `H_BOMB` serves a goal of its type for `H_BOMB` or for `SIMPLE`,
        // whatever a chain has made of it since.
        return objective.startCount == -1 && sameType && (anySubType || origin == objective.subType());
    }
    // What remains are simple gems with a start count. One with a count of 2 is not needed yet,
    // one with 1 is; the goal's own start count is not asked here.
    return anySubType && sameType && _count < 2 && _type != GemTypes::STONE;
}
