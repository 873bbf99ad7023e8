// Which levels are open to the player. On the secret path of each location, which opens at a level of the
// player, they open one after the other; so do those of an event.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <map>

class LevelsModel;
class SystemManager;

class MapBranchesModel {
public:
    static constexpr int LEVELS = 5; // of each branch: those of branch 3 are 30001 to 30005

    // The connection, the player and the levels must be registered before.
    explicit MapBranchesModel(SystemManager& systemManager);

    static int branchOf(int level); // 0 on the main path
    bool isAvailableMapBranch(int branch) const;
    bool isLevelOpen(int level) const;
    int unlockedFromLevel(int branch) const; // 0 where there is no such branch
    // The last of those won one after the other, or the number before the first one.
    int getBranchLastCompletedLevel(int branch) const;
    // An event's levels are numbered like those of a branch.
    int getEventLastCompletedLevel(int level) const { return getBranchLastCompletedLevel(branchOf(level)); }

private:
    void update(const Json& branches);

    SystemManager& _systemManager;
    std::map<int, int> _branches; // the player's level that opens each
    Listener _listener;
};
