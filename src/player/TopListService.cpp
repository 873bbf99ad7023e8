/*
 * Asks the cache service for a level's scores and hands them on sorted, the best first.
 * Downloading, refreshing and looking up build the same question for a level, so that a lookup can
 * find what a download has brought. An answer passes through sorted() on each of these ways.
 */
#include "player/TopListService.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/CacheService.h"

#include <nlohmann/json.hpp>

static constexpr const char* METHOD = "level/gettop";

static PlayerController& players() {
    return *SystemManager::getInstance()->getController<PlayerController>();
}

// Whoever has reached a friend's score has beaten it, so of equal ones the player's stands first.
static std::pair<int, bool> rankOf(const Json& entry) {
    // Pairs compare by score first and then by the flag, where true is greater: with 500 each,
    // {500, true} comes before {500, false}.
    return {ObjectUtil::integer(entry, "score"),
            ObjectUtil::text(entry, "user_id") == players().mePlayerModel().socialID()};
}

static Json question(int level) {
    const std::string& me = players().mePlayerModel().socialID();
    std::string ids;
    // The friends "7" and "9" with the player "3" give "7;9;3": the player's own id goes last,
    // without a semicolon.
    for (const std::string& id : players().appFriendIDVec())
        ids += id + ";";
    return {{"id", level}, {"social_id", me}, {"friends_list", ids + me}};
}

// None where the server has not told it.
static std::shared_ptr<const Json> sorted(const Json& answer) {
    const Json& top = ObjectUtil::valueOf(answer, "level_top");
    if (!top.is_array())
        return nullptr;
    // Sorts a copy, since the answer is const. Friends with equal scores keep the order in which
    // the server sent them.
    std::vector<Json> entries(top.begin(), top.end());
    std::ranges::stable_sort(entries, std::greater(), rankOf);
    return std::make_shared<const Json>(std::move(entries));
}

static ServerConnection::Callback telling(TopListService::Callback callback) {
    return [callback = std::move(callback)](const ServerAnswer& answer) {
        // An empty list still reaches the callback; only an answer without an array is logged
        // instead.
        if (auto top = sorted(answer.data))
            callback(std::move(top));
        else
            Log::info(TopListService::LOG, "TopListService", "LEVEL TOP DADA NOT DOWNLOADED");
    };
}

void TopListService::downloadLevelTop(int level, Callback callback) {
    auto& cache = *SystemManager::getInstance()->getController<CacheService>();
    cache.apiRequest(METHOD, question(level), telling(std::move(callback)));
}

void TopListService::refreshLevelTop(int level, Callback callback) {
    constexpr int64_t OLD = 300;
    auto& cache = *SystemManager::getInstance()->getController<CacheService>();
    cache.refresh(METHOD, question(level), OLD, telling(std::move(callback)));
}

std::shared_ptr<const Json> TopListService::knownLevelTop(int level) {
    const auto* cache = SystemManager::getInstance()->getController<CacheService>();
    // Both a missing cache service and an unknown answer end as none.
    const Json* answer = cache ? cache->known(METHOD, question(level)) : nullptr;
    return answer ? sorted(*answer) : nullptr;
}
