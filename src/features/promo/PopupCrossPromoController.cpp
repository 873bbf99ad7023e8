#include "features/promo/PopupCrossPromoController.h"

#include "core/SystemManager.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/Offers.h"
#include "features/promo/PromoDialogs.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

PopupCrossPromoController::PopupCrossPromoController(SystemManager& systemManager)
    : _systemManager(systemManager) {
    _listeners.push_back(systemManager.dialogManager()->on(DialogConstants::HIDE_COMPLETE,
                                                           [this](Dialog* dialog) { dialogGone(*dialog); }));
    _listeners.push_back(systemManager.screenManager()->on(DialogConstants::SHOW_COMPLETE,
                                                           [this](Dialog* screen) { screenShown(*screen); }));
    // Told when the map is there.
    _listeners.push_back(systemManager.getController<GameController>()->on(
        GameController::TRACK_ABORT_GAME, [this] { happened(AdvertMoment::LEVEL_LEFT); }));
}

void PopupCrossPromoController::dialogGone(const Dialog& dialog) {
    const TypeKey type = dialog.request().type();
    if (type == TypeKey::of<BuyLife>())
        happened(AdvertMoment::LIVES_OFFERED);
    if (type != TypeKey::of<Defeat>())
        return;
    _systemManager.getModel<InGameBanner>()->incrementDefeatCounter();
    _systemManager.getModel<Offers>()->incrementDefeatCounter();
    _isDefeated = true;
}

void PopupCrossPromoController::screenShown(const Dialog& screen) {
    if (std::exchange(_isDefeated, false))
        happened(AdvertMoment::DEFEATED);
    if (screen.request().type() != TypeKey::of<Lobby>())
        return;
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    if (auto steps = _systemManager.getModel<Offers>()->checkDoneOffer(level); !steps.empty())
        _systemManager.dialogManager()->show(OffersGreeting{std::move(steps)});
}

void PopupCrossPromoController::happened(AdvertMoment moment) {
    _systemManager.getModel<InGameBanner>()->registerEvent(moment);
    _systemManager.getModel<Offers>()->registerEvent(moment);
}
