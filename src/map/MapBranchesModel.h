// The secret paths of the map: each location has one, which opens at a level of the player, and one level
// after the other.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <map>

class LevelsModel;
class SystemManager;

class MapBranchesModel {
public:
    static constexpr int MIN_LEVEL = 10000; // the levels of branch 3 are 30001, 30002 and so on

    // The connection, the player and the levels must be registered before.
    explicit MapBranchesModel(SystemManager& systemManager);

    static int branchOf(int level) { return level / MIN_LEVEL; } // 0 on the main path
    bool isAvailableMapBranch(int branch) const;
    int unlockedFromLevel(int branch) const; // 0 where there is no such branch
    // The last of those won one after the other, or the number before the first one.
    int getBranchLastCompletedLevel(int branch) const;

private:
    void update(const Json& branches);

    SystemManager& _systemManager;
    std::map<int, int> _branches; // the player's level that opens each
    Listener _listener;
};
