#include "shop/ShopController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/StoreProducts.h"
#include "shop/Pricepoints.h"
#include "shop/PurchaseInspectors.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cxxabi.h>

namespace {

std::string classNameOf(const Dialog* dialog) {
    if (!dialog)
        return "null";
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(*dialog).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : "null";
}

int64_t priceOf(const ShopController::Purchase& purchase) {
    return int64_t{purchase.item->priceNow()} * purchase.count;
}

int64_t priceOf(const std::vector<StuffShopModel::Wanted>& items) {
    int64_t price = 0;
    for (const auto& wanted : items)
        price += int64_t{wanted.item->price} * std::max(1, wanted.count);
    return price;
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
      _cash(systemManager),
      _orders(systemManager, _cash, _stuff),
      _opener(systemManager) {
    _listeners.push_back(_player.on(MePlayerModel::CHANGE, [this] { coinsChanged(); }));
    _listeners.push_back(_opener.on(CashShopDialogHelper::HIDE_COMPLETE, [this] { coinShopClosed(); }));
    auto* phone = systemManager.getController<MobileController>();
    if (!phone)
        return; // a test of what coins buy
    const auto takeOpen = [this] { takeOpenPurchases(); };
    _listeners.push_back(phone->on(Mobile::MOBILE_AUTHORIZED, takeOpen));
    _listeners.push_back(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, takeOpen));
    _tableListener = _stuff.on(StuffShopModel::CHANGE, [this] {
        _systemManager.clock().call(0, _alive.guard([this] { takeOpenPurchases(); }));
        _tableListener.stop();
    });
    if (InternetConnectionManager* waits = systemManager.internetConnectionManager()) {
        waits->setInspector(WaitAction::INAPP_PURCHSE,
                            std::make_shared<InappPurchseOperationInspector>(systemManager, mobile(), *this));
        waits->setInspector(WaitAction::HARD_PURCHSE,
                            std::make_shared<RealPurchseOperationInspector>(systemManager, mobile(), *this));
    }
}

Mobile& ShopController::mobile() const {
    return _systemManager.getController<MobileController>()->mobile();
}

BillingService& ShopController::billing() const {
    return mobile().billingService();
}

void ShopController::showCashShop() {
    _opener.show(TypeKey::of<CashShop>());
}

bool ShopController::isSaleAvailable() const {
    return _isSaleAvailable && !_player.hasRealCashPayment();
}

// ---- For coins

void ShopController::buyStuff(Purchase purchase) {
    auto answered = _alive.guard([this, purchase](const ServerAnswer& answer) {
        dispatch(PURCHASE_FOR_INAPP_CASH_SUCCESS);
        if (purchase.done)
            purchase.done(answer);
        trackOrder(*purchase.item, answer);
    });
    auto buy = [this, purchase, answered] {
        if (_systemManager.getController<MobileController>())
            mobile().slowOperations().waitForInappPurchse();
        _stuff.buy(*purchase.item, purchase.count, purchase.place, answered, purchase.userLevel);
    };
    auto cancelled = [this, purchase] {
        dispatch(PURCHASE_FOR_INAPP_CASH_CANCEL);
        if (purchase.cancelled)
            purchase.cancelled();
    };
    whenPaid({priceOf(purchase), std::move(buy), std::move(cancelled)}, TypeKey::of<CashShop>());
}

void ShopController::buyStuffMultiple(std::vector<StuffShopModel::Wanted> items, PurchasePlace place,
                                      Done done, Cancelled cancelled) {
    auto answered = [items, done = std::move(done)](const ServerAnswer& answer) {
        if (done)
            done(answer);
        if (answer.ok() &&
            (!ObjectUtil::text(answer.data, ORDER_ID).empty() || answer.data.contains(SIGNATURE)))
            for (const auto& wanted : items)
                trackTransaction(*wanted.item);
    };
    whenPaid(
        {priceOf(items), [=, this] { _stuff.buyMultiple(items, place, answered); }, std::move(cancelled)},
        TypeKey::of<CashShop>());
}

void ShopController::buyStuffPlainly(Purchase purchase) {
    auto buy = [this, purchase] {
        dispatch(PURCHASE_FOR_INAPP_CASH_BEGIN);
        _stuff.buy(*purchase.item, purchase.count, purchase.place, purchase.done, purchase.userLevel);
    };
    whenPaid({priceOf(purchase), std::move(buy), purchase.cancelled}, classDialogCash);
}

void ShopController::buyStuffMultiplePlainly(std::vector<StuffShopModel::Wanted> items, PurchasePlace place,
                                             Done done, Cancelled cancelled) {
    whenPaid({priceOf(items), [=, this] { _stuff.buyMultiple(items, place, done); }, std::move(cancelled)},
             classDialogCash);
}

void ShopController::whenPaid(Waiting purchase, TypeKey coinShop) {
    if (_player.coins() >= purchase.price)
        return purchase.buy();
    if (!coinShop)
        return Log::error(LOG, this, "ShopController.buyStuff ERROR not init _classDialogCash");
    _waiting.push_back(std::move(purchase));
    _opener.show(coinShop);
}

// The coins come as one section of an answer. A purchase made at once would be overwritten by the sections
// that follow, so it is made when they have all been handed out.
void ShopController::coinsChanged() {
    const auto isPaid = [this](const Waiting& purchase) { return _player.coins() >= purchase.price; };
    const auto paid = std::ranges::find_if(_waiting, isPaid);
    if (paid == _waiting.end())
        return;
    _systemManager.clock().call(0, _alive.guard([this, buy = std::move(paid->buy)] {
        buy();
        _opener.hide();
    }));
    _waiting.erase(paid);
}

void ShopController::coinShopClosed() {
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

void ShopController::buyForCash(const std::string& productId, Paid done) {
    if (!done)
        done = [](bool) {};
    if (!billing().hasStore()) {
        _systemManager.dialogManager()->showConnectionErrorDialogClinetPurchase();
        return done(false);
    }
    placeOrder("buyInOrderBox", productId, std::move(done), [&](CashShopModel::OrderAnswered answered) {
        _cash.buyInOrderBox(productId, purchaseplaceName(), std::move(answered));
    });
}

void ShopController::buyForCashSMS(const PricepointVO& pricepoint) {
    placeOrder(
        "buyInOrderBox", pricepoint.id, [](bool) {},
        [&](CashShopModel::OrderAnswered answered) {
            _cash.buyInOrderBoxSMS(pricepoint, purchaseplaceName(), std::move(answered));
        });
}

void ShopController::buyPayerPromotion(const std::string& productId) {
    placeOrder(
        "buyPayerPromotion", productId, [](bool) {},
        [&](CashShopModel::OrderAnswered answered) {
            _cash.buyInPromotionOrderBox(productId, purchaseplaceName(), std::move(answered));
        });
}

void ShopController::placeOrder(const char* operation, std::string productId, Paid done,
                                const std::function<void(CashShopModel::OrderAnswered)>& openBox) {
    if (processPurchase()) {
        Log::error(LOG, this,
                   std::string("CashShopModel.") + operation +
                       " ERROR! Last process purchase dont complete!");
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
        Log::log(LOG, this, "the order box has answered:", answer);
        const bool isBought = CashShopModel::isResponseSuccess(answer);
        if (isBought)
            give({productId, ObjectUtil::text(answer, "orderID")});
        endOrder(order, done, isBought, ObjectUtil::isTrue(ObjectUtil::valueOf(answer, "isTimeOut")));
    }));
}

// An order that has timed out can still succeed, but it can't fail a second time. Its success is not
// announced while another order runs, whose listeners would take it for their own.
void ShopController::endOrder(int order, const Paid& done, bool isBought, bool isTimeOut) {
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

void ShopController::give(const StoreOrder& order) {
    _orders.onOrderCompleteSuccess(order);
    dispatch(ORDER_PAID, order);
}

// Boosters and endless lives are looked up in the shop's table, so nothing is given before it is there.
void ShopController::takeOpenPurchases() {
    if (!billing().areProductsLoaded() || billing().isProductsError())
        billing().loadProducts();
    if (!_stuff.isLoaded() || !_systemManager.getController<MobileController>()->isReady() ||
        !InternetChecker::isInternetAvailable())
        return;
    billing().takeOpenPurchases([this](StoreOutcome outcome, const StorePurchase& purchase) {
        const bool isOurs = outcome == StoreOutcome::BOUGHT && StoreProducts::find(purchase.productId);
        if (isOurs)
            give({purchase.productId, BillingService::keyOf(purchase)});
        return isOurs;
    });
}

void ShopController::followCurrencyOf(MobilePricepointController& pricepoints) {
    const auto handOver = [this, &pricepoints] {
        if (!pricepoints.currencyType().empty())
            _cash.setUserCurrency(pricepoints.currencyType(), pricepoints.USDExchangeInverse());
    };
    _listeners.push_back(pricepoints.on(MobilePricepointController::LOAD_USER_CURRENCY, handOver));
    _listeners.push_back(_cash.on(CashShopModel::PACKS_DATA_UPDATED, handOver));
}
