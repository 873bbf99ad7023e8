/*
 * Copies the types and subtypes of a combination's gems and features into plain records, gems
 * first, so that later changes to those objects leave the record as it was.
 */
#include "match3/match/CombinationsInfo.h"

#include "match3/match/GemCombinationModel.h"

void CombinationsInfo::addCombination(const GemCombinationModel& combination) {
    CombinationInfo info;
    info.type = combination.type();
    info.isMatchCombination = !GemCombinationType::isTypeOfCombinationActivatedByBomb(info.type);
    info.entities.reserve(combination.gems().size() + combination.cellFeatures.size());
    for (const GemPtr& gem : combination.gems())
        info.entities.push_back({.isGem = true, .type = gem->type(), .subType = gem->subType()});
    for (const FeaturePtr& feature : combination.cellFeatures)
        info.entities.push_back({.type = feature->type()});
    // The flag adds 1 or 0, so a blast raises only the total below.
    matchCombinationsCount += info.isMatchCombination;
    ++totalCombinationsCount;
    combinations.push_back(std::move(info));
}

void CombinationsInfo::clear() {
    matchCombinationsCount = totalCombinationsCount = 0;
    combinations.clear();
}
