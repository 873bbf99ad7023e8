/*
 * Decides when the promotion pack is offered and carries out its purchase. It counts lost games,
 * remembers which dialog was shown last and passes changes of the pack data on as an event of its
 * own. The checks after a defeat or a bought life end in tryToShow, which goes ahead in the lobby
 * and elsewhere marks the offer as pending. checkConditionsForShowingDialog then gives a pending
 * offer another try.
 */
#include "features/shop/offers/PayPromoDialogController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

PayPromoDialogController::PayPromoDialogController(SystemManager& systemManager)
    : _systemManager(systemManager) {
    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(game.on(GameController::TRACK_LOSE_GAME, [this] { ++_defeats; }));
    _listeners.push_back(systemManager.getController<ShopController>()->cashShopModel().on(
        CashShopModel::PACKS_DATA_UPDATED, [this] { dispatch(UPDATE_PROMO_PAID_DATA); }));

    // The defeat dialog's close button leads out of the level.
    _listeners.push_back(systemManager.dialogManager()->on(
        DialogConstants::SHOW_COMPLETE, [this](Dialog* dialog) { _lastShown = dialog->request().type(); }));
    _listeners.push_back(game.on(GameController::EXIT_GAME, [this] {
        if (_lastShown == TypeKey::of<Defeat>())
            showPayPromoDialog(_lastShown);
    }));
}

CashShopModel::Pack PayPromoDialogController::payPromoPack() const {
    return _systemManager.getController<ShopController>()->cashShopModel().getCashItemVOByParamName(
        "promotion");
}

void PayPromoDialogController::showPayPromoDialog(TypeKey after) const {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    Log::log(LOG, this, "showPayPromoDialog", after, "eligible:", player.isEligiblePromo(),
             "paid:", _isAlreadyPayed, "pack:", payPromoPackID());
}

// A pack can be bought where the store has a product with its coins.
void PayPromoDialogController::purchaseItem() {
    const auto pack = payPromoPack();
    const std::string product = pack ? StoreProducts::offerOf(pack->buingCount) : "";
    if (product.empty())
        return;
    _systemManager.getController<ShopController>()->buyForCash(product, _alive.guard([this](bool isBought) {
        Log::log(LOG, this, "the pack was bought:", isBought);
        // A purchase that fails leaves the flag alone and sends no event, so the pack can be tried
        // again.
        if (!isBought)
            return;
        _isAlreadyPayed = true;
        dispatch(PAY_PROMO_STATE_CHANGED);
    }));
}

void PayPromoDialogController::showAfterDefeatDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // A player without lives gets the offer after any defeat, and the count is left as it is. With
    // a life left, it takes MAX_AVAILABLE_DEFEAT lost games: were that 3, calls after the first
    // and second would return here and the third would go on. The count then restarts, even if the
    // offer is merely marked as pending.
    if (player.hasLife()) {
        if (_defeats < MAX_AVAILABLE_DEFEAT)
            return;
        _defeats = 0;
    }
    tryToShow();
}

void PayPromoDialogController::showAfterBuyLifeDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // A player whose lives are full gets no offer.
    if (player.lifeCount() < player.maxLifeCount())
        tryToShow();
}

void PayPromoDialogController::checkConditionsForShowingDialog() {
    if (_isPending)
        tryToShow();
}

void PayPromoDialogController::tryToShow(bool isAtStart) {
    // Set anew at each try, so an offer that goes ahead in the lobby is no longer pending and
    // isn't repeated by the next check.
    _isPending = !_systemManager.screenManager()->shows<Lobby>();
    if (_isPending)
        return;
    // At the start no dialog is opened here; the flag just records that one is due.
    if (isAtStart)
        _isStartPopup = true;
    else
        _systemManager.dialogManager()->show(PromotionPack{});
}
