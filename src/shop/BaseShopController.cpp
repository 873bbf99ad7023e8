#include "shop/BaseShopController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/Pricepoints.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cxxabi.h>

static std::string classNameOf(const Dialog* dialog) {
    if (!dialog)
        return "null";
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(*dialog).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : "null";
}

BaseShopController::BaseShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _stuff(systemManager),
      _opener(systemManager),
      _cash(systemManager),
      _orders(systemManager, _cash, _stuff) {
    _listeners.push_back(_player.on(MePlayerModel::CHANGE, [this] { coinsChanged(); }));
    _listeners.push_back(_opener.on(CashShopDialogHelper::HIDE_COMPLETE, [this] { coinShopClosed(); }));
    billing().setSeller([this](const StorePurchase& purchase, const PlayerID& buyer) {
        return give({purchase.productId, BillingService::keyOf(purchase), buyer});
    });
    const auto takeOpen = [this] { takeOpenPurchases(); };
    _listeners.push_back(
        systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, takeOpen));
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, takeOpen));
    _tableListener = _stuff.on(StuffShopModel::CHANGE, [this] {
        _systemManager.clock().call(0, _alive.guard([this] { takeOpenPurchases(); }));
        _tableListener.stop();
    });
}

Mobile& BaseShopController::mobile() const {
    return _systemManager.getController<MobileController>()->mobile();
}

GameServerManager& BaseShopController::server() const {
    return mobile().gameServerManager();
}

BillingService& BaseShopController::billing() const {
    return mobile().billingService();
}

// ---- For coins

int64_t BaseShopController::priceOf(const Purchase& purchase) {
    return int64_t{purchase.item->priceNow()} * purchase.count;
}

int64_t BaseShopController::priceOf(const Basket& basket) {
    int64_t price = 0;
    for (const auto& wanted : basket.items)
        price += int64_t{wanted.item->price} * std::max(1, wanted.count);
    return price;
}

void BaseShopController::setClassDialogCash(TypeKey coinShop) {
    Log::log(LOG, this, "ShopController set classDialogCash:", coinShop);
    _classDialogCash = coinShop;
}

void BaseShopController::buyStuff(Purchase purchase) {
    auto buy = [this, purchase] {
        dispatch(PURCHASE_FOR_INAPP_CASH_BEGIN);
        _stuff.buy(*purchase.item, purchase.count, purchase.place, purchase.done, purchase.userLevel);
    };
    buyPlainly("ShopController.buyStuff", {priceOf(purchase), std::move(buy), purchase.cancelled});
}

void BaseShopController::buyStuffMultiple(Basket basket) {
    auto buy = [this, basket] {
        _stuff.buyMultiple(basket.items, basket.place, basket.done, basket.userLevel);
    };
    buyPlainly("ShopController.buyStuffMultiple", {priceOf(basket), std::move(buy), basket.cancelled});
}

void BaseShopController::buyPlainly(const char* operation, Waiting purchase) {
    if (_player.coins() < purchase.price && !_classDialogCash)
        return Log::error(LOG, this, operation, "ERROR not init _classDialogCash");
    whenAffordable(std::move(purchase), _classDialogCash);
}

void BaseShopController::whenAffordable(Waiting purchase, TypeKey coinShop) {
    if (_player.coins() >= purchase.price)
        return purchase.buy();
    _waiting.push_back(std::move(purchase));
    _opener.show(coinShop);
}

// The coins come as one section of an answer. A purchase made at once would be overwritten by the sections
// that follow, so it is made when they have all been handed out.
void BaseShopController::coinsChanged() {
    const auto isAffordable = [this](const Waiting& purchase) { return _player.coins() >= purchase.price; };
    const auto affordable = std::ranges::find_if(_waiting, isAffordable);
    if (affordable == _waiting.end())
        return;
    _systemManager.clock().call(0, _alive.guard([this, buy = std::move(affordable->buy)] {
        buy();
        _opener.hide();
    }));
    _waiting.erase(affordable);
}

void BaseShopController::coinShopClosed() {
    for (const Waiting& purchase : std::exchange(_waiting, {}))
        if (purchase.cancelled)
            purchase.cancelled();
}

// ---- For money

std::string BaseShopController::storePrice(std::string_view productId) const {
    const auto price = billing().getProductPrice(productId);
    return price ? price->text() : "0 USD";
}

std::string BaseShopController::purchaseplaceName() const {
    return classNameOf(_systemManager.screenManager()->currentScreen()) + "." +
           classNameOf(_systemManager.dialogManager()->currentDialog());
}

void BaseShopController::buyCoinsForCash(const std::string& productId, Paid done) {
    orderInStore("CashShopModel.buyCoinsForCash", productId, std::move(done));
}

void BaseShopController::buyForCash(const std::string& productId, Paid done) {
    orderInStore("CashShopModel.buyInOrderBox", productId, std::move(done));
}

void BaseShopController::buyForCashSMS(const PricepointVO& pricepoint) {
    placeOrder(
        "CashShopModel.buyInOrderBox", pricepoint.id, [](bool) {},
        [&](auto answered) { _cash.buyInOrderBoxSMS(pricepoint, purchaseplaceName(), std::move(answered)); });
}

void BaseShopController::buyPayerPromotion(const std::string& productId) {
    placeOrder(
        "CashShopModel.buyPayerPromotion", productId, [](bool) {},
        [&](auto answered) {
            _cash.buyInPromotionOrderBox(productId, purchaseplaceName(), std::move(answered));
        });
}

void BaseShopController::orderInStore(const char* operation, const std::string& productId, Paid done) {
    if (!done)
        done = [](bool) {};
    if (!billing().hasStore()) {
        _systemManager.dialogManager()->showConnectionErrorDialogClinetPurchase();
        return done(false);
    }
    placeOrder(operation, productId, std::move(done), [&](auto answered) {
        _cash.buyInOrderBox(productId, purchaseplaceName(), std::move(answered));
    });
}

void BaseShopController::placeOrder(const char* operation, const std::string& productId, Paid done,
                                    const OrderBox& openBox) {
    if (processPurchase()) {
        Log::error(LOG, this, operation, "ERROR! Last process purchase dont complete!");
        _systemManager.dialogManager()->showConnectionErrorDialogClinetPurchase();
        return done(false);
    }
    const int order = ++_orderCount;
    const auto giveUp = [this, order, done] {
        billing().stopWaiting();
        endOrder(order, done, false, true);
    };
    if (!mobile().slowOperations().waitRealPurchse(giveUp))
        return done(false);
    _runningOrder = order;
    dispatch(PURCHASE_FOR_REAL_CASH_BEGIN);
    openBox(_alive.guard([this, order, productId, done](const Json& answer) {
        Log::log(LOG, this, "onOrderComplete --> answer:", answer);
        const bool isBought = CashShopModel::isResponseSuccess(answer);
        if (isBought) // what came from the store is the player's already
            give({productId, ObjectUtil::text(answer, "orderID"), server().player()});
        endOrder(order, done, isBought, ObjectUtil::isTrue(ObjectUtil::valueOf(answer, "isTimeOut")));
    }));
}

// An order that has timed out can still succeed, but it can't fail a second time. Its success is not
// announced while another order runs, whose listeners would take it for their own.
void BaseShopController::endOrder(int order, const Paid& done, bool isBought, bool isTimeOut) {
    const bool isRunning = order == _runningOrder;
    if (isRunning || isBought)
        done(isBought);
    if (isBought && (isRunning || !processPurchase()))
        dispatch(PURCHASE_FOR_REAL_CASH_SUCCESS);
    else if (isRunning)
        dispatch(PURCHASE_FOR_REAL_CASH_CANCEL, isTimeOut);
    if (isRunning)
        _runningOrder = 0;
}

bool BaseShopController::give(const StoreOrder& order) {
    const bool isPlaying = order.buyer == server().player();
    const bool isKnown = isPlaying && server().hasGot(order.key);
    if (!_orders.onOrderCompleteSuccess(order))
        return false;
    if (isPlaying && !isKnown)
        dispatch(ORDER_PAID, order);
    return true;
}

// Boosters and endless lives are looked up in the shop's table, so nothing is given before it is there.
void BaseShopController::takeOpenPurchases() {
    if (!billing().areProductsLoaded() || billing().isProductsError())
        billing().loadProducts();
    if (_stuff.isLoaded() && _systemManager.getController<MobileController>()->isReady() &&
        InternetChecker::isInternetAvailable())
        billing().takeOpenPurchases();
}

// ---- Price points

void BaseShopController::setMobilePricepointController(MobilePricepointController& pricepoints) {
    const auto handOver = [this, &pricepoints] {
        setUserCurrencyFromMobilePircepointController(pricepoints);
    };
    _listeners.push_back(pricepoints.on(MobilePricepointController::LOAD_USER_CURRENCY, handOver));
    _listeners.push_back(_cash.on(CashShopModel::PACKS_DATA_UPDATED, handOver));
}

void BaseShopController::setUserCurrencyFromMobilePircepointController(
    const MobilePricepointController& pricepoints) {
    Log::log(LOG, this, "the player's currency:", pricepoints.currencyType());
    if (!pricepoints.currencyType().empty())
        _cash.setUserCurrency(pricepoints.currencyType(), pricepoints.USDExchangeInverse());
}
