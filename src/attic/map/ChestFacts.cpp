/*
 * Chests are read from a location's text or found by level, where the first match wins.
 */
#include "attic/map/ChestFacts.h"

#include "core/utils/ObjectUtil.h"

namespace chestFacts {

std::optional<ChestVO> createFromString(const std::string& location) {
    return location.empty() ? std::nullopt : std::optional(ChestVO{ObjectUtil::toInteger(location), true});
}

const Json& getChestDataForLevel(const TreasureChestModel& chests, int level) {
    // A static null outlives the call, so a reference to it can be returned.
    static const Json NONE;
    for (const Json& chest : chests.data())
        if (ObjectUtil::integer(chest, "levelToUnlock") == level)
            return chest;
    return NONE;
}

}
