// Finds the moments for other games: the map has come up, lives were offered, a level was won, lost or left.
#pragma once

#include "core/Lock.h"
#include "features/promo/AdvertCounter.h"
#include "platform/basics/Event.h"

#include <optional>
#include <vector>

class Dialog;
class SystemManager;

class PopupCrossPromoController {
public:
    static constexpr const char* LOG = "PopupCrossPromoController";

    // The game, the banner, the offers and their helper must be registered before.
    explicit PopupCrossPromoController(SystemManager& systemManager);

    // Asks the web page around a browser build for an advert, at every third call.
    void showPlaytem();

private:
    void dialogShown(const Dialog& dialog);
    void dialogGone(const Dialog& dialog);
    void screenShown(const Dialog& screen);
    void registerEvent(AdvertMoment moment);
    void victoryClosed();
    void playtemOpened();
    void playtemFinished();

    SystemManager& _systemManager;
    std::optional<AdvertMoment> _atNextScreen;
    bool _isDefeatCounted = false; // of the dialog that is open
    int _playtemCalls = 0;
    Hold _playtemSpinner;
    Listener _playtemOpened, _playtemFinished, _playtemDialogListener;
    std::vector<Listener> _listeners;
};
