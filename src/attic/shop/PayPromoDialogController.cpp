/*
 * Counts defeats, holds the promotion's pack and decides when its dialog may appear. The pack is
 * taken from the shop's packs at construction and again at each update. Callers report moments
 * such as a defeat or a bought life; when the lobby isn't on screen the wish is kept as a flag,
 * and checkConditionsForShowingDialog() must be called later to fulfil it. A successful purchase
 * marks the model as paid and then tells the listeners.
 */
#include "attic/shop/PayPromoDialogController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "features/prompts/StartPopupController.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

void PayPromoVO::setPayPromoPack(CashShopModel::Pack pack) {
    _pack = std::move(pack);
    dispatch(UPDATE_PROMO_PAID_DATA);
}

// Asking uses up the count, so ask once for each decision. A count of 1 gives false and stays,
// while 2 or more gives true and starts again from 0.
bool PayPromoVO::isMaxDefeat() {
    if (_defeats < MAX_AVAILABLE_DEFEAT)
        return false;
    _defeats = 0;
    return true;
}

PayPromoDialogController::PayPromoDialogController(SystemManager& systemManager)
    : _systemManager(systemManager) {
    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(game.on(GameController::TRACK_LOSE_GAME, [this] { _model.increaseDefeatOrder(); }));
    CashShopModel& packs = systemManager.getController<ShopController>()->cashShopModel();
    const auto takePack = [this, &packs] {
        _model.setPayPromoPack(packs.getCashItemVOByParamName(PayPromoVO::TYPE));
    };
    _listeners.push_back(packs.on(CashShopModel::PACKS_DATA_UPDATED, takePack));
    // The packs may be here already, and then no event has reached the listener above.
    takePack();

    // The defeat dialog's close button leads out of the level.
    _listeners.push_back(systemManager.dialogManager()->on(
        DialogConstants::SHOW_COMPLETE, [this](Dialog* dialog) { _lastShown = dialog->request().type(); }));
    // Leaving a game matters here only if the last dialog noted above was the defeat's.
    _listeners.push_back(game.on(GameController::EXIT_GAME, [this] {
        if (_lastShown == TypeKey::of<Defeat>())
            showPayPromoDialog(_lastShown);
    }));
}

void PayPromoDialogController::showPayPromoDialog(TypeKey after) const {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    Log::log(LOG, this, "showPayPromoDialog", after, "eligible:", player.isEligiblePromo(),
             "paid:", _model.isAlreadyPayed,
             "pack:", _model.payPromoPack() ? _model.payPromoPack()->toString() : "null");
}

// A pack can be bought where the store has a product with its coins.
void PayPromoDialogController::purchaseItem() {
    const auto pack = _model.payPromoPack();
    const std::string product = pack ? StoreProducts::offerOf(pack->buingCount) : "";
    if (product.empty())
        return;
    _systemManager.getController<ShopController>()->buyCoinsForCash(
        product, _alive.guard([this](bool isBought) {
            Log::log(LOG, this, "the pack was bought:", isBought);
            if (!isBought)
                return;
            // Set before the event, so that listeners already find the pack paid.
            _model.isAlreadyPayed = true;
            dispatch(PAY_PROMO_STATE_CHANGED);
        }));
}

void PayPromoDialogController::showAfterDefeatDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // Without a life the count isn't asked at all, so it keeps its value for the next defeat.
    if (!player.hasLife() || _model.isMaxDefeat())
        tryToShow();
}

void PayPromoDialogController::showAfterBuyLifeDialog() {
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    if (player.lifeCount() < player.maxLifeCount())
        tryToShow();
}

void PayPromoDialogController::checkConditionsForShowingDialog() {
    if (_isPending)
        tryToShow();
}

void PayPromoDialogController::tryToShow(bool isAtStart) {
    // One flag stands for all waiting wishes, and a try in the lobby clears it. isAtStart isn't
    // remembered: a start offer that had to wait is later shown directly, not through the start
    // popups.
    _isPending = !_systemManager.screenManager()->shows<Lobby>();
    if (_isPending)
        return;
    if (isAtStart)
        _systemManager.getController<StartPopupController>()->addStartPopup(PromotionPack{});
    else
        _systemManager.dialogManager()->show(PromotionPack{});
}
