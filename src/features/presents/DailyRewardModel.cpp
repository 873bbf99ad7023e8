/*
 * Keeps what the server last said of the daily ladder and works out from it which present is
 * today's. The "daily_bonus" section arrives as a service event, take() checks and stores it, and
 * then tells the listeners. fetchRewardList() only sends the request and changes nothing here
 * itself.
 */
#include "features/presents/DailyRewardModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

#include <algorithm>

static constexpr Event<Json> DAILY_BONUS_CHANGE{"daily_bonus_change"};

DailyRewardModel::DailyRewardModel(SystemManager& systemManager)
    : _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("daily_bonus", DAILY_BONUS_CHANGE);
    _listener = _server.on(DAILY_BONUS_CHANGE, [this](const Json& section) { take(section); });
    _playerListener =
        systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED, [this] {
            // Without rewards activeReward() finds none, so canShow() stays false until a section
            // for the new player arrives.
            _rewards.clear();
            isShowed = false;
        });
}

// Everything is read into locals first, so a faulty section leaves the former ladder whole. A
// missing time becomes -1, which does not count as due.
void DailyRewardModel::take(const Json& section) {
    if (section.is_null())
        return;
    const JsonReader bonus(section, "daily_bonus");
    std::vector<RewardItemVO> rewards;
    if (bonus.has("list"))
        for (const JsonReader& rung : bonus.list("list"))
            rewards.push_back(
                {rung.text("type"), rung.text("id", ""), rung.integer("day"), rung.integer("count")});
    const int activeDay = bonus.integer("active", -1);
    const int64_t timeUnlockBonus = bonus.longInteger("time_unlock_bonus", int64_t{-1});
    if (activeDay < -1)
        bonus.refuse("active", "a day of the ladder");
    if (!bonus.ok())
        return Log::error(LOG, this, bonus.problem());
    _rewards = std::move(rewards);
    _activeDay = activeDay;
    _timeUnlockBonus = timeUnlockBonus;
    _realPackId = ObjectUtil::integer(section, "real_pack_id");
    dispatch(UPDATE_DAILY_REWARD_DATA);
}

// Once it was taken, the server already speaks of the next one. After the last day the ladder begins anew.
bool DailyRewardModel::isRewardActive(const RewardItemVO& reward) const {
    // Day 3 with time 0 makes 3 today's. Day 4 with time still to wait also gives 3, and day 1
    // with a wait gives 5.
    const int lastTaken = _activeDay == FIRST_DAY ? LAST_DAY : _activeDay - 1;
    return reward.day == (_timeUnlockBonus == 0 ? _activeDay : lastTaken);
}

// The pointer leads into _rewards and must not be kept: the next section or a change of player
// makes it invalid.
const RewardItemVO* DailyRewardModel::activeReward() const {
    const auto found =
        std::ranges::find_if(_rewards, [this](const auto& reward) { return isRewardActive(reward); });
    return found == _rewards.end() ? nullptr : &*found;
}

void DailyRewardModel::fetchRewardList(ServerConnection::Callback done) {
    _server.apiRequest("main/acceptdailybonus", Json::object(), std::move(done));
}
