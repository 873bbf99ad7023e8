// Finds the moments for other games: the map has come up, lives were offered, a level was won, lost or left.
#pragma once

#include "features/promo/AdvertCounter.h"
#include "features/promo/PlaytemAdvert.h"

#include <optional>
#include <vector>

class Dialog;
class SystemManager;

class PopupCrossPromoController {
public:
    static constexpr const char* LOG = "PopupCrossPromoController";

    // The game, the banner, the offers and their helper must be registered before.
    explicit PopupCrossPromoController(SystemManager& systemManager);

    void showPlaytem() { _playtem.show(); }

private:
    void dialogShown(const Dialog& dialog);
    void dialogGone(const Dialog& dialog);
    void screenShown(const Dialog& screen);
    void registerEvent(AdvertMoment moment);
    void victoryClosed();

    SystemManager& _systemManager;
    std::optional<AdvertMoment> _atNextScreen;
    bool _isDefeatCounted = false; // of the dialog that is open
    PlaytemAdvert _playtem;
    std::vector<Listener> _listeners;
};
