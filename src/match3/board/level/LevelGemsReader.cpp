/*
 * Turns the JSON of a level's gems, goals, boss and generator settings into the records of _level,
 * with defaults for missing keys and a refusal for what cannot be played. Order matters:
 * readGenerators has to come before readGems, since a bomb gem without a time takes the one found
 * for the first screen. readGems also needs the screen's cells, readChances the level's
 * entityTypes, and readBoss its levelType.
 */
#include "match3/board/level/LevelGemsReader.h"

#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/gems/GemCombinationType.h"
#include "match3/board/level/LevelValues.h"

#include <algorithm>
#include <nlohmann/json.hpp>

using LevelValues::ANY, LevelValues::integersOf, LevelValues::LAYERS_MAX, LevelValues::within;

static constexpr int STAGES_MAX = 100;
// A hundred full turns either way.
static constexpr int ANGLE_MAX = 100 * 360;
// A bomb without a time of its own would go off at once.
static constexpr int DEFAULT_TIMER = 10;
// With fewer colours than this that have a chance, readChances replaces the chances.
static constexpr int MINIMUM_VALID_CHANCES = 3;
static constexpr int TIME_BONUS_MAX = 1000;
static constexpr int MARK_MAX = 10000;
static constexpr int COCOON_KINDS = 4;

// Gems

// The number of a subtype. Level editors also write words there, and mean none.
static int codeOf(const JsonReader& json, const char* key) {
    // atoi makes 3 of "3", and 0 of a word that does not begin with digits.
    return json.has(key) && json.json()[key].is_string() ? std::atoi(json.text(key).c_str())
                                                         : json.integer(key, GemSubType::SIMPLE);
}

// An entry is an object or a bare colour number, which then has the count 0. The key differs
// because goals name their colour "type".
static std::vector<ColorCount> readColors(const JsonReader& json, const char* key, const char* colorKey) {
    std::vector<ColorCount> colors;
    for (const JsonReader& entry : json.list(key)) {
        if (entry.json().is_object())
            colors.push_back({entry.integer(colorKey, 0), entry.integer("count", 0)});
        else
            colors.push_back({entry.integer(), 0});
    }
    return colors;
}

static std::shared_ptr<const GemDetails> readDetails(const JsonReader& json, int type) {
    const bool gun = type == GemTypes::GUN || type == GemTypes::WITCH_GUN;
    // Other gems get no details at all, so whoever uses the pointer must test it first, as the
    // witch gun does when it is set up.
    if (!gun && type != GemTypes::BASKET && type != GemTypes::PIZZA && !GemTypes::isDoorButtonType(type))
        return nullptr;
    auto details = std::make_shared<GemDetails>();
    details->rotatable = json.flag("rotatable", false);
    details->angle = within(json, "angle", 0, -ANGLE_MAX, ANGLE_MAX);
    details->colors = readColors(json, "colors", "color");
    details->period = json.integer("period", 0);
    for (const JsonReader& bullet : json.list("bullets"))
        details->bullets.push_back(
            {bullet.text("type"), bullet.integer("count", 0), bullet.integers("colors")});
    details->goals = readColors(json, "goals", "type");
    details->group = json.integer("group", 0);
    details->part = within(json, "part", 0, 0, 3);
    // An entry without a colour is passed over.
    for (const JsonReader& entry : json.list("doorButtonConfig"))
        if (entry.has("color"))
            details->doorButtonConfig.push_back({entry.integer("color"), entry.integer("count", 0)});

    if (type == GemTypes::WITCH_GUN && details->bullets.empty())
        json.refuse("bullets", "something to shoot");
    if (type == GemTypes::BASKET && details->goals.empty())
        json.refuse("goals", "one goal");
    // Only part 0 of a pizza must carry the eight goals; parts 1 to 3 may come without.
    if (type == GemTypes::PIZZA && details->part == 0 && details->goals.size() != 8)
        json.refuse("goals", "eight goals");
    return details;
}

// The tables pair each key with a pointer to the gem's member, so a mark can be kept here and set
// later on any gem. Only keys that are present are recorded: a flag written as false is kept as
// false, while a missing one leaves the gem's own value alone.
static std::shared_ptr<const GemMarks> readMarks(const JsonReader& json) {
    static constexpr std::pair<const char*, bool BaseGemModel::*> FLAGS[] = {
        {"activated", &BaseGemModel::activated},
        {"canMatchRightNow", &BaseGemModel::canMatchRightNow},
        {"colectedFromBombActivation", &BaseGemModel::colectedFromBombActivation},
        {"combinationReserved", &BaseGemModel::combinationReserved},
        {"isElementCounterDecreased", &BaseGemModel::isElementCounterDecreased},
        {"isElementReadyFroCollectAny", &BaseGemModel::isElementReadyFroCollectAny},
        {"isJustTransformed", &BaseGemModel::isJustTransformed},
        {"isSelected", &BaseGemModel::isSelected},
        {"isShouldAnimateForCollect", &BaseGemModel::isShouldAnimateForCollect},
        {"isSwapedWithNeighbour", &BaseGemModel::isSwapedWithNeighbour},
        {"phaseActivation", &BaseGemModel::phaseActivation},
    };
    static constexpr std::pair<const char*, int BaseGemModel::*> NUMBERS[] = {
        {"phaseExplosion", &BaseGemModel::phaseExplosion},   {"points", &BaseGemModel::points},
        {"previousSubType", &BaseGemModel::previousSubType}, {"previousType", &BaseGemModel::previousType},
        {"reservedCount", &BaseGemModel::reservedCount},     {"subTypeOrigin", &BaseGemModel::subTypeOrigin},
    };
    GemMarks marks;
    for (const auto& [key, flag] : FLAGS)
        if (json.has(key))
            marks.flags.emplace_back(flag, json.flag(key));
    for (const auto& [key, number] : NUMBERS)
        if (json.has(key))
            marks.numbers.emplace_back(number, within(json, key, 0, -MARK_MAX, MARK_MAX));
    // Unmarked gems share the plain case of no marks instead of each holding an empty set.
    if (marks.flags.empty() && marks.numbers.empty())
        return nullptr;
    return std::make_shared<const GemMarks>(std::move(marks));
}

void LevelGemsReader::readGems(const std::vector<JsonReader>& gems, int screenIndex) {
    ScreenRecord& screen = _level.screens[screenIndex];
    for (int i = 0; i < static_cast<int>(gems.size()) && _json.ok(); ++i) {
        const JsonReader& json = gems[i];
        // Every entry adds a place, also a null one, which stays empty. This keeps gem i on cell
        // i; a skipped place would shift all the gems after it. There must be a cell for each
        // entry.
        auto& gem = screen.gems.emplace_back();
        if (json.json().is_null())
            continue;
        gem = readGem(json);
        // The gem stays in its place with its other settings, but has no type.
        if (screen.cells[i].spawn == SpawnCellType::EMPTY_PRESET)
            gem->type = GemTypes::HAS_NO_GEM_TYPE;
    }
}

GemRecord LevelGemsReader::readGem(const JsonReader& json) const {
    if (!json.json().is_object())
        json.refuse("", "a gem");
    GemRecord gem;
    gem.type = json.integer("type", GemTypes::DEFAULT_GEM_TYPE);
    gem.subType = GemCombinationType::subTypeFromConfig(codeOf(json, "subType"));
    gem.count = json.integer("count", -1);
    gem.timer = json.integer("timer", -1);
    gem.movable = json.flag("movable", true);
    gem.canJump = json.flag("canJump", true);
    gem.isHasLabel = json.flag("isHasLabel", false);
    gem.canTransform = json.flag("canTransform", true);
    gem.interactive = json.flag("interactive", false);
    gem.timeBonus = within(json, "timeBonus", 0, 0, TIME_BONUS_MAX);
    // Old bomb types held colour and bomb in one number. They are split before the timer and the
    // details are read, because both depend on the new type and subtype.
    if (GemTypes::isOldBombType(gem.type)) {
        gem.type = GemTypes::getTimerBombColor(gem.type);
        gem.subType = GemSubType::TIMER_BOMB;
    }
    if (gem.subType == GemSubType::TIMER_BOMB && gem.timer <= 0)
        gem.timer = _level.screens.front().generator.timerBombs.timer;
    // This is above 0 once readTimerBombs has run, as it puts DEFAULT_TIMER in place of anything
    // less.
    gem.details = readDetails(json, gem.type);
    gem.marks = readMarks(json);
    return gem;
}

// Goals

void LevelGemsReader::readObjectives(const std::vector<JsonReader>& goals, ScreenRecord& screen) {
    for (const JsonReader& json : goals) {
        ObjectiveRecord goal;
        goal.type = json.integer("type", 0);
        // The code is kept beside the subtype made from it, as 2 and 3 also mark the goal as a
        // line of four.
        const int code = codeOf(json, "subType");
        goal.subType = GemCombinationType::subTypeFromConfig(code);
        goal.isLineOfFour = code == 2 || code == 3;
        // The older key is read first and then serves as the default of the newer one, so the
        // newer wins. A requirementCount of 20 with an objectiveCount of 30 gives 30; alone, it
        // gives 20.
        goal.objectiveType = json.integer("requirementType", goal.objectiveType);
        goal.objectiveType = json.integer("objectiveType", goal.objectiveType);
        goal.objectiveCount = within(json, "requirementCount", 0, 0, LevelValues::COUNT_MAX);
        goal.objectiveCount = within(json, "objectiveCount", goal.objectiveCount, 0, LevelValues::COUNT_MAX);
        goal.currentCount = within(json, "currentCount", 0, 0, LevelValues::COUNT_MAX);
        goal.startCount = json.integer("startCount", -1);
        goal.order = json.integer("order", 0);
        goal.iteration = within(json, "iteration", 0, 0, STAGES_MAX);
        goal.isActual = json.flag("isActual", true);
        goal.rewardType = json.integer("rewardType", 0);
        const int rewardCode = codeOf(json, "rewardSubType");
        goal.rewardSubType = GemCombinationType::subTypeFromConfig(rewardCode);
        goal.isRewardLineOfFour = rewardCode == 2 || rewardCode == 3;

        // These have no colour that could count.
        if (goal.subType == GemSubType::COLOR_BOMB || goal.subType == GemSubType::CHAIN_AROUND_BOMB ||
            goal.subType == GemSubType::CHAIN_CLONE_BOMB)
            goal.type = GemTypes::HAS_NO_COLOR;
        // An old bomb goal is counted as a field element of the bomb's colour, so what the subtype
        // code and startCount said no longer holds.
        if (GemTypes::isOldBombType(goal.type)) {
            goal.type = GemTypes::getTimerBombColor(goal.type);
            goal.subType = FieldElementSubTypes::BOMB_ELEMENT;
            goal.isLineOfFour = false;
            goal.startCount = -1;
        }
        screen.objectives.push_back(goal);
    }
}

void LevelGemsReader::readBoss() {
    // A boss written in a level of another type is ignored.
    if (!_json.has("boss") || _level.levelType != LevelType::ERA_OF_TRANSITION)
        return;
    const JsonReader json = _json.object("boss");
    // The skill's id stands in the boss itself, while its cells, value and timer stand one level
    // deeper.
    const JsonReader skill = json.object("skillInfo");
    BossRecord& boss = _level.boss.emplace();
    boss.skillId =
        json.integerFrom("skillID", BossConstants::DESTROY_SKILL, BossConstants::STONE_BLOCKER_SKILL);
    boss.skin = within(json, "skinID", 0, 0, ANY);
    boss.cooldown = within(json, "cooldown", 0, 0, ANY);
    boss.health = json.integerFrom("health", 1, ANY);
    boss.hits = json.integers("hits");
    boss.value = skill.integer("value", 0);
    for (const JsonReader& pair : skill.list("cells")) {
        // The file gives the column first and CellPosition takes the row first: [3, 5] becomes row
        // 5, column 3.
        const auto [column, row] = LevelValues::pairOf(pair, "a column and a row");
        boss.cells.push_back({row, column});
    }
    boss.fixed = skill.flag("fixed", false);
    boss.timer = skill.integer("timer", 0);
    if (boss.timer <= 0)
        boss.timer = DEFAULT_TIMER;
    boss.gradation = within(skill, "gradation", 0, 0, LAYERS_MAX);
}

// New gems

static std::optional<SpawnRule> readRule(std::optional<JsonReader> json) {
    // Unwraps lists until something else is left, taking the first entry each time: [[{...}]]
    // gives the object. An empty list or a null means no rule.
    while (json && json->json().is_array()) {
        const auto list = json->list();
        json = list.empty() ? std::nullopt : std::optional(list.front());
    }
    if (!json || json->json().is_null())
        return {};
    if (!json->json().is_object())
        json->refuse("", "a period, a minimum and a maximum");
    return SpawnRule{json->integer("period", 0), json->integer("min", 0), json->integer("max", 0)};
}

// The pair [4, 1] becomes a period of 4 and a minimum of 1; -1 stands for no maximum. Numbers
// after the second are ignored, and a pair that is too short ends the reading.
static std::vector<SpawnRule> readPairs(const std::optional<JsonReader>& json) {
    std::vector<SpawnRule> rules;
    if (!json)
        return rules;
    for (const JsonReader& pair : json->list()) {
        const std::vector<int> values = integersOf(pair);
        if (values.size() < 2) {
            pair.refuse("", "a period and a minimum");
            return rules;
        }
        rules.push_back({values[0], values[1], -1});
    }
    return rules;
}

// A setting is given once for all screens, or once for each: then its lists are one deeper. A screen without
// its own has the previous one's.
std::optional<JsonReader> LevelGemsReader::settingOf(const char* key, int screen, int depth) const {
    // `depth` is how many lists deep the setting is when given once: 1 for chances, 2 for pairs, 0
    // for a plain object. The result is empty if the key is missing or no screen up to this one
    // has a value.
    if (!_json.has(key))
        return {};
    const Json& value = _json.json()[key];
    const Json* deepest = &value;
    // Goes down by the first entries. For chances at depth 1, [10, 20, 30] leads to 10, which is
    // no list, so the whole value serves all screens. [[10, 20, 30], [5, 5, 5]] leads to a list,
    // so there is one entry for each screen.
    for (int i = 0; i < depth && deepest; ++i)
        deepest = deepest->is_array() && !deepest->empty() ? &deepest->front() : nullptr;
    if (!_hasScreens || !deepest || !deepest->is_array())
        return _json.value(key);
    const auto each = _json.list(key);
    // With two entries, the third screen (index 2) starts at index 1. A null is passed over
    // towards the first screen, which is how a screen gets the previous one's setting.
    for (int i = std::min(screen, static_cast<int>(each.size()) - 1); i >= 0; --i)
        if (!each[i].json().is_null())
            return each[i];
    return {};
}

void LevelGemsReader::readGenerators() {
    for (int i = 0; i < static_cast<int>(_level.screens.size()); ++i) {
        GeneratorRecord& generator = _level.screens[i].generator;
        readChances(generator, settingOf("chances", i, 1));
        // Values beyond the known kinds are dropped.
        if (const auto cocoons = settingOf("cocoonChances", i, 1))
            for (const JsonReader& chance : cocoons->list())
                if (generator.cocoonChances.size() < COCOON_KINDS)
                    generator.cocoonChances.push_back(chance.number());
        generator.bowSettings = readPairs(settingOf("bowSettings", i, 2));
        generator.timeChances = readPairs(settingOf("timeChances", i, 2));
        generator.labels = readRule(settingOf("labelsSettings", i, 1));
        generator.cocoons = readRule(settingOf("cocoonSettings", i, 1));
        generator.bugs = readRule(settingOf("bugSettings", i, 1));
        // Bugs have no maximum, whatever the level says; -1 means the same in readPairs.
        if (generator.bugs)
            generator.bugs->max = -1;
    }
    // The bombs of the first screen count for all.
    readTimerBombs(_level.screens.front().generator.timerBombs);
}

// Colours that the level does not have cannot come. Too few colours would leave no play: then all come.
void LevelGemsReader::readChances(GeneratorRecord& generator, const std::optional<JsonReader>& list) {
    std::vector<double>& chances = generator.chances;
    // Entries beyond COLOR_TYPES are dropped, so the index used further down has a colour for each
    // chance.
    if (list)
        for (const JsonReader& chance : list->list())
            if (chances.size() < std::size(GemTypes::COLOR_TYPES))
                chances.push_back(chance.number());
    // Zeros fail the minimum below, so a level without chances gets equal ones.
    if (chances.empty())
        chances.assign(GemTypes::COLOR_COUNT, 0);

    const auto positive = [&] {
        return std::ranges::count_if(chances, [](double chance) { return chance > 0; });
    };
    // The chances 50, 0, 30 have only two above 0, so each of them becomes 1, and a remark is kept
    // with the level.
    if (positive() < MINIMUM_VALID_CHANCES) {
        _level.remarks.push_back(
            (list ? "actual chances less than : 3 Level : " : "chances is null, Level : ") +
            std::to_string(_level.id));
        // The smaller size keeps the fill inside a list that has fewer entries than COLOR_COUNT.
        std::fill_n(chances.begin(), std::min<size_t>(chances.size(), GemTypes::COLOR_COUNT), 1);
    }
    // This comes after the fill, so colours that the level does not list lose the chance they just
    // got.
    for (size_t i = 0; i < chances.size(); ++i)
        if (std::ranges::find(_level.entityTypes, GemTypes::COLOR_TYPES[i]) == _level.entityTypes.end())
            chances[i] = 0;
    // Possible when none of the listed types is a colour with a chance. The level is refused, as
    // nothing could then be drawn.
    if (positive() == 0)
        _json.refuse("entityTypes", "one of the colours that have a chance");
}

void LevelGemsReader::readTimerBombs(TimerBombRecord& bombs) const {
    // Depth 0 tests the value itself: an object serves as it is, while a list in a level of
    // several screens gives its first entry.
    if (const auto json = settingOf("bombChances", 0, 0)) {
        bombs.chances = json->numbers("chances");
        bombs.maxCount = within(*json, "maxCount", 0, 0, ANY);
        bombs.timer = json->integer("timer", 0);
    }
    // Also holds when the level has no bomb settings, so that readGem can rely on a time above 0.
    if (bombs.timer <= 0)
        bombs.timer = DEFAULT_TIMER;
}
