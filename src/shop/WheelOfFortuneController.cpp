/*
 * Fills the wheel with its sectors and links it to the shop and to the player. A bought turn sets
 * the model to BUYING and goes through the store; a paid order is told as PURCHASE_COMPLETE, a
 * failed purchase as PURCHASE_FAILED. Turns and prizes themselves are left to the model, which is
 * told to ask for a prize left over when a player comes or the wheel is made ready.
 */
#include "shop/WheelOfFortuneController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/display/Stage.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

namespace {

// These have to match PrizeItemVO::key(), or the prize finds no sector.
constexpr const char *BOW = "booster_1_1", *VIP = "service_4_1";

}

WheelOfFortuneController::WheelOfFortuneController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()),
      _model(*systemManager.getModel<WheelModel>()),
      _server(systemManager.getController<ServerConnection>()->gameServerManager()) {
    populateModel();
    _listeners.push_back(_shop.on(ShopController::ORDER_PAID, [this](const StoreOrder& order) {
        if (order.productId == StoreProducts::WHEEL)
            dispatch(PURCHASE_COMPLETE);
    }));
    _listeners.push_back(systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED,
                                                                             [this] { playerCame(); }));
}

// The last run may have ended while the wheel was turning.
void WheelOfFortuneController::playerCame() {
    // Forgetting comes first, as takeOwedPrize() does nothing while a prize is held or being asked
    // for.
    _model.playerCame();
    _model.takeOwedPrize();
}

void WheelOfFortuneController::populateModel() {
    constexpr WheelItemData SECTORS[] = {
        {"ImageBow", BOW},
        {"ImageMirror", "booster_2_1"},
        {"ImageLamp", "booster_3_1"},
        {"ImageVip", VIP},
        {"ImageThirtyCoin", "coins_1_30"},
        {"ImageSixtyCoin", "coins_15_60"},
        {"ImageHundredCoin", "coins_2_100"},
        {"ImageThousandCoin", "coins_16_1000"},
    };
    // addItem() doesn't look for duplicates, so this runs only once, from the constructor.
    for (const WheelItemData& sector : SECTORS)
        _model.addItem(sector);
}

// However the prizes are mixed, the bow stands right after the VIP ticket.
void WheelOfFortuneController::updateModel() {
    _model.randomizeItems();
    // Comes after the mixing, which could part the two again.
    _model.makeStrictItemsSequenceByItemTypes({VIP, BOW});
    _model.getWheelStatus();
    _model.takeOwedPrize();
}

std::optional<PriceInfoVO> WheelOfFortuneController::mobileWheelPriceVO() const {
    // Without a price the caller gets an empty optional, and the log tells of it.
    auto price = _shop.billing().getProductPrice(StoreProducts::WHEEL);
    if (!price)
        Log::error(LOG, this, "Cannot get the currency for wheel price");
    return price;
}

bool WheelOfFortuneController::isAvailable() const {
    // The player has to be past that level; standing on it isn't enough.
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() > AVAILABLE_AFTER_LEVEL;
}

void WheelOfFortuneController::purchaseRollWheel() {
    Log::log(LOG, this, "the player buys a turn");
    // Set before the store is called, since purchaseEnded() goes by it. From here on isRolledNow()
    // is true.
    _model.setState(WheelState::BUYING);
    // Whoever comes back from the store's screen sees that the game is still waiting for its answer.
    _returnListener = _systemManager.stage()->on(Stage::ACTIVATED, [this] {
        _spinner = _systemManager.spinnerManager()->showInternetLoading("a turn of the wheel");
    });
    _shop.buyForCash(StoreProducts::WHEEL, _alive.guard([this](bool isBought) { purchaseEnded(isBought); }));
}

void WheelOfFortuneController::purchaseEnded(bool isBought) {
    // Stopped whatever the outcome, or the next return to the game would bring up a spinner for a
    // purchase that is over.
    _returnListener.stop();
    _spinner.reset();
    // A success leaves the state as it is; PURCHASE_COMPLETE comes from ORDER_PAID, not from here.
    if (isBought)
        return;
    // The state may have changed while the store was open, so only a wheel that still waits for it
    // is set back.
    if (_model.state() == WheelState::BUYING)
        _model.setState(WheelState::READY);
    dispatch(PURCHASE_FAILED);
    // A player who is offline learns why it failed.
    _systemManager.getController<MobileController>()
        ->mobile()
        .slowOperations()
        .tryConnectionShowFailDialogOrCallback([] {});
}

bool WheelOfFortuneController::givePlayerFreeSpin() const {
    // A missing count reads as 0, so no free turn is given.
    return ObjectUtil::integer(_server.getOfflineSave(), saveSections::OWED_SPINS) > 0;
}
