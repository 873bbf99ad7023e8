// The player: coins, lives and how far they have come.
#pragma once

#include "player/PlayerModel.h"

class MePlayerModel : public PlayerModel {
public:
    static constexpr Event<int> COINS_UPDATED{"coinsUpdated"};
    // Each second while it counts: the seconds that are left, 0 at the last time.
    static constexpr Event<int> TIME_LIFE_RECOVER{"timeLifeRecover"};
    static constexpr Event<int> INFINITY_TIME_TICK{"infinityTimeTick"};

    bool updateServerData(const Json& profile) override;

    int coins() const { return _coins; }
    void setCoins(int coins);
    bool isCanBuy(int price) const { return _coins >= price; }

    bool hasLife() const { return _lifeCount > 0; } // infinite lives don't count
    int reservedLives() const { return _reservedLives; }
    int timeLifeRecoverSec() const; // until the next life; 0 while none is on its way
    void setTimeLifeRecoverSec(int seconds);
    int64_t infiniteLifeTimeSec() const { return _infiniteLifeEnd; } // the moment they end, or 0
    void setInfiniteLifeTimeSec(int64_t moment);
    bool isInfiniteLife() const;

    int64_t vipExpiresTime() const { return _vipExpires; } // the moment it ends, or 0
    bool hasRealCashPayment() const { return _paidCount > 0; }
    int64_t registrationTimestamp() const { return _registration; }
    int timeSinceRegistrationSec() const { return _timeSinceRegistration; } // at the server's last answer
    void setServerTime(int64_t seconds);
    const std::string& abMarker() const { return _abMarker; }

    void forget(); // what the next player's profile may not mention
    void tick();   // each second

private:
    int _coins = 0;
    int _reservedLives = 0;
    int _paidCount = 0;
    int _timeSinceRegistration = 0;
    int64_t _nextLife = 0; // moments of the server's time; 0 while nothing is awaited
    int64_t _infiniteLifeEnd = 0;
    int64_t _vipExpires = 0;
    int64_t _registration = 0;
    std::string _abMarker;
};
