// The phone maker's network of players: achievements, scores and gifts.
#pragma once

#include "platform/basics/Event.h"

#include <cstdint>
#include <functional>
#include <string>

namespace mobile {

class GameService {
public:
    static constexpr const char* LOG = "GameService";

    // Signs the player in. Calls back once, whatever comes of it.
    void initialize(std::function<void()> ready);
    void onInitiazlizeTimeout(); // it is waited for no longer

    bool authenticated() const;
    std::string uid() const; // "" without a player
    bool unlockAchievement(const std::string& id, double percent = 100);
    bool submitScore(int64_t score); // to the default leaderboard
    bool showAchievements();         // false where there is nothing to show
    bool giftsShowInbox();

    std::string defaultLeaderboard;

private:
    void finish();

    std::function<void()> _ready;
    Alive _alive;
};

}
