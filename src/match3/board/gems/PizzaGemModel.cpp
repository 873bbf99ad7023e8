/*
 * Lets four separate gems act as one pizza by talking through a dispatcher they share. A part
 * turns a match beside it into a side number and sends that out with its group. Part 0 of the
 * group lowers the goal of that side, and once no goal is left it sends a second event, on which
 * the parts of the group mark themselves ready to collect.
 */
#include "match3/board/gems/PizzaGemModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <algorithm>

// The outer sides, clockwise from above the first part: a part and the way out of it.
struct PizzaSide {
    int part;
    int direction;
};
// A place in this list is also the index into the goals, so the order must stay: part 2 matched
// from the right gives 3.
static constexpr PizzaSide SIDES[] = {
    {0, DirectionType::UP},   {1, DirectionType::UP},   {1, DirectionType::RIGHT}, {2, DirectionType::RIGHT},
    {2, DirectionType::DOWN}, {3, DirectionType::DOWN}, {3, DirectionType::LEFT},  {0, DirectionType::LEFT},
};

PizzaGemModel::PizzaGemModel(BoardContext& context)
    : BaseGemModel(*context.gemOptions),
      _pizzas(context.pizzas) {
    _countListener = _pizzas.on(GemEvent::PIZZA_COUNT_CHANGE,
                                [this](const GemEvent::PizzaCount& match) { countGoal(match); });
    _collectListener = _pizzas.on(GemEvent::PIZZA_COLLECT, [this](int group) {
        if (group == _group)
            isElementReadyFroCollectAny = true;
    });
}

void PizzaGemModel::modifyInternalAfter(const GemRecord& record) {
    if (!record.details)
        return;
    _group = record.details->group;
    _part = record.details->part;
    _goals = record.details->goals;
}

void PizzaGemModel::updateCount(int color, int direction) {
    int index = -1; // a side inside the pizza has no goal
    for (int side = 0; side < static_cast<int>(std::size(SIDES)); ++side)
        if (SIDES[side].part == _part && SIDES[side].direction == direction)
            index = side;
    _pizzas.dispatch(GemEvent::PIZZA_COUNT_CHANGE, {_group, color, index});
}

void PizzaGemModel::countGoal(const GemEvent::PizzaCount& match) {
    // An index of -1 turns into a huge number in the cast, so this size check drops inner sides
    // too.
    if (_part != 0 || match.group != _group || static_cast<size_t>(match.index) >= _goals.size())
        return;
    ColorCount& goal = _goals[match.index];
    // A goal already at 0 stops here, so it never goes negative or announces the collection again.
    if (goal.color != match.type || goal.count <= 0)
        return;
    --goal.count;
    dispatch(GemEvent::COUNT_CHANGE);
    checkCollect();
}

void PizzaGemModel::checkCollect() {
    if (std::ranges::none_of(_goals, [](const ColorCount& one) { return one.count > 0; }))
        _pizzas.dispatch(GemEvent::PIZZA_COLLECT, _group);
}

void PizzaGemModel::rotate() {
    if (_part != 0 || _goals.empty())
        return;
    // The last goal comes to the front and the others move up one, so that of side 7 now belongs
    // to side 0.
    std::rotate(_goals.begin(), _goals.end() - 1, _goals.end());
    dispatch(GemEvent::PIZZA_ROTATE);
}

bool PizzaGemModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    // Only part 0 answers, so a pizza counts once and not four times.
    return objective.isActual && !activated && _type == objective.type() && _part == 0;
}

void PizzaGemModel::destroy() {
    // Both callbacks hold a pointer to this gem, so they end before the base class takes it down.
    _countListener.stop();
    _collectListener.stop();
    BaseGemModel::destroy();
}

std::string PizzaGemModel::toString() const {
    return "[PizzaGem:" + std::to_string(_type) + "/" + std::to_string(_subType) + " {" +
           std::to_string(_row) + "," + std::to_string(_column) + "} " + std::to_string(_count) + ", " +
           goalsToString(_goals) + " {group: " + std::to_string(_group) + ", part: " + std::to_string(_part) +
           "}] ";
}
