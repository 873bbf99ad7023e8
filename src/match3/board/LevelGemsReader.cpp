// What a level says about its gems: those it starts with, those it asks for, and those that come later.
#include "match3/board/GemCombinationType.h"
#include "match3/board/LevelReader.h"

#include <algorithm>

using Json = nlohmann::json;

// Upper bound for a goal's iteration in readObjectives; a larger number refuses the level.
static constexpr int STAGES_MAX = 100;
// A bomb without a time of its own would go off at once.
static constexpr int DEFAULT_TIMER = 10;
// Compared with the number of positive chances before colours missing from entityTypes are
// dropped, so a finished list may still hold fewer.
static constexpr int MINIMUM_VALID_CHANCES = 3;
// A goal of this type is rewritten by readObjectives into a GRID_FEATURE_ELEMENT goal that counts
// as a cell feature.
static constexpr int OLD_THORN_OBJECTIVE = 21;

// Gems

void LevelReader::readGems(const Json& entities, int screenIndex) {
    // The loops index rows and columns without further checks, so the grid must be known to have
    // the board's size first.
    checkGrid(entities, "entities");
    ScreenRecord& screen = _level.screens[screenIndex];
    for (int row = 0; row < _level.rowCount; ++row) {
        for (int column = 0; column < _level.columnCount; ++column) {
            const Json& json = entities[row][column];
            // A null cell still gets a slot, left empty, so that gems and cells share the index
            // row * columnCount + column. On a board 8 columns wide, row 2, column 3 is slot 19 in
            // both.
            auto& gem = screen.gems.emplace_back();
            if (json.is_null())
                continue;
            gem = readGem(json);
            // The new gem is matched to the cell with the same index, so readCells must have
            // filled this screen before. Only the type is replaced; the subtype, timer and details
            // stay as they were read.
            if (screen.cells[screen.gems.size() - 1].spawn == SpawnCellType::EMPTY_PRESET)
                gem->type = GemTypes::HAS_NO_GEM_TYPE;
            // A thorn is written with the gem but kept as a feature of the cell, behind those that
            // readFeatures added earlier. A thorn that is not an object has no count to find and
            // gets 1.
            if (const Json* thorn = LevelValues::find(json, "thorn"))
                _level.cellFeatures.push_back({.type = CellFeatureTypes::GRID_FEATURE_ELEMENT,
                                               .screen = screenIndex,
                                               .position = {row, column},
                                               .count = _values.integer(*thorn, "count", 1, 1, LAYERS_MAX)});
        }
    }
}

// The later steps depend on their order: an old bomb type is rewritten first, so that the timer
// and the details are settled for the final type and subtype.
GemRecord LevelReader::readGem(const Json& json) {
    if (!json.is_object())
        _values.refuse(json, "", "expected a gem");
    GemRecord gem;
    gem.type = _values.integer(json, "type", GemTypes::DEFAULT_GEM_TYPE);
    gem.subType = GemCombinationType::subTypeFromConfig(_values.integer(json, "subType", 0));
    gem.count = _values.integer(json, "count", -1);
    gem.timer = _values.integer(json, "timer", -1);
    gem.movable = _values.flag(json, "movable", true);
    gem.canJump = _values.flag(json, "canJump", true);
    gem.isHasLabel = _values.flag(json, "isHasLabel", false);
    // The old type is split into a colour type and the TIMER_BOMB subtype, which replaces whatever
    // subType the json gave.
    if (GemTypes::isOldBombType(gem.type)) {
        gem.type = GemTypes::getTimerBombColor(gem.type);
        gem.subType = GemSubType::TIMER_BOMB;
    }
    // readGenerators must have run before, since it leaves a timer above 0 on the first screen. A
    // bomb without a timer holds -1 here and takes that value, 10 if the level names none,
    // whichever screen the bomb is on.
    if (gem.subType == GemSubType::TIMER_BOMB && gem.timer <= 0)
        gem.timer = _level.screens.front().generator.timerBombs.timer;
    gem.details = readDetails(json, gem.type);
    return gem;
}

// Accepts objects and bare numbers in one list; a bare number has no count and gets 0. With
// colorKey "color", [3, {"color": 5, "count": 2}] gives {3, 0} and {5, 2}. A missing list gives an
// empty result.
std::vector<ColorCount> LevelReader::readColors(const Json& json, const char* key, const char* colorKey) {
    std::vector<ColorCount> colors;
    for (const Json& entry : _values.list(json, key)) {
        if (entry.is_object())
            colors.push_back({_values.integer(entry, colorKey, 0), _values.integer(entry, "count", 0)});
        else
            colors.push_back({_values.whole(entry), 0});
    }
    return colors;
}

// Gives null for types without extra settings, so a user of a gem must test details first. The
// type passed in is the one after the old bombs were rewritten, not always the one in the json.
std::shared_ptr<const GemDetails> LevelReader::readDetails(const Json& json, int type) {
    const bool gun = type == GemTypes::GUN || type == GemTypes::WITCH_GUN;
    if (!gun && type != GemTypes::BASKET && type != GemTypes::PIZZA && !GemTypes::isDoorButtonType(type))
        return nullptr;
    auto details = std::make_shared<GemDetails>();
    details->rotatable = _values.flag(json, "rotatable", false);
    details->angle = _values.integer(json, "angle", 0, -360, 360);
    details->colors = readColors(json, "colors", "color");
    details->period = _values.integer(json, "period", 0);
    for (const Json& bullet : _values.list(json, "bullets"))
        details->bullets.push_back({_values.text(bullet, "type"), _values.integer(bullet, "count", 0),
                                    _values.integers(bullet, "colors")});
    details->goals = readColors(json, "goals", "type");
    details->group = _values.integer(json, "group", 0);
    details->part = _values.integer(json, "part", 0, 0, 3);
    details->doorButtonConfig = readColors(json, "doorButtonConfig", "color");

    // These checks come after the lists are read because a missing list arrives as an empty one
    // and would otherwise pass unnoticed.
    if (type == GemTypes::WITCH_GUN && details->bullets.empty())
        _values.refuse(json, "bullets", "missing");
    if (type == GemTypes::BASKET && details->goals.empty())
        _values.refuse(json, "goals", "expected one goal");
    // A missing part counts as 0, so a PIZZA without one needs its eight goals too. Parts 1 to 3
    // may go without.
    if (type == GemTypes::PIZZA && details->part == 0 && details->goals.size() != 8)
        _values.refuse(json, "goals", "expected eight goals");
    return details;
}

// Goals

void LevelReader::readObjectives(const Json& list, ScreenRecord& screen) {
    if (!list.is_array())
        _values.refuse(list, "", "expected a list of goals");
    for (const Json& json : list) {
        ObjectiveRecord goal;
        goal.type = _values.integer(json, "type", 0);
        goal.subType = GemCombinationType::subTypeFromConfig(_values.integer(json, "subType", 0));
        // Each pair of keys is read in turn, with the first result as the fallback of the second,
        // so the objective key wins where both are given. A requirementCount of 20 with an
        // objectiveCount of 15 gives 15; without the latter it stays 20.
        goal.objectiveType = _values.integer(json, "requirementType", goal.objectiveType);
        goal.objectiveType = _values.integer(json, "objectiveType", goal.objectiveType);
        goal.objectiveCount = _values.integer(json, "requirementCount", 0, 0);
        goal.objectiveCount = _values.integer(json, "objectiveCount", goal.objectiveCount, 0);
        goal.currentCount = _values.integer(json, "currentCount", 0, 0);
        goal.startCount = _values.integer(json, "startCount", -1);
        goal.order = _values.integer(json, "order", 0);
        goal.iteration = _values.integer(json, "iteration", 0, 0, STAGES_MAX);
        goal.isActual = _values.flag(json, "isActual", true);
        goal.rewardType = _values.integer(json, "rewardType", 0);
        goal.rewardSubType = GemCombinationType::subTypeFromConfig(_values.integer(json, "rewardSubType", 0));

        if (goal.type == OLD_THORN_OBJECTIVE) {
            goal.type = CellFeatureTypes::GRID_FEATURE_ELEMENT;
            goal.objectiveType = LevelObjectiveTypes::CELL_FEATURE_TYPE;
        }
        // These have no colour that could count.
        if (goal.subType == GemSubType::COLOR_BOMB || goal.subType == GemSubType::CHAIN_AROUND_BOMB ||
            goal.subType == GemSubType::CHAIN_CLONE_BOMB)
            goal.type = GemTypes::HAS_NO_COLOR;
        // The start count from the json is dropped for these goals, and -1 is the same value that
        // a missing startCount gets.
        if (GemTypes::isOldBombType(goal.type)) {
            goal.type = GemTypes::getTimerBombColor(goal.type);
            goal.subType = GemSubType::TIMER_BOMB;
            goal.startCount = -1;
        }
        screen.objectives.push_back(goal);
    }
}

void LevelReader::readBoss() {
    const Json* json = LevelValues::find(_json, "boss");
    // On other level types a boss entry is ignored without an error. levelType must therefore be
    // read before this runs.
    if (!json || _level.levelType != LevelType::ERA_OF_TRANSITION)
        return;
    const Json& skill = _values.object(*json, "skillInfo");
    // Once the boss is set, readScreens no longer insists on a list of goals.
    BossRecord& boss = _level.boss.emplace();
    boss.skillId = _values.integer(*json, "skillID", 0, BossConstants::DESTROY_SKILL,
                                   BossConstants::STONE_BLOCKER_SKILL);
    boss.skin = _values.integer(*json, "skinID", 0, 0);
    boss.cooldown = _values.integer(*json, "cooldown", 0, 0);
    boss.health = _values.integer(*json, "health", 0);
    // A missing health falls back to 0 and is refused here as well.
    if (boss.health <= 0)
        _values.refuse(*json, "health", "expected more than 0");
    boss.hits = _values.integers(*json, "hits");
    boss.value = _values.integer(skill, "value", 0);
    // readPair holds the cells to the board, so readSize has to come first.
    for (const Json& pair : _values.list(skill, "cells"))
        boss.cells.push_back(readPair(pair));
    boss.fixed = _values.flag(skill, "fixed", false);
    boss.timer = _values.integer(skill, "timer", 0);
    if (boss.timer <= 0)
        boss.timer = DEFAULT_TIMER;
    boss.gradation = _values.integer(skill, "gradation", 0, 0);
}

// New gems

// A setting is given once for all screens, or once for each: then its lists are one deeper. A screen without
// its own has the previous one's.
const Json* LevelReader::settingOf(const char* key, int screen, int depth) const {
    // The depth is how many lists a shared setting is nested in, and the first entry alone decides
    // which form is meant. At depth 1, [10, 20, 30] has a number in front and is shared, while
    // [[10, 20], [30, 40]] has a list there and is given for each screen. At depth 0 a list by
    // itself means one entry for each screen.
    const Json* value = LevelValues::find(_json, key);
    const Json* deepest = value;
    for (int i = 0; i < depth && deepest; ++i)
        deepest = deepest->is_array() && !deepest->empty() ? &deepest->front() : nullptr;
    const bool each =
        _hasScreens && value && value->is_array() && (depth == 0 || (deepest && deepest->is_array()));
    if (!each)
        return value;
    // The search starts at the last entry if the screen lies beyond the list, then goes back past
    // nulls. With [[5, 6], null, [8, 9]], screen 1 gets [5, 6] and screen 4 gets [8, 9].
    for (int i = std::min(screen, static_cast<int>(value->size()) - 1); i >= 0; --i)
        if (!(*value)[i].is_null())
            return &(*value)[i];
    return nullptr;
}

void LevelReader::readGenerators() {
    for (int i = 0; i < static_cast<int>(_level.screens.size()); ++i) {
        GeneratorRecord& generator = _level.screens[i].generator;
        readChances(settingOf("chances", i, 1), generator);
        if (const Json* cocoons = settingOf("cocoonChances", i, 1))
            generator.cocoonChances = _values.weights(*cocoons);
        // At most four cocoon chances are kept; a shorter list is not filled up.
        generator.cocoonChances.resize(std::min<size_t>(generator.cocoonChances.size(), 4));
        generator.bowSettings = readPairs(settingOf("bowSettings", i, 2));
        generator.timeChances = readPairs(settingOf("timeChances", i, 2));
        generator.labels = readRule(settingOf("labelsSettings", i, 1));
        generator.cocoons = readRule(settingOf("cocoonSettings", i, 1));
        generator.bugs = readRule(settingOf("bugSettings", i, 1));
        // A max given for bugs is overwritten, so it has no effect.
        if (generator.bugs)
            generator.bugs->max = -1;
        // The bombs of the first screen count for all.
        readTimerBombs(i == 0 ? settingOf("bombChances", i, 0) : nullptr, generator.timerBombs);
    }
}

// Colours that the level does not have cannot come. Too few colours would leave no play: then all come.
void LevelReader::readChances(const Json* list, GeneratorRecord& generator) {
    // The order matters: the list is cut to the known colours, the minimum is tested, and only
    // then are colours missing from entityTypes set to 0. For [50, 50, 0, 0] two positive chances
    // are too few, so each becomes 1; if the level has just the first and third colour, the result
    // is [1, 0, 1, 0].
    std::vector<double>& chances = generator.chances;
    if (list)
        chances = _values.weights(*list);
    else
        _level.remarks.push_back("chances is null, Level : " + std::to_string(_level.id));
    if (chances.empty())
        chances.assign(GemTypes::COLOR_COUNT, 0);
    // The index of a chance is also the index into COLOR_TYPES below, so a longer list would read
    // past its end.
    chances.resize(std::min(chances.size(), std::size(GemTypes::COLOR_TYPES)));

    const auto positive = [&] {
        return std::ranges::count_if(chances, [](double chance) { return chance > 0; });
    };
    if (positive() < MINIMUM_VALID_CHANCES) {
        // A missing list has left its own remark already.
        if (list)
            _level.remarks.push_back("actual chances less than : " + std::to_string(MINIMUM_VALID_CHANCES) +
                                     " Level : " + std::to_string(_level.id));
        std::fill_n(chances.begin(), std::min<size_t>(chances.size(), GemTypes::COLOR_COUNT), 1);
    }
    for (size_t i = 0; i < chances.size(); ++i)
        if (std::ranges::find(_level.entityTypes, GemTypes::COLOR_TYPES[i]) == _level.entityTypes.end())
            chances[i] = 0;
    // With each weight at 0 no colour could be drawn, so the level is refused.
    if (positive() == 0)
        _values.refuse(_json, "entityTypes", "none of the colours that have a chance");
}

std::optional<SpawnRule> LevelReader::readRule(const Json* json) {
    // Goes through the first entries down to the rule itself, so a rule may come bare or wrapped:
    // [[{"period": 5}]] gives period 5 with min and max 0. An empty list on the way means no rule.
    while (json && json->is_array())
        json = json->empty() ? nullptr : &json->front();
    if (!json || json->is_null())
        return {};
    return SpawnRule{_values.integer(*json, "period", 0), _values.integer(*json, "min", 0),
                     _values.integer(*json, "max", 0)};
}

std::vector<SpawnRule> LevelReader::readPairs(const Json* json) {
    std::vector<SpawnRule> rules;
    if (!json)
        return rules;
    if (!json->is_array())
        _values.refuse(*json, "", "expected a list of pairs");
    for (const Json& pair : *json) {
        if (!pair.is_array() || pair.size() < 2)
            _values.refuse(pair, "", "expected a period and a minimum");
        // A pair has no maximum, so max is set to -1: [5, 2] becomes period 5, min 2, max -1.
        // Further numbers in a pair are ignored.
        rules.push_back({_values.whole(pair[0]), _values.whole(pair[1]), -1});
    }
    return rules;
}

void LevelReader::readTimerBombs(const Json* json, TimerBombRecord& bombs) {
    static constexpr const char* OLD_KEYS[] = {"oilBombChances", "oilBombMax", "oilBombTimer"};
    // One old key is enough to take chances, count and timer from the level itself, and
    // bombChances is then not read at all. With oilBombTimer 15 and a bombChances timer of 8, the
    // timer is 15. The old keys reach later screens too, although those are passed no json.
    const bool old = std::ranges::any_of(OLD_KEYS, [&](const char* key) { return _json.contains(key); });
    const Json* source = old ? &_json : json;
    if (source) {
        if (const Json* chances = LevelValues::find(*source, old ? "oilBombChances" : "chances"))
            bombs.chances = _values.weights(*chances);
        bombs.maxCount = _values.integer(*source, old ? "oilBombMax" : "maxCount", 0, 0);
        bombs.timer = _values.integer(*source, old ? "oilBombTimer" : "timer", 0);
    }
    // This also runs without a source, so the timer is above 0 afterwards, which readGem relies
    // on.
    if (bombs.timer <= 0)
        bombs.timer = DEFAULT_TIMER;
}
