/*
 * Runs purchases for coins and for real money. A coin purchase is made at once if the balance
 * reaches; otherwise it waits in a list while the coin shop is open, and changes of the player's
 * coins release the waiting purchases one after another. A real-money order gets a number, opens
 * an order box and ends by an answer or a time-out, whichever is first. Goods from the store pass
 * through give(), whether they come from such an order or from purchases that the store still
 * holds open.
 */
#include "shop/ShopController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/PurchaseInspectors.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

// The typeid of the dereferenced pointer yields the class of the actual dialog, not the base
// class.
std::string classNameOf(const Dialog* dialog) {
    return dialog ? ObjectUtil::treatClassName(typeid(*dialog)) : "null";
}

// An order of the game server has a number, and one that the game has answered itself the save's signature.
constexpr const char *ORDER_ID = "shop_order_id", *SIGNATURE = "__sig";

void trackTransaction(const StuffItemVO& item) {
    Statistics::track(StatisticsEvents::TRANSACTION, {{"price", item.price},
                                                      {"currency", item.currency},
                                                      {"amount", item.buingCount},
                                                      {"type", item.type},
                                                      {"name", item.name}});
}

// Tracked only with an id and a good answer. If the answer has an order number, that alone counts,
// even when it is empty, and the signature isn't looked at.
void trackOrder(const StuffItemVO& item, const ServerAnswer& answer) {
    if (ObjectUtil::text(answer.data, answer.data.contains(ORDER_ID) ? ORDER_ID : SIGNATURE).empty())
        Log::warn(ShopController::LOG, TypeKey::of<ShopController>(), "You don't have orderID for tracking!");
    else if (answer.ok())
        trackTransaction(item);
}

}

ShopController::ShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _stuff(systemManager),
      _opener(systemManager),
      _cash(systemManager),
      _orders(systemManager, _cash, _stuff) {
    _listeners.push_back(_player.on(MePlayerModel::CHANGE, [this] { coinsChanged(); }));
    // A purchase that is being made has already left the list, so closing the coin shop after it
    // cancels only those still waiting.
    _listeners.push_back(_opener.on(CashShopDialogHelper::HIDE_COMPLETE, [this] { cancelWaiting(); }));
    _listeners.push_back(systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                             [this] { cancelWaiting(); }));
    // The result tells the billing service whether the order was taken. The buyer comes with the
    // purchase and need not be the one who plays now.
    billing().setSeller([this](const StorePurchase& purchase, const PlayerID& buyer) {
        return give({purchase.productId, BillingService::keyOf(purchase), buyer});
    });
    const auto takeOpen = [this] { takeOpenPurchases(); };
    _listeners.push_back(
        systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, takeOpen));
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, takeOpen));
    if (Stage* stage = systemManager.stage())
        _listeners.push_back(stage->on(Stage::ACTIVATED, [this] { returned(); }));
    // Waits for the first change of the table only. The purchases are taken by a separate call of
    // the clock, not from within the table's own event.
    _tableListener = _stuff.on(StuffShopModel::CHANGE, [this] {
        _systemManager.clock().call(0, _alive.guard([this] { takeOpenPurchases(); }));
        _tableListener.stop();
    });
    InternetConnectionManager* waits = systemManager.internetConnectionManager();
    waits->setInspector(WaitAction::INAPP_PURCHSE,
                        std::make_shared<InappPurchseOperationInspector>(systemManager, mobile(), *this));
    waits->setInspector(WaitAction::HARD_PURCHSE,
                        std::make_shared<RealPurchseOperationInspector>(systemManager, mobile(), *this));
}

Mobile& ShopController::mobile() const {
    return _systemManager.getController<MobileController>()->mobile();
}

GameServerManager& ShopController::server() const {
    return mobile().gameServerManager();
}

BillingService& ShopController::billing() const {
    return mobile().billingService();
}

// ---- For coins

void ShopController::showCashShop() {
    _opener.show(TypeKey::of<CashShop>());
}

void ShopController::buyStuff(Purchase purchase) {
    // The event says that an answer has come, not that it is good: it is sent for a refusal as
    // well, and it precedes the caller's own callback.
    auto answered = _alive.guard([this, purchase](const ServerAnswer& answer) {
        dispatch(PURCHASE_FOR_INAPP_CASH_SUCCESS);
        if (purchase.done)
            purchase.done(answer);
        trackOrder(*purchase.item, answer);
    });
    auto buy = [this, purchase](Done done) {
        _stuff.buy(*purchase.item, purchase.count, purchase.place, std::move(done), purchase.userLevel);
    };
    auto cancelled = [this, purchase] {
        dispatch(PURCHASE_FOR_INAPP_CASH_CANCEL);
        if (purchase.cancelled)
            purchase.cancelled();
    };
    // The wait begins first, because a player who is offline is answered before the request returns.
    const std::vector<StuffShopModel::Wanted> items{{purchase.item, purchase.count}};
    // If the coins are short, no wait is begun here, as the coin shop opens instead.
    if (_player.coins() >= _stuff.priceOf(items))
        mobile().slowOperations().waitForInappPurchse();
    whenAffordable({items, std::move(buy), std::move(answered), std::move(cancelled)},
                   TypeKey::of<CashShop>());
}

// Unlike buyStuff(), a basket sends no in-app purchase events and begins no wait, so the caller
// must show the outcome through its callbacks.
void ShopController::buyStuffMultiple(Basket basket) {
    auto answered = [basket](const ServerAnswer& answer) {
        if (basket.done)
            basket.done(answer);
        // An order number must have a text, while for the signature it is enough to be present.
        // Each item of the basket is then tracked on its own.
        const bool hasOrderId =
            !ObjectUtil::text(answer.data, ORDER_ID).empty() || answer.data.contains(SIGNATURE);
        if (answer.ok() && hasOrderId)
            for (const auto& wanted : basket.items)
                trackTransaction(*wanted.item);
    };
    auto buy = [this, basket](Done done) {
        _stuff.buyMultiple(basket.items, basket.place, std::move(done), basket.userLevel);
    };
    whenAffordable({basket.items, std::move(buy), std::move(answered), basket.cancelled},
                   TypeKey::of<CashShop>());
}

// Fixes the price that the player sees now. With a price of 300, a balance of 300 buys at once,
// and one of 250 puts the purchase in the list and opens the coin shop.
void ShopController::whenAffordable(Waiting purchase, TypeKey coinShop) {
    purchase.price = _stuff.priceOf(purchase.items);
    // Items and price are copied into the callback, because the purchase itself may be moved into
    // the list. The log is written before the caller hears the answer.
    purchase.done = _alive.guard([this, items = purchase.items, price = purchase.price,
                                  done = purchase.done](const ServerAnswer& answer) {
        logPurchase(items, price, answer);
        if (done)
            done(answer);
    });
    if (_player.coins() >= purchase.price)
        return purchase.buy(purchase.done);
    _waiting.push_back(std::move(purchase));
    _opener.show(coinShop);
}

// Support reads here what somebody has bought, and what was left to them.
void ShopController::logPurchase(const std::vector<StuffShopModel::Wanted>& items, int64_t price,
                                 const ServerAnswer& answer) const {
    std::string names;
    for (const auto& [item, count] : items)
        names += (names.empty() ? "" : ", ") + std::to_string(count) + " x " + item->type + " " + item->name;
    Log::log(LOG, this, answer.ok() ? "bought" : "refused (" + answer.error + "):", names, "for", price,
             "coins; now there are", _player.coins());
}

// The coins come as one section of an answer. A purchase made at once would be overwritten by the sections
// that follow, so it is made when they have all been handed out.
void ShopController::coinsChanged() {
    // While one purchase is under way, changes of the balance are ignored. Two purchases could
    // otherwise both be released by the same coins.
    if (_isBuyingForWaiting)
        return;
    const auto isAffordable = [this](const Waiting& purchase) { return _player.coins() >= purchase.price; };
    // The earliest purchase that can be paid is taken, not simply the first. If 500 and then 200
    // are waiting, a balance of 300 releases the one for 200.
    const auto affordable = std::ranges::find_if(_waiting, isAffordable);
    if (affordable == _waiting.end())
        return;
    // Set already here and not when the clock calls, so that further changes in between don't
    // release a second purchase.
    _isBuyingForWaiting = true;
    // The callback takes the purchase over, and its emptied entry is erased below. The coin shop
    // stays open as long as others are waiting.
    _systemManager.clock().call(0, _alive.guard([this, purchase = std::move(*affordable)] {
        buyWaiting(purchase);
        if (_waiting.empty())
            _opener.hide();
    }));
    _waiting.erase(affordable);
}

// Nobody pays a price that has changed meanwhile, since its button shows the new one, nor for lives when all
// have come back.
void ShopController::buyWaiting(const Waiting& purchase) {
    // A single item of lives makes the whole basket count as lives.
    const bool areLives = std::ranges::any_of(purchase.items, [](const StuffShopModel::Wanted& wanted) {
        return wanted.item->name == "add_life" || wanted.item->name.starts_with("infinite_life");
    });
    const bool isWanted = !areLives || _player.lifeCount() < _player.maxLifeCount();
    // If 300 was agreed and the price is now 350, the purchase is cancelled, and so it is when the
    // price has fallen.
    if (isWanted && _stuff.priceOf(purchase.items) == purchase.price)
        return purchase.buy(_alive.guard([this, done = purchase.done](const ServerAnswer& answer) {
            // Must be cleared before the next check, or no waiting purchase would be released
            // again.
            _isBuyingForWaiting = false;
            if (done)
                done(answer);
            // Changes of the balance during the purchase were skipped, so the rest of the list is
            // checked here.
            coinsChanged();
        }));
    _isBuyingForWaiting = false;
    if (purchase.cancelled)
        purchase.cancelled();
    coinsChanged();
}

void ShopController::cancelWaiting() {
    // The list is emptied before the callbacks run, so one that queues a new purchase neither
    // disturbs this loop nor gets it cancelled.
    for (const Waiting& purchase : std::exchange(_waiting, {}))
        if (purchase.cancelled)
            purchase.cancelled();
}

// ---- For money

std::string ShopController::storePrice(std::string_view productId) const {
    const auto price = billing().getProductPrice(productId);
    return price ? price->text() : "0 USD";
}

std::string ShopController::purchaseplaceName() const {
    return classNameOf(_systemManager.screenManager()->currentScreen()) + "." +
           classNameOf(_systemManager.dialogManager()->currentDialog());
}

void ShopController::buyCoinsForCash(const std::string& productId, Paid done) {
    orderInStore("CashShopModel.buyCoinsForCash", productId, std::move(done));
}

void ShopController::buyForCash(const std::string& productId, Paid done) {
    orderInStore("CashShopModel.buyInOrderBox", productId, std::move(done));
}

void ShopController::orderInStore(const char* operation, const std::string& productId, Paid done) {
    // From here on the callback can be called without a check.
    if (!done)
        done = [](bool) {};
    if (!billing().hasStore()) {
        _systemManager.dialogManager()->showConnectionErrorDialogClinetPurchase();
        return done(false);
    }
    // Capturing by reference is enough, since placeOrder() opens the box before it returns. The
    // promise for the product is made before the store is asked.
    placeOrder(operation, productId, std::move(done), [&](auto answered) {
        _orders.promise(productId);
        _cash.buyInOrderBox(productId, purchaseplaceName(), std::move(answered));
    });
}

// Begins the wait, marks the order as running and only then opens the box. A refused order ends
// with done(false) and sends no event.
void ShopController::placeOrder(const char* operation, const std::string& productId, Paid done,
                                const OrderBox& openBox) {
    // Remembered first, but the wait is still asked for below: its inspector then answers that a
    // purchase is in process. The running order is left untouched.
    const bool isAnotherRunning = processPurchase();
    if (isAnotherRunning)
        Log::error(LOG, this, operation, "ERROR! Last process purchase dont complete!");
    // The number ties an answer to its order. If order 3 has timed out and order 4 is running, the
    // late answer to 3 can't end 4.
    const int order = ++_orderCount;
    const PlayerID buyer = server().player(); // somebody else may have logged in when the answer comes
    // Used when the wait ends without the box having answered. The order then counts as not bought
    // and as timed out.
    const auto giveUp = [this, order, done] {
        billing().stopWaiting();
        endOrder(order, done, false, true);
    };
    if (!mobile().slowOperations().waitRealPurchse(giveUp) || isAnotherRunning)
        return done(false);
    // Must precede openBox(): endOrder() ignores any order that isn't the running one, so an
    // answer given at once would be lost and the order would never end.
    _runningOrder = order;
    dispatch(PURCHASE_FOR_REAL_CASH_BEGIN);
    openBox(_alive.guard([this, order, productId, buyer, done](const Json& answer) {
        Log::log(LOG, this, "onOrderComplete --> answer:", answer);
        const bool isBought = CashShopModel::isResponseSuccess(answer);
        // The goods are given before the end of the order is told, and also when the order has
        // timed out. In that case endOrder() does nothing more, as done has been called already.
        if (isBought) // what came from the store is the player's already
            give({productId, ObjectUtil::text(answer, "orderID"), buyer});
        endOrder(order, done, isBought, ObjectUtil::isTrue(ObjectUtil::valueOf(answer, "isTimeOut")));
    }));
}

// An order that has timed out may still succeed. ORDER_PAID tells of it then.
void ShopController::endOrder(int order, const Paid& done, bool isBought, bool isTimeOut) {
    // Whichever comes first, answer or time-out, ends the order; the other finds a different
    // number, or 0, and stops here.
    if (order != _runningOrder)
        return;
    done(isBought);
    if (isBought)
        dispatch(PURCHASE_FOR_REAL_CASH_SUCCESS);
    else
        dispatch(PURCHASE_FOR_REAL_CASH_CANCEL, isTimeOut);
    // Cleared last, so processPurchase() is still true within done and the listeners, and an order
    // placed from there is refused.
    _runningOrder = 0;
}

// Returns whether the order was taken. For a buyer who isn't playing now it can be taken as well,
// but ORDER_PAID is not sent.
bool ShopController::give(const StoreOrder& order) {
    const bool isPlaying = order.buyer == server().player();
    // Asked before the order is completed, so that it shows whether the key was there before this
    // delivery. A repeated delivery is accepted again without being told.
    const bool isKnown = isPlaying && server().hasGot(order.key);
    if (!_orders.onOrderCompleteSuccess(order))
        return false;
    if (isPlaying && !isKnown)
        dispatch(ORDER_PAID, order);
    return true;
}

// A parent may have said yes meanwhile, or the player has redeemed a code in the store. That is for whoever
// plays, so a login that is under way ends first, and then asks itself.
void ShopController::returned() {
    if (mobile().isPlayerThere() && !mobile().socialManager().isSocOfflineAndNoInitializing())
        takeOpenPurchases();
}

// Boosters and endless lives are looked up in the shop's table, so nothing is given before it is there.
void ShopController::takeOpenPurchases() {
    // Products are requested even if the conditions below don't hold yet, and again after a failed
    // loading.
    if (!billing().areProductsLoaded() || billing().isProductsError())
        billing().loadProducts();
    // Several events lead here, in no fixed order. The call that finds the table, the controller
    // and the connection all ready takes the purchases, and earlier ones pass by.
    if (_stuff.isLoaded() && _systemManager.getController<MobileController>()->isReady() &&
        InternetChecker::isInternetAvailable())
        billing().takeOpenPurchases();
}
