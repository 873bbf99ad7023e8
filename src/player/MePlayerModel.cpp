/*
 * Takes over the player's record from the server and counts down to the next life and to the end
 * of infinite lives. Both are kept as moments, so the seconds left are worked out anew at each
 * question and don't drift with late ticks. Changes go out as events, which PlayerController
 * passes on.
 */
#include "player/MePlayerModel.h"

#include "core/Log.h"
#include "server/Timestamp.h"

// Reads its own values before storing them, so a refused profile leaves them alone. Absent coins,
// reserved lives, payments and registration stay as they were; absent VIP and infinite life end.
bool MePlayerModel::updateServerData(const Json& json) {
    JsonReader profile(json, "profile");
    int coins = profile.integer("coins", _coins), reserved = profile.integer("reserved_life", _reservedLives),
        paid = profile.integer("paid", _paidCount);
    int64_t registration = profile.longInteger("register", _registration),
            vipExpires = profile.longInteger("vip_expires", int64_t{0}),
            infiniteLifeEnd = profile.longInteger("infinite_life_expires", int64_t{0});
    std::string abMarker = profile.text("ab_session", "");
    if (!profile.ok()) {
        Log::error(LOG, this, "refused:", profile.problem());
        return false;
    }
    if (!readServerData(json))
        return false;
    _reservedLives = reserved;
    _paidCount = paid;
    _registration = registration;
    _vipExpires = vipExpires;
    _abMarker = std::move(abMarker);
    setInfiniteLifeTimeSec(infiniteLifeEnd);
    // Comes after the other values, because its listeners may ask for them at once.
    setCoins(coins);
    dispatch(CHANGE);
    return true;
}

void MePlayerModel::setCoins(int coins) {
    if (std::exchange(_coins, coins) != coins)
        dispatch(COINS_UPDATED, coins);
}

int MePlayerModel::timeLifeRecoverSec() const {
    return _nextLife == 0 ? 0 : static_cast<int>(std::max<int64_t>(0, _nextLife - Timestamp::time()));
}

void MePlayerModel::setTimeLifeRecoverSec(int seconds) {
    // A server that rounds down may say that no second is left, and has the life still to give. Whoever has
    // other lives need not wait for that one.
    if (seconds == 0 && _lifeCount == 0 && _maxLifeCount > 0)
        seconds = 1;
    _nextLife = seconds > 0 ? Timestamp::time() + seconds : 0;
    dispatch(CHANGE);
}

void MePlayerModel::setInfiniteLifeTimeSec(int64_t moment) {
    // A moment already past counts as none, so tick() sends no countdown for it.
    _infiniteLifeEnd = moment > Timestamp::time() ? moment : 0;
}

bool MePlayerModel::isInfiniteLife() const {
    return _infiniteLifeEnd > Timestamp::time();
}

void MePlayerModel::setServerTime(int64_t seconds) {
    _timeSinceRegistration = _registration == 0 ? 0 : static_cast<int>(seconds - _registration);
}

void MePlayerModel::forget() {
    _reservedLives = _paidCount = jammedHelp = 0;
    _nextLife = 0;
    isJammed = false;
}

void MePlayerModel::tick() {
    if (_nextLife != 0) {
        int left = timeLifeRecoverSec();
        // Cleared before the event, so 0 is told once and a listener can set the next moment
        // without losing it.
        if (left == 0)
            _nextLife = 0;
        dispatch(TIME_LIFE_RECOVER, left);
    }
    if (_infiniteLifeEnd != 0) {
        auto left = static_cast<int>(std::max<int64_t>(0, _infiniteLifeEnd - Timestamp::time()));
        if (left == 0)
            _infiniteLifeEnd = 0;
        dispatch(INFINITY_TIME_TICK, left);
    }
}
