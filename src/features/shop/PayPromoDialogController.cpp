/*
 * Decides when a losing player is offered the pack, and sells it. Defeats are counted from the
 * game's event, while the callers report the moments at which the dialog may appear. Such a moment
 * away from the map is remembered as pending and tried again when checkConditionsForShowingDialog
 * is called.
 */
#include "features/shop/PayPromoDialogController.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "shop/FirstPaidModel.h"
#include "shop/ShopController.h"

PayPromoDialogController::PayPromoDialogController(SystemManager& systemManager)
    : _systemManager(systemManager) {
    _defeatListener = systemManager.getController<GameController>()->on(GameController::TRACK_LOSE_GAME,
                                                                        [this] { ++_defeats; });
}

CashShopModel::Pack PayPromoDialogController::payPromoPack() const {
    constexpr const char* TAG = "promotion";
    const auto pack =
        _systemManager.getController<ShopController>()->cashShopModel().getCashItemVOByParamName(TAG);
    // A pack without a store product cannot be bought, so it counts as no offer, as does one
    // already paid for.
    return _isAlreadyPayed || !pack || FirstPaidModel::productOf(*pack).empty() ? nullptr : pack;
}

void PayPromoDialogController::purchaseItem() {
    const auto pack = payPromoPack();
    if (!pack)
        return;
    _systemManager.getController<ShopController>()->buyForCash(FirstPaidModel::productOf(*pack),
                                                               _alive.guard([this](bool isBought) {
                                                                   if (!isBought)
                                                                       return;
                                                                   // Set before the event goes out, so that a listener
                                                                   // asking for the pack gets none. A failed purchase
                                                                   // changes nothing, and the pack stays on offer.
                                                                   _isAlreadyPayed = true;
                                                                   dispatch(PAY_PROMO_STATE_CHANGED);
                                                               }));
}

void PayPromoDialogController::showAfterDefeatDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // With a life left, the first defeat returns here and the second resets the count and shows
    // the pack. Without one the count is neither checked nor reset.
    if (player.hasLife()) {
        if (_defeats < MAX_AVAILABLE_DEFEAT)
            return;
        _defeats = 0;
    }
    tryToShow();
}

void PayPromoDialogController::showAfterBuyLifeDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // A player whose lives are full is left alone.
    if (player.lifeCount() < player.maxLifeCount())
        tryToShow();
}

void PayPromoDialogController::checkConditionsForShowingDialog() {
    if (_isPending)
        tryToShow();
}

void PayPromoDialogController::tryToShow() {
    // Written anew by every try: away from the map it becomes true, on the map it is cleared even
    // if there is no pack to show.
    _isPending = !_systemManager.screenManager()->shows<Lobby>();
    if (!_isPending && payPromoPack())
        _systemManager.dialogManager()->show(PromotionPack{});
}
