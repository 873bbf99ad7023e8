// The store's rating of the game: whether the player may be asked for one, and the way to its page.
#pragma once

#include "platform/basics/Event.h"
#include "server/MobileConfigVO.h"

class ValueGroup;

class RateService {
public:
    explicit RateService(const MobileConfigVO& config);

    bool isInitialized() const; // the phone has the store's own prompt
    bool isCanRate() const;     // false once the player has answered "never"
    bool isDidRate() const;

    int getActionCounter() const; // of wins since the player was last asked
    void incrementActionCounter();
    void resetActionCounter();

    void resetRateBoxConditions();
    // Opens the game's page in the store, if the player has played enough and may still be asked.
    void showRatingDialog(int conditionValue);

private:
    const MobileConfigVO& _config;
    ValueGroup& _settings;
    bool _wasShown = false; // since the conditions were reset
    Listener _ratedListener, _neverListener;
};
