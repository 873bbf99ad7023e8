// What else is known of the map's chests.
#pragma once

#include "map/chests/TreasureChestModel.h"

namespace chestFacts {

std::optional<ChestVO> createFromString(const std::string& location); // ready to be opened
// What is in the chest that this level unlocks, and what unlocks it; null where there is none.
const Json& getChestDataForLevel(const TreasureChestModel& chests, int level);

}
