// Finds the moments for other games: the map has come up, lives were offered, a level was lost or left.
#pragma once

#include "platform/basics/Event.h"

#include <vector>

class Dialog;
class SystemManager;
enum class AdvertMoment;

class PopupCrossPromoController {
public:
    // The game must be registered before.
    explicit PopupCrossPromoController(SystemManager& systemManager);

private:
    void dialogGone(const Dialog& dialog);
    void screenShown(const Dialog& screen);
    void happened(AdvertMoment moment);

    SystemManager& _systemManager;
    bool _isDefeated = false; // and no other screen has come up since
    std::vector<Listener> _listeners;
};
