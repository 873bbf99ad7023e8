/*
 * Works out what a won level means beyond its stars: the id of a boss achievement, and whether a
 * friend was passed in level or in score. The functions keep no state between calls; players,
 * dialogs and the game service are reached through the SystemManager, and scores are read from the
 * level's top as JSON.
 */
#include "game/AfterVictory.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "game/LevelsModel.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

namespace AfterVictory {

std::string bossAchievement(int level) {
    constexpr int BRANCH_LEVELS = 5, LOCATION_LEVELS = 15;
    // Settles each level above MIN_LEVEL that ends in 5, even one that is also a multiple of 15.
    if (level > LevelsModel::MIN_LEVEL && level % 10 == BRANCH_LEVELS)
        return "BOSS_" + std::to_string(level / LevelsModel::MIN_LEVEL) + "_5";
    // Level 30 ends in 0 and comes here: 30 / 15 = 2 gives "BOSS_2_30".
    if (level % LOCATION_LEVELS == 0)
        return "BOSS_" + std::to_string(level / LOCATION_LEVELS) + "_" + std::to_string(level);
    return "";
}

void unlockBossAchievement(SystemManager& systemManager, int level) {
    if (auto* mobile = systemManager.getController<MobileController>())
        mobile->mobile().gameService().unlockAchievement(bossAchievement(level));
}

static int scoreOf(const Json& entry) {
    return ObjectUtil::integer(entry, "score");
}

static bool hasScore(const Json& levelTop, const std::string& userID) {
    return std::ranges::any_of(levelTop, [&](const Json& entry) {
        return ObjectUtil::text(entry, "user_id") == userID && scoreOf(entry) > 0;
    });
}

bool checkOvertake(SystemManager& systemManager, const Json& levelTop) {
    PlayerController& players = *systemManager.getController<PlayerController>();
    // The level the player has just left. At level 8 friends on 7 are looked for; at level 6 this
    // is 5, below FIRST_LEVEL, and nobody is.
    const int friendsLevel = players.mePlayerModel().level() - 1;
    if (friendsLevel < FIRST_LEVEL)
        return false;
    for (const auto& user : players.friendPlayerModelVec())
        if (user->level() == friendsLevel && !hasScore(levelTop, user->socialID())) {
            // Only the first friend found is shown, so a win brings at most one such dialog.
            systemManager.dialogManager()->show(OvertakeFriend{user->socialID(), friendsLevel});
            return true;
        }
    return false;
}

bool isFriendBeaten(const Json& topBefore, int points, const std::string& playerID) {
    auto best = std::max_element(topBefore.begin(), topBefore.end(), [](const Json& one, const Json& other) {
        return scoreOf(one) < scoreOf(other);
    });
    // An empty top has no best entry and must not be read. Equal points count as beaten, 500
    // against 500 for example, but a player who led already beats nobody.
    return best != topBefore.end() && points >= scoreOf(*best) &&
           ObjectUtil::text(*best, "user_id") != playerID;
}

}
