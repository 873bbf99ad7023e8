/*
 * Runs purchases for coins and for money side by side. A purchase for coins goes through at once
 * if the balance reaches its price; otherwise it waits in a list while the coin shop is shown, and
 * a change of the player's coins may release it. A purchase for money runs alone under its own
 * number, and a time-out and the answer compete to end it. Paid orders pass through give(),
 * whether they come from the order box or from the billing service, which is asked for open ones
 * once login, connection and shop table are there.
 */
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

static std::string classNameOf(const Dialog* dialog) {
    // typeid names the object's real class rather than Dialog, but it throws on a null pointer, so
    // that case is answered first.
    return dialog ? ObjectUtil::treatClassName(typeid(*dialog)) : "null";
}

// Members are built in the order of their declaration. _orders is made from _cash and _stuff, so
// it must stay declared after both.
BaseShopController::BaseShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _stuff(systemManager),
      _opener(systemManager),
      _cash(systemManager),
      _orders(systemManager, _cash, _stuff) {
    _listeners.push_back(_player.on(MePlayerModel::CHANGE, [this] { coinsChanged(); }));
    _listeners.push_back(_opener.on(CashShopDialogHelper::HIDE_COMPLETE, [this] { cancelWaiting(); }));
    _listeners.push_back(systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                             [this] { cancelWaiting(); }));
    billing().setSeller([this](const StorePurchase& purchase, const PlayerID& buyer) {
        return give({purchase.productId, BillingService::keyOf(purchase), buyer});
    });
    // Login, connection and table can come in any order. Each event tries again, and
    // takeOpenPurchases() lets through only the try that finds all of them.
    const auto takeOpen = [this] { takeOpenPurchases(); };
    _listeners.push_back(
        systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, takeOpen));
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, takeOpen));
    // Only the first change of the table matters here, so this listener has a field of its own
    // through which it stops itself.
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

void BaseShopController::setClassDialogCash(TypeKey coinShop) {
    Log::log(LOG, this, "ShopController set classDialogCash:", coinShop);
    _classDialogCash = coinShop;
}

void BaseShopController::buyStuff(Purchase purchase) {
    auto buy = [this, purchase](Done done) {
        // Told from inside the purchase, so one that waits for coins begins only when the coins
        // are there, not when the player presses the button.
        dispatch(PURCHASE_FOR_INAPP_CASH_BEGIN);
        _stuff.buy(*purchase.item, purchase.count, purchase.place, std::move(done), purchase.userLevel);
    };
    buyPlainly("ShopController.buyStuff",
               {{{purchase.item, purchase.count}}, std::move(buy), purchase.done, purchase.cancelled});
}

void BaseShopController::buyStuffMultiple(Basket basket) {
    auto buy = [this, basket](Done done) {
        _stuff.buyMultiple(basket.items, basket.place, std::move(done), basket.userLevel);
    };
    buyPlainly("ShopController.buyStuffMultiple",
               {basket.items, std::move(buy), basket.done, basket.cancelled});
}

void BaseShopController::buyPlainly(const char* operation, Waiting purchase) {
    // A missing coin shop matters only when coins are short. With enough of them the purchase
    // never needs the dialog.
    if (_player.coins() < _stuff.priceOf(purchase.items) && !_classDialogCash)
        return Log::error(LOG, this, operation, "ERROR not init _classDialogCash");
    whenAffordable(std::move(purchase), _classDialogCash);
}

void BaseShopController::whenAffordable(Waiting purchase, TypeKey coinShop) {
    // The price is noted now, as the one the player has seen. buyWaiting() compares it with the
    // table again before anything is bought.
    purchase.price = _stuff.priceOf(purchase.items);
    if (_player.coins() >= purchase.price)
        return purchase.buy(purchase.done);
    _waiting.push_back(std::move(purchase));
    _opener.show(coinShop);
}

// The coins come as one section of an answer. A purchase made at once would be overwritten by the sections
// that follow, so it is made when they have all been handed out.
void BaseShopController::coinsChanged() {
    if (_isBuyingForWaiting)
        return;
    const auto isAffordable = [this](const Waiting& purchase) { return _player.coins() >= purchase.price; };
    // This takes the first purchase that the coins reach, not the oldest. With 200 coins and
    // prices of 500 and 100 waiting, the second one is bought and the first goes on waiting.
    const auto affordable = std::ranges::find_if(_waiting, isAffordable);
    if (affordable == _waiting.end())
        return;
    // Stays set until the purchase is answered or dropped. Otherwise two purchases of 200 could
    // both start on the same 300 coins.
    _isBuyingForWaiting = true;
    // The purchase is moved out here and its entry erased below, before this callback runs. So
    // when hide() leads to HIDE_COMPLETE, cancelWaiting() no longer finds it.
    _systemManager.clock().call(0, _alive.guard([this, purchase = std::move(*affordable)] {
        buyWaiting(purchase);
        if (_waiting.empty())
            _opener.hide();
    }));
    _waiting.erase(affordable);
}

// Nobody pays a price that has changed meanwhile. Its button shows the new one.
void BaseShopController::buyWaiting(const Waiting& purchase) {
    // A lower price counts as changed too. If 100 was agreed to and the table now says 120 or 80,
    // the purchase is cancelled, and the next one gets its turn.
    if (_stuff.priceOf(purchase.items) == purchase.price)
        return purchase.buy(_alive.guard([this, done = purchase.done](const ServerAnswer& answer) {
            _isBuyingForWaiting = false;
            if (done)
                done(answer);
            coinsChanged();
        }));
    _isBuyingForWaiting = false;
    if (purchase.cancelled)
        purchase.cancelled();
    coinsChanged();
}

void BaseShopController::cancelWaiting() {
    // The list is emptied before the callbacks run, so one that queues a new purchase doesn't
    // change the list being walked.
    for (const Waiting& purchase : std::exchange(_waiting, {}))
        if (purchase.cancelled)
            purchase.cancelled();
}

// ---- For money

std::string BaseShopController::storePrice(std::string_view productId) const {
    // There is no price before the products are loaded, nor for an id that the store doesn't know.
    // The caller then still gets a text to show.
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
    // The order box is opened before placeOrder() returns, so the lambda may capture the arguments
    // by reference. The empty callback is needed because placeOrder() calls `done` without testing
    // it.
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
        // Reached only when placeOrder() has let the order through, so a refused one promises
        // nothing.
        _orders.promise(productId);
        _cash.buyInOrderBox(productId, purchaseplaceName(), std::move(answered));
    });
}

void BaseShopController::placeOrder(const char* operation, const std::string& productId, Paid done,
                                    const OrderBox& openBox) {
    const bool isAnotherRunning = processPurchase();
    if (isAnotherRunning)
        Log::error(LOG, this, operation, "ERROR! Last process purchase dont complete!");
    // The number tells a late answer from the running order. If order 1 times out and order 2
    // starts, the answer to 1 can still give its goods, but endOrder() sees 1 instead of 2 and
    // leaves the new order alone.
    const int order = ++_orderCount;
    const PlayerID buyer = server().player(); // somebody else may have logged in when the answer comes
    const auto giveUp = [this, order, done] {
        billing().stopWaiting();
        endOrder(order, done, false, true);
    };
    // A refused order ends here with `done` alone; neither its beginning nor its cancelling is
    // dispatched.
    if (!mobile().slowOperations().waitRealPurchse(giveUp) || isAnotherRunning)
        return done(false);
    _runningOrder = order;
    dispatch(PURCHASE_FOR_REAL_CASH_BEGIN);
    openBox(_alive.guard([this, order, productId, buyer, done](const Json& answer) {
        Log::log(LOG, this, "onOrderComplete --> answer:", answer);
        const bool isBought = CashShopModel::isResponseSuccess(answer);
        if (isBought) // what came from the store is the player's already
            give({productId, ObjectUtil::text(answer, "orderID"), buyer});
        endOrder(order, done, isBought, ObjectUtil::isTrue(ObjectUtil::valueOf(answer, "isTimeOut")));
    }));
}

// An order that has timed out may still succeed. ORDER_PAID tells of it then.
void BaseShopController::endOrder(int order, const Paid& done, bool isBought, bool isTimeOut) {
    if (order != _runningOrder)
        return;
    // The order still counts as running while `done` and the listeners are called. A new order
    // started from one of them is refused, since the number is cleared last.
    done(isBought);
    if (isBought)
        dispatch(PURCHASE_FOR_REAL_CASH_SUCCESS);
    else
        dispatch(PURCHASE_FOR_REAL_CASH_CANCEL, isTimeOut);
    _runningOrder = 0;
}

bool BaseShopController::give(const StoreOrder& order) {
    const bool isPlaying = order.buyer == server().player();
    // Asked before the order is carried out, because afterwards its key may be known in any case
    // and a new order would look like an old one.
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
    // Currency and packs load independently, so either event hands the currency over. Nothing is
    // handed over at once, and `pricepoints` is kept by reference, so it must outlive these
    // listeners.
    const auto handOver = [this, &pricepoints] {
        setUserCurrencyFromMobilePircepointController(pricepoints);
    };
    _listeners.push_back(pricepoints.on(MobilePricepointController::LOAD_USER_CURRENCY, handOver));
    _listeners.push_back(_cash.on(CashShopModel::PACKS_DATA_UPDATED, handOver));
}

void BaseShopController::setUserCurrencyFromMobilePircepointController(
    const MobilePricepointController& pricepoints) {
    Log::log(LOG, this, "the player's currency:", pricepoints.currencyType());
    // The packs can arrive before the currency is known. It is empty then, and the cash model
    // keeps the one it has.
    if (!pricepoints.currencyType().empty())
        _cash.setUserCurrency(pricepoints.currencyType(), pricepoints.USDExchangeInverse());
}
