/*
 * Creates the gems of a board, from level records, by type or by weighted chance at the spawn
 * cells. init turns the rules into colour weights and spawn settings and has to come before any
 * draw. The recalculate methods count what lies on the board and mark the special kinds that are
 * due, and fillEmptyCells then uses up those marks as it fills the spawns. _lastColor links one
 * draw to the next, and _waiting holds ingredients that are on the board but not yet announced,
 * until a later gem takes their place or clearSpawnList runs.
 */
#include "match3/board/gems/GemModelGenerator.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/BasketGemModel.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/GemCombinationType.h"
#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/gems/WitchGunGemModel.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/TimerBombModel.h"

#include <algorithm>

static constexpr int TIME_BONUS_VAL = 3;
static constexpr int MAX_LABEL_DRAWS = 20;

// Neither labels nor cocoons drop before they were counted, which first happens after a move.
static void takeRule(std::optional<SpawnSetting>& setting, const SpawnRule& rule, int type) {
    // Has to be read before emplace, which replaces the setting. On the first init it is false, so
    // nothing drops yet; a later init finds a setting and may allow drops at once.
    const bool counted = setting.has_value();
    setting.emplace(rule, type, rule.max);
    setting->canSpawnDrop = counted && rule.min > 0;
}

void GemModelGenerator::init() {
    const GeneratorRecord& rules = _board.longField().generatorSettings();

    _colors.clear();
    _weights.clear();
    // Both lists grow together, so an index means the same colour in each. Chances of 3, 0 and 1
    // give two entries, the first and third colour, with weights 3 and 1.
    for (size_t i = 0; i < rules.chances.size(); ++i)
        if (rules.chances[i] > 0) {
            _colors.push_back(GemTypes::COLOR_TYPES[i]);
            _weights.push_back(rules.chances[i]);
        }
    // A random start, so that the first generated gem has a colour to avoid. At least one chance
    // must be above zero, or there is nothing to pick from.
    _lastColor = _colors[_board.random().below(static_cast<int>(_colors.size()))];

    initSpawnSettings(rules);
    initCocoons(rules);
}

void GemModelGenerator::initSpawnSettings(const GeneratorRecord& rules) {
    _collectables.clear();
    // The place in the list decides the kind of ingredient; places without a kind and rules with a
    // minimum of 0 are left out.
    for (int i = 0; i < static_cast<int>(rules.bowSettings.size()); ++i)
        if (const int type = GemTypes::getCollectTypeByIndex(i); type != -1 && rules.bowSettings[i].min > 0)
            _collectables.emplace_back(rules.bowSettings[i], type, SpawnSetting::NO_LIMIT);
    // Without such a cell no ingredient can enter, and recalculateSpawnMechanics skips its work.
    _hasSpawns = std::ranges::any_of(_board.cells(), [](const CellModel* cell) {
        return cell->spawnType() > SpawnCellType::SPAWN_COLLECT;
    });

    _timeBonuses.clear();
    for (int i = 0; i < static_cast<int>(rules.timeChances.size()); ++i)
        if (rules.timeChances[i].min > 0)
            _timeBonuses.emplace_back(rules.timeChances[i], i, SpawnSetting::NO_LIMIT);

    if (rules.labels)
        takeRule(_labels, *rules.labels, GemTypes::LABEL_ELEMENT_TYPE);
    if (rules.bugs) {
        _bugs.emplace(*rules.bugs, GemTypes::HAS_NO_GEM_TYPE, SpawnSetting::NO_LIMIT);
        // Unlike labels and cocoons, these may be due from the start.
        _bugs->canSpawnDrop = rules.bugs->min > 0;
    }
}

void GemModelGenerator::initCocoons(const GeneratorRecord& rules) {
    // A cocoon chance only says whether that kind may come; the first kind has three layers, the last none.
    _cocoonTypes.clear();
    const std::vector<double>& chances = _board.cocoonChances();
    for (int i = 0; i < static_cast<int>(chances.size()); ++i)
        if (chances[i] > 0)
            _cocoonTypes.push_back(GemTypes::COCOON + 3 - i);
    if (_cocoonTypes.empty() || !rules.cocoons) {
        _cocoons.reset();
        return;
    }
    takeRule(_cocoons, *rules.cocoons, GemTypes::COCOON);
    // If no cell is set aside for cocoons, ordinary spawns give them, through
    // generateAndTryChangeToIngredient.
    _cocoonsFromCells = std::ranges::none_of(_board.cells(), [](const CellModel* cell) {
        return cell->spawnType() == SpawnCellType::COCOON_SPAWN;
    });
    const auto& goals = _board.objectives();
    const auto goal = std::ranges::find(goals, GemTypes::COCOON, &LevelObjectiveVO::type);
    if (goal != goals.end())
        _cocoonObjective = *goal;
}

// Single gems

static GemPtr makeGem(int type, BoardContext& context) {
    switch (type) {
    case GemTypes::GUN:
        return std::make_shared<BaseGunGemModel>(context);
    case GemTypes::WITCH_GUN:
        return std::make_shared<WitchGunGemModel>(context);
    case GemTypes::PIZZA:
        return std::make_shared<PizzaGemModel>(context);
    case GemTypes::BASKET:
        return std::make_shared<BasketGemModel>(*context.gemOptions);
    case GemTypes::DOOR_BUTTON_TYPE:
    case GemTypes::DOOR_MULTI_BUTTON_TYPE:
        return std::make_shared<DoorButton>(*context.gemOptions);
    default:
        return context.gemOptions->makeGem();
    }
}

GemPtr GemModelGenerator::create(const GemRecord& record, BoardContext& context) {
    if (record.type == GemTypes::HAS_NO_GEM_TYPE)
        return nullptr;
    GemPtr gem = makeGem(record.type, context);
    gem->modify(record);
    return gem;
}

GemPtr GemModelGenerator::generateByData(const GemRecord& record) {
    return create(record, _board.context());
}

GemPtr GemModelGenerator::generateByType(int type) {
    if (type < 0)
        return nullptr;
    // A kind that this board does not have is replaced by an ordinary gem of a random colour.
    return _board.hasEntityType(type) ? createOfType(type) : generate();
}

GemPtr GemModelGenerator::generate() {
    // Excludes the colour drawn last, so two gems in a row differ as long as the level has more
    // than one colour.
    return createOfType(drawColor(_lastColor));
}

GemPtr GemModelGenerator::createOfType(int type) {
    // A label is not a gem of its own but a mark on an ordinary one, so the result has a colour as
    // its type.
    if (type == GemTypes::LABEL_ELEMENT_TYPE) {
        GemPtr gem = generate();
        gem->appendLabel();
        return gem;
    }
    GemPtr gem = makeGem(type, _board.context());
    gem->setType(type);
    // The distance from COCOON is the number of layers: COCOON + 3 has a count of 3.
    if (GemTypes::isCocoonType(type))
        gem->setCount(type - GemTypes::COCOON);
    if (type == GemTypes::BALL)
        gem->movable = gem->canJump = false;
    // Only gems of a true colour can turn into timer bombs.
    if (!GemTypes::isTrueColorType(type))
        return gem;

    const TimerBombModel& bombs = _board.timerBombModel();
    const double chance = bombs.chanceOf(type);
    // The order matters: a chance of 0 ends the test before a random number is drawn, and the
    // number of bombs is looked up last.
    if (chance > 0 && chance > _board.random().unit() && bombs.getTimerBombsCount() < bombs.timerBombsMax) {
        gem->setSubType(GemSubType::TIMER_BOMB);
        gem->setTimer(bombs.timerBombsTimer());
    }
    return gem;
}

int GemModelGenerator::getRandomChanceFromElementsEnabled() {
    // No colour in the list has this type, so nothing is excluded. The draw still sets _lastColor
    // and so affects the next generate.
    return drawColor(GemTypes::HAS_NO_GEM_TYPE);
}

std::optional<int> GemModelGenerator::drawFittingColor(const std::function<bool(int)>& fits) {
    constexpr int DRAWS = 20;
    // Repeated draws keep the weights of the colours in play. Only when all of them miss is the
    // list searched in order, and an empty result then means that no colour fits.
    for (int draw = 0; draw < DRAWS; ++draw)
        if (const int color = getRandomChanceFromElementsEnabled(); fits(color))
            return color;
    // Rare colours may be the only ones left.
    const auto rare = std::ranges::find_if(_colors, fits);
    return rare != _colors.end() ? std::optional(*rare) : std::nullopt;
}

int GemModelGenerator::drawFittingColorOrAny(const std::function<bool(int)>& fits) {
    const std::optional<int> color = drawFittingColor(fits);
    // The last resort ignores the condition, so callers always get a colour.
    return color ? *color : getRandomChanceFromElementsEnabled();
}

// Draws by weight among all colours but the excluded one, unless that is the only colour of the level.
int GemModelGenerator::drawColor(int excluded) {
    double total = 0;
    // With weights 3, 1 and 1 and the first colour excluded, the total is 2. A unit of 0.6 makes
    // the rest 1.2; the second colour leaves 0.2 and the third goes below zero, so the third is
    // taken.
    for (size_t i = 0; i < _colors.size(); ++i)
        total += _colors[i] == excluded ? 0 : _weights[i];
    double rest = _board.random().unit() * total;
    for (size_t i = 0; i < _colors.size(); ++i) {
        if (_colors[i] == excluded)
            continue;
        // Stored before the test, so if rounding leaves a small rest after the loop, the last
        // candidate is the result. If the only colour is excluded, the loop changes nothing and
        // the previous colour is returned.
        _lastColor = _colors[i];
        rest -= _weights[i];
        if (rest <= 0)
            break;
    }
    return _lastColor;
}

// Counted once a move

void GemModelGenerator::recalculateLabelMechanics() {
    if (!_labels)
        return;
    // The count must be fresh before checkLabelRequirements, which adds it to what was already
    // collected.
    _labels->count = static_cast<int>(std::ranges::count_if(
        _board.cells(), [](const CellModel* cell) { return cell->gem() && cell->gem()->hasLabel(); }));
    _labels->countdown();
    checkLabelRequirements();
}

void GemModelGenerator::checkLabelRequirements() {
    _labels->canSpawnDrop = _labels->isPeriodToSpawn() &&
                            std::ranges::any_of(_board.objectives(), [&](const ObjectivePtr& objective) {
                                // Labels on the board count as if collected: with a maximum of 5,
                                // 3 collected and 2 on the board leave no room. Without a goal for
                                // labels none are due.
                                return objective->type() == GemTypes::LABEL_ELEMENT_TYPE &&
                                       objective->currentCount() + _labels->count < _labels->maximum;
                            });
}

void GemModelGenerator::recalculateSpawnMechanics() {
    if (_collectables.empty() || !_hasSpawns)
        return;
    for (SpawnSetting& setting : _collectables) {
        setting.countdown();
        // Cleared for all kinds first, because the loop over the board below only adds.
        setting.count = 0;
    }
    for (const CellModel* cell : _board.cells())
        if (SpawnSetting* setting = cell->gem() ? collectable(cell->gem()->type()) : nullptr)
            ++setting->count;
    // Comes last, since it compares the goals with the counts just made.
    findDueCollectables();
}

SpawnSetting* GemModelGenerator::collectable(int type) {
    const auto found = std::ranges::find(_collectables, type, &SpawnSetting::type);
    return found == _collectables.end() ? nullptr : &*found;
}

// An ingredient is due only while a goal asks for more of it than the board already holds.
void GemModelGenerator::findDueCollectables() {
    for (SpawnSetting& setting : _collectables)
        setting.canSpawnDrop = setting.isPeriodToSpawn() &&
                               std::ranges::any_of(_board.objectives(), [&](const ObjectivePtr& goal) {
                                   // For a goal of 4 with 1 collected and 3 on the board, 3 are
                                   // missing and 3 are there, so no more is due.
                                   return goal->isActual && goal->type() == setting.type &&
                                          goal->objectiveCount() - goal->currentCount() > setting.count;
                               });
}

void GemModelGenerator::recalculateCocoonMechanics() {
    if (!_cocoons)
        return;
    _cocoons->count = static_cast<int>(std::ranges::count_if(_board.cells(), [](const CellModel* cell) {
        return cell->gem() && cell->gem()->type() == GemTypes::COCOON;
    }));
    _cocoons->countdown();
    checkCocoonRequirements();
}

// Where no goal asks for cocoons, one more than the maximum may drop.
void GemModelGenerator::checkCocoonRequirements() {
    const SpawnSetting& rule = *_cocoons;
    // Being below the minimum is enough, even if the period has not run out.
    const bool isDue = rule.count < rule.minimum || rule.hasPeriodRunOut();
    // With a goal, cocoons already collected use up the maximum along with those on the board.
    const bool hasRoom = _cocoonObjective ? _cocoonObjective->currentCount() + rule.count < rule.maximum
                                          : rule.count <= rule.maximum;
    _cocoons->canSpawnDrop = isDue && hasRoom;
}

// A fall

static bool isGemSpawn(const CellModel& cell) {
    return cell.spawnType() == SpawnCellType::SPAWN_GENERATE_NORMAL_GEM ||
           cell.spawnType() == SpawnCellType::LABEL_GEM;
}

void GemModelGenerator::openEmptySpawns() {
    for (CellModel* cell : _board.cells())
        if (isGemSpawn(*cell) && !cell->gem() && !cell->isInClosedByDoorsArea())
            cell->setSpawnActive(true);
}

void GemModelGenerator::updateSpawns() {
    for (CellModel* cell : _board.cells())
        if (isGemSpawn(*cell))
            cell->setSpawnActive(!cell->isInClosedByDoorsArea() &&
                                 !_board.fallingStep().isSpawnWaitingForVerticalFalling(*cell));
}

void GemModelGenerator::fillEmptyCells(std::vector<GemPtr>& added) {
    for (CellModel* cell : _board.cells()) {
        const bool isBallSpawn = cell->spawnType() == SpawnCellType::BALL;
        // A spawn of balls goes on even when it is occupied, so that its state is brought up to
        // date; the next check then keeps it from being filled.
        if ((cell->gem() && !isBallSpawn) || !cell->ableToContain() || cell->isInClosedByDoorsArea())
            continue;
        if (isBallSpawn)
            checkBallSpawnsToActivate(*cell);
        if (cell->gem() || !cell->spawnActive() || !cell->isTop())
            continue;
        // The gem is already in its cell when this returns. The bonus comes after, because it
        // depends on the final type and subtype.
        GemPtr gem = generateAtSpawn(*cell);
        tryAddBonusToGem(*gem);
        added.push_back(std::move(gem));
    }
}

// A spawn of balls opens when one is due; at the top of a column it must always give something.
void GemModelGenerator::checkBallSpawnsToActivate(CellModel& cell) {
    const SpawnSetting* ball = collectable(GemTypes::BALL);
    if (!ball)
        return;
    // Without a rule for balls this is not reached and the cell keeps the state it had.
    cell.setSpawnActive(ball->isPeriodToSpawn());
    if (!cell.spawnActive() && cell.isTop())
        cell.setSpawnActive(true);
}

GemPtr GemModelGenerator::generateAtSpawn(CellModel& cell) {
    const int spawn = cell.spawnType();
    // If several ingredients are due, the first in the list goes first.
    const auto due = std::ranges::find_if(_collectables, &SpawnSetting::canSpawnDrop);
    const bool nothingSpecial = due == _collectables.end() && !_labels && !_cocoons;
    // The short way for plain spawns and for boards where nothing special can come. Past this
    // point the spawn type decides, and a special kind that is not due falls through to the cases
    // below.
    if (nothingSpecial || spawn <= SpawnCellType::SPAWN_COLLECT)
        return generateAndTryChangeToIngredient(cell);
    if (spawn == SpawnCellType::LABEL_GEM && _labels && _labels->canSpawnDrop)
        return generateLabel(cell);
    if (spawn == SpawnCellType::COCOON_SPAWN && _cocoons && _cocoons->canSpawnDrop)
        return generateCocoon(cell);

    const bool anyCollectable =
        spawn == SpawnCellType::SPAWN_GENERATE_COLLECT_GEM_RND && due != _collectables.end();
    // What is left is a spawn for one kind, or a special one with nothing due; generateCollectable
    // finds the rule or falls back to an ordinary gem.
    if (!anyCollectable && spawn != SpawnCellType::SPAWN_GENERATE_NORMAL_GEM)
        return generateCollectable(cell);
    if (anyCollectable) {
        // Used up at once, so that the next spawn filled does not give the same ingredient again.
        due->canSpawnDrop = false;
        due->resetCounter();
    }
    const bool plain = !anyCollectable || due->type == GemTypes::BALL;
    GemPtr gem = plain ? generate() : generateByType(due->type);
    cell.putGem(gem);
    if (plain)
        announce(cell, gem);
    else
        _waiting.push_back({&cell, gem});
    return gem;
}

// The one kind that this spawn gives, when it is due.
GemPtr GemModelGenerator::generateCollectable(CellModel& cell) {
    const int index = SpawnCellType::getIndexForGenerateGemType(cell.spawnType());
    SpawnSetting* setting = collectable(GemTypes::getCollectTypeByIndex(index));
    GemPtr gem;
    if (setting && setting->canSpawnDrop) {
        // Raised right away, so that findDueCollectables at the end already sees this gem on the
        // board.
        ++setting->count;
        setting->resetCounter();
        gem = generateByType(setting->type);
        cell.putGem(gem);
        // Balls do not change places with later gems, so there is nothing to wait for.
        if (setting->type == GemTypes::BALL)
            announce(cell, gem);
        else
            _waiting.push_back({&cell, gem});
    } else {
        gem = generateAndTryChangeToIngredient(cell);
    }
    findDueCollectables();
    return gem;
}

GemPtr GemModelGenerator::generateLabel(CellModel& cell) {
    GemPtr gem = createOfType(GemTypes::LABEL_ELEMENT_TYPE);
    // Butterflies should not carry labels, but the redraws are limited; if all of them fail, the
    // last gem is used as it is.
    for (int draw = 0; draw < MAX_LABEL_DRAWS && GemTypes::isButterflyType(gem->type()); ++draw)
        gem = createOfType(GemTypes::LABEL_ELEMENT_TYPE);
    ++_labels->count;
    _labels->resetCounter();
    cell.putGem(gem);
    announce(cell, gem);
    // Needs the raised count and the reset counter, so that another label is allowed only if it is
    // still due.
    checkLabelRequirements();
    return gem;
}

GemPtr GemModelGenerator::generateCocoon(CellModel& cell) {
    // Each kind in the list has the same chance, whatever its number in the settings.
    const int choice = _board.random().below(static_cast<int>(_cocoonTypes.size()));
    GemPtr gem = generateByType(_cocoonTypes[choice]);
    cell.putGem(gem);
    gem->setSubType(GemSubType::SIMPLE);
    _cocoons->resetCounter();
    ++_cocoons->count;
    checkCocoonRequirements();
    announce(cell, gem);
    return gem;
}

// An ingredient that came through this spawn earlier in the fall changes places with the new gem, so that it
// ends as the last one to enter.
GemPtr GemModelGenerator::generateAndTryChangeToIngredient(CellModel& cell) {
    if (_cocoonsFromCells && _cocoons && _cocoons->canSpawnDrop)
        return generateCocoon(cell);
    GemPtr gem = generate();
    cell.putGem(gem);
    // New entries go to the back, so the first match is the oldest ingredient from this spawn.
    const auto oldest = std::ranges::find(_waiting, &cell, &Waiting::spawn);
    if (oldest == _waiting.end() || cell.spawnType() == SpawnCellType::BALL) {
        announce(cell, gem);
        return gem;
    }

    // Moved out first, because erase destroys the entry that holds it.
    const GemPtr ingredient = std::move(oldest->gem);
    _waiting.erase(oldest);
    // The timer must follow the bomb subtype, which passes to the other gem below.
    if (gem->isBomb()) {
        ingredient->setTimer(gem->timer());
        gem->setTimer(0);
    }
    // The two objects stay in their cells and trade their types. If an ingredient is followed by a
    // red and then a blue gem, the first object ends as red, the second as blue and the third as
    // the ingredient.
    const int type = ingredient->type();
    const int subType = ingredient->subType();
    ingredient->setType(gem->type());
    ingredient->setSubType(gem->subType());
    gem->setType(type);
    gem->setSubType(subType);
    // The older object has its final type now and can be announced, while the new one waits in its
    // place.
    announce(cell, ingredient);
    _waiting.push_back({&cell, gem});
    return gem;
}

void GemModelGenerator::tryAddBonusToGem(BaseGemModel& gem) {
    // Only plain coloured gems get a bonus; a special subtype, a count of its own or a label rules
    // it out.
    if (_timeBonuses.empty() || !gem.isColored() || gem.subType() != GemSubType::SIMPLE ||
        gem.count() != -1 || gem.hasLabel())
        return;
    for (SpawnSetting& setting : _timeBonuses) {
        if (setting.type != gem.type() || !setting.isPeriodToSpawn())
            continue;
        gem.timeBonus = TIME_BONUS_VAL;
        gem.dispatch(GemEvent::TIME_BONUS_CHANGE);
        // Counted and reset at once, so that the next gem of this colour has to wait for a new
        // period.
        ++setting.count;
        setting.resetCounter();
    }
}

void GemModelGenerator::clearSpawnList() {
    // The list is emptied before the first announcement, so entries added meanwhile go into a new
    // list and do not disturb this loop.
    for (const Waiting& waiting : std::exchange(_waiting, {}))
        announce(*waiting.spawn, waiting.gem);
}
