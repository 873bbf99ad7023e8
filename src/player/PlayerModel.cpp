/*
 * Takes what the server tells of a player and dispatches CHANGE once all the fields have been set,
 * so listeners see them together.
 */
#include "player/PlayerModel.h"

#include "core/Log.h"
#include "server/Timestamp.h"

bool PlayerModel::updateServerData(const Json& profile) {
    if (!readServerData(profile))
        return false;
    dispatch(CHANGE);
    return true;
}

bool PlayerModel::readServerData(const Json& json) {
    JsonReader profile(json, "profile");
    int level = profile.integer("level", _level), lives = profile.integer("life", _lifeCount),
        maxLives = profile.integer("max_life", _maxLifeCount), vipType = profile.integer("vip_type", 0);
    int64_t lastVisit = profile.longInteger("last_visit", int64_t{0});
    bool jammed = profile.flag("jammed", isJammed);
    // Nothing is assigned before this check, so a refused profile leaves the old values whole.
    if (!profile.ok()) {
        Log::error(LOG, this, "refused:", profile.problem());
        return false;
    }
    _level = level;
    _lifeCount = lives;
    _maxLifeCount = maxLives;
    // A profile without this key keeps the absence known before. A visit in the future counts as 0
    // seconds.
    if (profile.has("last_visit"))
        _absence = lastVisit > 0 ? std::max<int64_t>(0, Timestamp::time() - lastVisit) : 0;
    _vipType = vipType;
    isJammed = jammed;
    _hasServerData = true;
    _isVIP = vipType > 0;
    return true;
}

void PlayerModel::setIsVIP(bool isVIP) {
    // Setting the value it already has dispatches nothing.
    if (std::exchange(_isVIP, isVIP) != isVIP)
        dispatch(CHANGE);
}

int PlayerModel::daysAfterLastVisit() const {
    constexpr int DAY = 86400;
    // Whole days, rounded down: 172799 seconds are 1 day.
    return static_cast<int>(secondsAfterLastVisit() / DAY);
}
