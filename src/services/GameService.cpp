#include "services/GameService.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"

namespace mobile {

static GamesNetwork& network() {
    return *Machine::current().phone.services.games;
}

void GameService::initialize(std::function<void()> ready) {
    _ready = std::move(ready);
    network().signIn(_alive.guard([this](bool isSignedIn) {
        Log::log(LOG, isSignedIn ? "signed in" : "nobody is signed in");
        finish();
    }));
}

void GameService::onInitiazlizeTimeout() {
    finish();
}

void GameService::finish() {
    if (auto ready = std::exchange(_ready, nullptr))
        ready();
}

bool GameService::authenticated() const {
    return network().signedIn();
}

std::string GameService::uid() const {
    return network().playerId();
}

bool GameService::unlockAchievement(const std::string& id, double percent) {
    if (!authenticated() || id.empty())
        return false;
    network().unlockAchievement(id, percent);
    return true;
}

bool GameService::submitScore(int64_t score) {
    if (!authenticated())
        return false;
    network().submitScore(defaultLeaderboard, score);
    return true;
}

bool GameService::showAchievements() {
    return authenticated() && network().showAchievements();
}

bool GameService::giftsShowInbox() {
    return authenticated() && network().showGiftInbox();
}

}
