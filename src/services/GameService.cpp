/*
 * Passes calls on to the phone's games network, most of them only while a player is signed in. At
 * the start the sign-in races against an optional timeout, and both end in finish(), which lets
 * the game go on.
 */
#include "services/GameService.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"

static GamesNetwork& network() {
    return *Machine::current().phone.services.games;
}

void GameService::initialize(std::function<void()> ready) {
    _ready = std::move(ready);
    // With a timeout of 0 or less, only the network's answer ends the wait.
    if (const double seconds = _config.gameServiceInitializingTimeout; seconds > 0)
        Machine::current().clock.call(seconds, _alive.guard([this] { onInitiazlizeTimeout(); }));
    network().signIn(_alive.guard([this](bool isSignedIn) {
        Log::log(LOG, this, isSignedIn ? "signed in" : "nobody is signed in");
        finish();
    }));
}

void GameService::onInitiazlizeTimeout() {
    if (!_ready)
        return;
    Log::warn(LOG, this, "the sign-in has failed: timeout");
    // Drops the guarded callbacks before the sign-in is cancelled, so that a late answer isn't
    // taken for a result.
    _alive.reset();
    network().cancelSignIn();
    finish();
}

void GameService::finish() {
    // Emptied before the call, so a second arrival finds nothing to call.
    if (auto ready = std::exchange(_ready, nullptr))
        ready();
}

bool GameService::supported() const {
    return network().supported();
}

bool GameService::authenticated() const {
    return network().signedIn();
}

std::string GameService::uid() const {
    return network().playerId();
}

bool GameService::unlockAchievement(const std::string& key, double percent) {
    const auto known = _config.achievements.find(key);
    if (!authenticated() || known == _config.achievements.end())
        return false;
    // True means that the network was asked, not that it has agreed.
    network().unlockAchievement(known->second, percent);
    return true;
}

bool GameService::submitScore(int64_t score) {
    if (!authenticated()) {
        Log::warn(LOG, this, "no score is submitted, because nobody is signed in");
        return false;
    }
    network().submitScore(_config.achievementsDefaultLeaderboardName, score);
    return true;
}

bool GameService::showAchievements() {
    return authenticated() && network().showAchievements();
}

bool GameService::giftsShowInbox() {
    return authenticated() && network().showGiftInbox();
}
