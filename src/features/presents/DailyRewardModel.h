// A present a day. The game server leads the player up a ladder of five days, says when the next present is
// due, and gives it.
#pragma once

#include "server/ServerConnection.h"

#include <string>
#include <vector>

class SystemManager;

struct RewardItemVO {
    std::string type; // "coins" or "booster"
    std::string id;   // of the booster
    int day = 0;
    int count = 0;
};

class DailyRewardModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "dailyRewardService";
    static constexpr Event<> UPDATE_DAILY_REWARD_DATA{"updateDailyRewardData"};
    static constexpr int FIRST_DAY = 1, LAST_DAY = 5;

    // The server's connection must be registered before.
    explicit DailyRewardModel(SystemManager& systemManager);

    const std::vector<RewardItemVO>& rewardItemVOArray() const { return _rewards; }
    int64_t timeUnlockBonus() const { return _timeUnlockBonus; } // 0 while a present is due
    int realPackId() const { return _realPackId; }               // nothing uses it yet
    bool isRewardActive(const RewardItemVO& reward) const;
    // Today's present, whether it was taken or not; none without a ladder.
    const RewardItemVO* activeReward() const;
    bool canShow() const { return activeReward() && _timeUnlockBonus == 0; }
    bool isPossible() const { return canShow() && !isShowed; }
    bool isShowed = false; // to this player, in this run of the game

    // Takes today's present. What it brings reaches the player with the answer.
    void fetchRewardList(ServerConnection::Callback done);

private:
    void take(const Json& section);

    ServerConnection& _server;
    std::vector<RewardItemVO> _rewards;
    int _activeDay = 0; // of the next present that can be taken
    int64_t _timeUnlockBonus = 0;
    int _realPackId = 0;
    Listener _listener, _playerListener;
};
