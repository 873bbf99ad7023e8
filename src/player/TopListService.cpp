#include "player/TopListService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/CacheService.h"

#include <nlohmann/json.hpp>

static int scoreOf(const Json& entry) {
    return ObjectUtil::integer(entry, "score");
}

void TopListService::downloadLevelTop(int level, Callback callback) {
    auto& system = *SystemManager::getInstance();
    auto& players = *system.getController<PlayerController>();
    const std::string& me = players.mePlayerModel().socialID();
    std::string ids;
    for (const std::string& id : players.appFriendIDVec())
        ids += id + ";";
    system.getController<CacheService>()->apiRequest(
        "level/gettop", {{"id", level}, {"social_id", me}, {"friends_list", ids + me}},
        [callback = std::move(callback)](const ServerAnswer& answer) {
            const Json& top = ObjectUtil::getValueByKeys(answer.data, {"level_top"});
            if (!top.is_array())
                return Log::info(LOG, "TopListService", "LEVEL TOP DADA NOT DOWNLOADED");
            std::vector<Json> entries(top.begin(), top.end());
            std::ranges::stable_sort(entries, std::greater(), scoreOf);
            callback(std::make_shared<const Json>(std::move(entries)));
        });
}
