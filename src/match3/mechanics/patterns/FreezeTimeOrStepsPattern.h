// Stops the counter of moves or time for some seconds, and gives timer bombs more time.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class FreezeTimeOrStepsPattern : public BaseBoosterBehaviorPattern {
public:
    struct Settings {
        int seconds = 0;
        int timerBombBonus = 0;
        std::function<void(int secondsLeft)> onTick; // each second, 0 included; may be none
        std::function<void()> onComplete;            // may be none, and may destroy this
    };

    FreezeTimeOrStepsPattern(GameSession& session, Settings settings)
        : BaseBoosterBehaviorPattern(session),
          _settings(std::move(settings)) {}
    // A freeze ends with its pattern, or with its level.
    ~FreezeTimeOrStepsPattern() override { stop(); }

protected:
    bool applyInternal() override;

private:
    void tick();
    void stop();

    Settings _settings;
    CallId _ticks = 0;
    Listener _levelEnd;
    Alive _alive;
};
