/*
 * Decides whether a gem counts toward an entity goal, trying the cases from counted gems to plain
 * ones to special ones.
 */
#include "match3/board/gems/SorvanithGemModel.h"

#include "match3/board/level/LevelObjectiveVO.h"

bool SorvanithGemModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    if (objective.objectiveType() != LevelObjectiveTypes::ENTITY_TYPE || activated)
        return false;
    const bool sameType = _type == objective.type();
    const bool sameSubType = _subType == objective.subType();
    const bool anySubType = objective.subType() == GemSubType::SIMPLE;

    // A gem with layers qualifies only at its last: a count of 2 is still refused, 1 passes.
    if (_startCount != -1)
        return sameType && anySubType && _count < 2;
    if (_subType == GemSubType::SIMPLE)
        return sameType && anySubType && objective.startCount == -1;
    if (_subType == GemSubType::BUG && sameSubType)
        return true;
    // Colour bombs are asked for without a colour, but take one when they go off.
    const bool anyColor = objective.type() == GemTypes::HAS_NO_COLOR && sameSubType;
    // A goal for plain colour 2 also takes a bomb of colour 2.
    return objective.startCount == -1 && (anyColor || (sameType && (sameSubType || anySubType)));
}
