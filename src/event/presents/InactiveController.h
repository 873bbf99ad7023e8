// When the player of a network has let the game lie for a minute, shows them something that they may like,
// each in its turn.
//
//     inactive->offer<PlayLevel>(StarterPack{}, [sale] { return sale->isAvailable(); });
#pragma once

#include "core/TypeKey.h"
#include "framework/ShowRequest.h"
#include "platform/Clock.h"
#include "platform/Event.h"

#include <functional>
#include <vector>

class SystemManager;

class InactiveController {
public:
    static constexpr double INACTIVE_SECONDS = 60, INACTIVE_SECONDS_IN_BACKGROUND = 20;

    // The game and its lessons must be registered before.
    explicit InactiveController(SystemManager& systemManager);
    ~InactiveController();

    // Shown on this screen while it is available. What is for the map is for all maps.
    template <class Screen> void offer(ShowRequest dialog, std::function<bool()> isAvailable) {
        _offers.push_back({TypeKey::of<Screen>(), std::move(dialog), std::move(isAvailable)});
    }
    void setInactiveTime(double seconds);

private:
    struct Offer {
        TypeKey screen;
        ShowRequest dialog;
        std::function<bool()> isAvailable;
    };

    void screenShown();
    void restartTimer();
    void timeIsUp();
    ShowRequest next();
    bool isDisturbing() const;

    SystemManager& _systemManager;
    std::vector<Offer> _offers;
    TypeKey _screen; // whose offers are shown; none on the others
    double _seconds = INACTIVE_SECONDS;
    CallId _timer = 0;
    size_t _turn = 0, _lastCount = 0;
    std::vector<Listener> _listeners;
};
