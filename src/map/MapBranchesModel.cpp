/*
 * Holds the player's level that opens each secret path, as the server sends it, and works out
 * which levels can be played. The progress along a path is not stored here: it is counted anew
 * from the completed levels at each question, and the player's level is read anew as well.
 */
#include "map/MapBranchesModel.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "game/LevelsModel.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> BRANCHES{"branches"};

MapBranchesModel::MapBranchesModel(SystemManager& systemManager) : _systemManager(systemManager) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("branches", BRANCHES);
    _listener = server.on(BRANCHES, [this](const Json& branches) { update(branches); });
}

void MapBranchesModel::update(const Json& branches) {
    if (!branches.is_object())
        return;
    // The new message replaces the whole table; a branch that it doesn't name is gone.
    _branches.clear();
    for (const auto& [branch, level] : branches.items())
        _branches[ObjectUtil::toInteger(branch)] = ObjectUtil::toInteger(level);
}

int MapBranchesModel::branchOf(int level) {
    // Whole division: 30001 to 30005 all give 3, and a main level below MIN_LEVEL gives 0.
    return level / LevelsModel::MIN_LEVEL;
}

bool MapBranchesModel::isAvailableMapBranch(int branch) const {
    const auto found = _branches.find(branch);
    return found != _branches.end() &&
           found->second <= _systemManager.getController<PlayerController>()->mePlayerModel().level();
}

bool MapBranchesModel::isLevelOpen(int level) const {
    if (level <= LevelsModel::MIN_LEVEL)
        return level <= _systemManager.getController<PlayerController>()->mePlayerModel().level();
    // Event levels need no entry in _branches, but the rule of one after the other holds for them
    // too.
    const bool isOfEvent = level > LevelsModel::MIN_BONUS_LOCATION_LEVEL;
    return (isOfEvent || isAvailableMapBranch(branchOf(level))) &&
           level <= getBranchLastCompletedLevel(branchOf(level)) + 1;
}

int MapBranchesModel::unlockedFromLevel(int branch) const {
    const auto found = _branches.find(branch);
    return found == _branches.end() ? 0 : found->second;
}

int MapBranchesModel::getBranchLastCompletedLevel(int branch) const {
    auto& levels = *_systemManager.getModel<LevelsModel>();
    // Counts up from the number before the first level and stops at the first gap: with 30001,
    // 30002 and 30004 won, the result is 30002, so 30003 is the next one open.
    int level = branch * LevelsModel::MIN_LEVEL;
    while (levels.isLevelCompleted(level + 1))
        ++level;
    return level;
}
