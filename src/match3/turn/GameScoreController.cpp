/*
 * Keeps the running score and works out what a combination adds to it. collectCombination first
 * updates the cascade bonus, then calculates the points while writing them onto gems, adds them up
 * and sends CHANGE. getCombinationScore uses the same constants but changes nothing and gives the
 * worth of a single thing, which the boss code turns into damage. The cascade bonus depends on the
 * board's CASCADE_BEGIN and CASCADE_COMPLETE, so initialize has to come before the first cascade.
 */
#include "match3/turn/GameScoreController.h"

#include "match3/board/gems/PizzaGemModel.h"
#include "match3/match/BoosterTypes.h"

#include <algorithm>
#include <utility>

static constexpr int CASCADE_BONUS_POINTS = 10;
static constexpr int COUNTER_GEM_POINTS = 50; // baskets, pizzas and cocoons
static constexpr int BY_BOMBO_ELEMENT_POINTS = 10;
static constexpr int INGRIDIENTS_FALLDOWN_POINTS = 150;
static constexpr int HERO_DESTROY_SKILL_POINTS = 10;

// 0 for a kind of combination that gives no points by itself.
static int getShapePoints(int combinationType) {
    switch (combinationType) {
    case GemCombinationType::MATCH_SINGLE:
    case GemCombinationType::MATCH_3LINE:
        return 30;
    case GemCombinationType::MATCH_4LINE_H:
    case GemCombinationType::MATCH_4LINE_V:
        return 60;
    case GemCombinationType::MATCH_T:
    case GemCombinationType::MATCH_L:
        return 120;
    case GemCombinationType::MATCH_5LINE:
        return 200;
    default:
        return 0;
    }
}

// For one gem that a booster or a hero's skill cleared; 0 for those that clear nothing.
static int getMarkPoints(const ExtScoreDataVO& mark) {
    if (mark.isBooster) {
        const BoosterTypes::Booster* booster = BoosterTypes::find(mark.id);
        // An id that is not among the boosters gives no points.
        return booster ? booster->points : 0;
    }
    const bool isHero = mark.id == "1" || mark.id == "2" || mark.id == "3";
    return mark.isSkill && isHero ? HERO_DESTROY_SKILL_POINTS : 0;
}

static void setPoints(BaseGemModel& gem, int points) {
    gem.points = points;
    gem.isScored = true;
}

// A cocoon that a booster or a skill took is left out and goes through calculateMarked instead.
static bool isCounterGem(const GemCombinationModel& combination) {
    if (combination.gems().empty())
        return false;
    const int type = combination.gems().front()->type();
    return type == GemTypes::BASKET || type == GemTypes::PIZZA ||
           (type == GemTypes::COCOON && !combination.externalParameters());
}

// `_bonusPoints` is left alone, so a bonus that was set beforehand still counts; dispose clears
// it.
void GameScoreController::initialize(GameFieldModel& board) {
    _log = board.context().log;
    _currentScore = 0;
    _cascadeValue = 0;
    _lastType = -1;
    _isOnCascade = false;
    _cascadeBegin = board.on(BaseGameFieldEvent::CASCADE_BEGIN, [this] { _isOnCascade = true; });
    _cascadeComplete = board.on(BaseGameFieldEvent::CASCADE_COMPLETE, [this] {
        // Forgetting the type keeps the first match of the next cascade from continuing this one.
        if (std::exchange(_isOnCascade, false))
            _lastType = -1;
    });
}

void GameScoreController::dispose() {
    _currentScore = 0;
    _bonusPoints = 0;
    _cascadeValue = 0;
    _lastType = -1;
    _isOnCascade = false;
    _cascadeBegin.stop();
    _cascadeComplete.stop();
}

void GameScoreController::collectCombination(const GemCombinationModel& combination) {
    if (_log)
        _log(LogLevel::Info, LOG,
             "score types " + std::to_string(_lastType) + " " + std::to_string(combination.type()));
    // Must come before calculate, which already adds the new `_cascadeValue`.
    continueCascade(combination.type());
    _currentScore += calculate(combination);
    if (_log)
        _log(LogLevel::Info, LOG, "collected score: " + std::to_string(_currentScore));
    dispatch(ScoreEvent::CHANGE, &combination);
}

void GameScoreController::continueCascade(int type) {
    // Three lines of three in a row within a cascade get 0, 10 and 20 extra, so 30, 40 and 50
    // before bonus points. Types are compared exactly: a horizontal four after a vertical one
    // starts again at 0.
    if (_isOnCascade && type == _lastType) {
        _cascadeValue += CASCADE_BONUS_POINTS;
        return;
    }
    // A single is not remembered, so singles do not raise each other's worth.
    _lastType = type == GemCombinationType::MATCH_SINGLE ? -1 : type;
    _cascadeValue = 0;
}

int GameScoreController::calculate(const GemCombinationModel& combination) const {
    const auto& gems = combination.gems();
    // Called ahead of the branches because it also writes points onto the ingredients, even where
    // another branch decides the result.
    const int ingredients = markIngredients(gems);
    if (isCounterGem(combination)) {
        // Only the first quarter of a pizza gives points.
        const auto* pizza = dynamic_cast<const PizzaGemModel*>(gems.front().get());
        return pizza && pizza->part() != 0 ? 0 : withBonus(COUNTER_GEM_POINTS);
    }
    if (combination.externalParameters())
        return calculateMarked(combination);
    if (ingredients > 0)
        return ingredients * withBonus(INGRIDIENTS_FALLDOWN_POINTS);
    if (const int points = getShapePoints(combination.type())) {
        // A super color bomb in front that has no phase activation makes the shape worth 0, and
        // that 0 is still written onto the middle gem.
        const bool bombOnly =
            !gems.empty() && gems.front()->isSuperColorBomb() && !gems.front()->phaseActivation;
        const int score = bombOnly ? 0 : withBonus(points) + _cascadeValue;
        // The whole score shows over one gem: index 1 of three, index 2 of four or five.
        if (!gems.empty())
            setPoints(*gems[gems.size() / 2], score);
        return score;
    }
    return GemCombinationType::isTypeOfCombinationActivatedByBomb(combination.type()) ? calculateBlast(gems)
                                                                                      : 0;
}

int GameScoreController::markIngredients(const std::vector<GemPtr>& gems) const {
    int count = 0;
    for (const GemPtr& gem : gems) {
        if (!gem->isElementToCollect())
            continue;
        setPoints(*gem, withBonus(INGRIDIENTS_FALLDOWN_POINTS));
        ++count;
    }
    return count;
}

// One unit for each simple gem or bug that is not there to be collected: at 10 a unit, three
// simple gems and a bug give 40. What shows above the gems is decided separately, so the magic bow
// writes the unit even onto gems that are not counted.
int GameScoreController::calculateMarked(const GemCombinationModel& combination) const {
    const ExtScoreDataVO& mark = *combination.externalParameters();
    const int unit = getMarkScore(mark);
    int counted = 0;
    for (const GemPtr& gem : combination.gems()) {
        const bool isSimple = gem->subType() == GemSubType::SIMPLE;
        if (isSimple || (mark.isBooster && mark.id == BoosterTypes::BOOSTER_MAGIC_BOW))
            setPoints(*gem, unit);
        counted += (isSimple || gem->subType() == GemSubType::BUG) && !gem->isElementToCollect();
    }
    return unit * counted;
}

// Each gem counts for the first blast that reaches it.
int GameScoreController::calculateBlast(const std::vector<GemPtr>& gems) const {
    int score = 0;
    for (const GemPtr& gem : gems) {
        if (gem->subType() != GemSubType::SIMPLE || gem->isScored || !gem->colectedFromBombActivation)
            continue;
        // Sets isScored as well, which is what makes a later blast pass over this gem.
        setPoints(*gem, withBonus(BY_BOMBO_ELEMENT_POINTS));
        score += gem->points;
    }
    return score;
}

int GameScoreController::getMarkScore(const ExtScoreDataVO& mark) const {
    const int points = getMarkPoints(mark);
    // The bonus is added only to something that gives points, so a mark worth 0 stays at 0.
    return points ? withBonus(points) : 0;
}

// Differs from calculate where the boss code needs it: counter gems give 0 here although they
// score 50, and ingredients are worth one share and not their sum.
int GameScoreController::getCombinationScore(const GemCombinationModel& combination) const {
    if (isCounterGem(combination))
        return 0;
    if (combination.externalParameters())
        return getMarkScore(*combination.externalParameters());
    if (std::ranges::any_of(combination.gems(), &BaseGemModel::isElementToCollect))
        return withBonus(INGRIDIENTS_FALLDOWN_POINTS);
    if (GemCombinationType::isTypeOfCombinationActivatedByBomb(combination.type()))
        return withBonus(BY_BOMBO_ELEMENT_POINTS);
    const int points = getShapePoints(combination.type());
    // Uses the cascade bonus that the last collected combination left. A line of five right after
    // another one gives 200 + 10, so 210 before bonus points.
    return points ? withBonus(points) + _cascadeValue : -1;
}
