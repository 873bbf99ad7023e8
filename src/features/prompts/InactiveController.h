// When the player of a network has let the game lie for a minute, shows them something that they may like,
// each in its turn.
#pragma once

#include "framework/dialogs/ShowRequest.h"
#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"
#include "player/Offerings.h"

#include <functional>
#include <vector>

class SystemManager;

class InactiveController {
public:
    static constexpr double INACTIVE_SECONDS = 60, INACTIVE_SECONDS_IN_BACKGROUND = 20;

    // The game and its lessons must be registered before.
    explicit InactiveController(SystemManager& systemManager);
    ~InactiveController();

    void setInactiveTime(double seconds);

private:
    std::optional<Occasion> occasion() const; // none between screens, and on one where nothing is offered
    void restartTimer();
    void timeIsUp();
    ShowRequest next();
    bool isDisturbing() const;

    SystemManager& _systemManager;
    double _seconds = INACTIVE_SECONDS;
    CallId _timer = 0;
    size_t _turn = 0, _lastCount = 0;
    std::vector<Listener> _listeners;
};
