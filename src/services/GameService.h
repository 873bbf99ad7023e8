// The phone maker's network of players: achievements, scores and gifts.
#pragma once

#include "platform/basics/Event.h"
#include "server/MobileConfigVO.h"

#include <cstdint>
#include <functional>
#include <string>

class GameService {
public:
    static constexpr const char* LOG = "GameService";

    explicit GameService(const MobileConfigVO& config) : _config(config) {}

    // Signs the player in. Calls back once, whatever comes of it.
    void initialize(std::function<void()> ready);
    void onInitiazlizeTimeout(); // it is waited for no longer

    bool supported() const; // by this phone
    bool authenticated() const;
    std::string uid() const; // "" without a player
    // By its key, such as "BOSS_1_15" or "CAT_LEVEL_2"; the settings tell the service's own id of each.
    bool unlockAchievement(const std::string& key, double percent = 100);
    bool submitScore(int64_t score); // to the default leaderboard
    bool showAchievements();         // false where there is nothing to show
    bool giftsShowInbox();

private:
    void finish();

    const MobileConfigVO& _config;
    std::function<void()> _ready;
    Alive _alive;
};
