#include "shop/ShopController.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "shop/PurchaseInspectors.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

#include <algorithm>

// A purchase for which the coins are short.
struct ShopController::Waiting {
    std::function<void()> buy;
    Cancelled cancelled;
    Listener coins;
};

struct ShopController::Payment {
    Paid done;
};

namespace {

std::string_view nameOf(const Dialog* dialog) {
    return (dialog ? dialog->request().type() : TypeKey()).name();
}

}

ShopController::ShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _stuff(systemManager),
      _cash(*systemManager.getController<ServerConnection>()),
      _orders(systemManager, _cash, _stuff) {
    auto* phone = systemManager.getController<MobileController>();
    if (!phone)
        return; // a test of what coins buy
    _loginListener = phone->on(Mobile::MOBILE_AUTHORIZED, [this] { takeOpenPurchases(); });
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] { takeOpenPurchases(); });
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

BillingService& ShopController::billing() {
    return mobile().billingService();
}

ShopController::~ShopController() = default;

// For coins

void ShopController::buyStuff(Purchase purchase) {
    const int64_t price = int64_t{purchase.item->priceNow()} * purchase.count;
    Cancelled cancelled = purchase.cancelled;
    auto answered = _alive.guard(
        [this, item = purchase.item, done = std::move(purchase.done)](const ServerAnswer& answer) {
            if (answer.ok())
                track(*item);
            dispatch(PURCHASE_FOR_INAPP_CASH_SUCCESS);
            if (done)
                done(answer);
        });
    whenPaid(
        price,
        [this, purchase = std::move(purchase), answered = std::move(answered)] {
            if (_systemManager.getController<MobileController>())
                mobile().slowOperations().waitForInappPurchse();
            _stuff.buy(*purchase.item, purchase.count, purchase.place, answered);
        },
        _alive.guard([this, cancelled = std::move(cancelled)] {
            dispatch(PURCHASE_FOR_INAPP_CASH_CANCEL);
            if (cancelled)
                cancelled();
        }));
}

void ShopController::buyStuffMultiple(std::vector<StuffShopModel::Wanted> items, PurchasePlace place,
                                      Done done, Cancelled cancelled) {
    int64_t price = 0;
    for (const auto& wanted : items)
        price += int64_t{wanted.item->price} * std::max(1, wanted.count);
    auto answered = _alive.guard([this, items, done = std::move(done)](const ServerAnswer& answer) {
        if (answer.ok())
            for (const auto& wanted : items)
                track(*wanted.item);
        if (done)
            done(answer);
    });
    whenPaid(
        price,
        [this, items = std::move(items), place, answered = std::move(answered)] {
            _stuff.buyMultiple(items, place, answered);
        },
        std::move(cancelled));
}

void ShopController::track(const StuffItemVO& item) {
    Statistics::track(StatisticsEvents::TRANSACTION, {{"price", item.price},
                                                      {"currency", item.currency},
                                                      {"amount", item.buingCount},
                                                      {"type", item.type},
                                                      {"name", item.name}});
}

void ShopController::whenPaid(int64_t price, std::function<void()> buy, Cancelled cancelled) {
    if (_player.coins() >= price)
        return buy();
    const auto waiting = std::make_shared<Waiting>(std::move(buy), std::move(cancelled));
    _waiting.push_back(waiting);
    waiting->coins = _player.on(MePlayerModel::CHANGE, [this, price, waiting = waiting.get()] {
        if (_player.coins() < price)
            return;
        const std::function<void()> buy = std::move(waiting->buy);
        end(*waiting);
        buy();
        hideCashShop();
    });
    showCashShop(_alive.guard([this, weak = std::weak_ptr(waiting)] {
        const auto waiting = weak.lock();
        if (!waiting)
            return;
        end(*waiting);
        if (waiting->cancelled)
            waiting->cancelled();
    }));
}

void ShopController::end(const Waiting& waiting) {
    std::erase_if(_waiting, [&](const auto& other) { return other.get() == &waiting; });
}

// For real money

void ShopController::buyForCash(const std::string& productId, Paid done) {
    if (!done)
        done = [](bool) {};
    Log::log(LOG, "buyForCash", productId, "in", nameOf(_systemManager.screenManager()->currentScreen()),
             nameOf(_systemManager.dialogManager()->currentDialog()));
    if (const auto problem = billing().problem(); problem && problem != StoreProblem::OFFLINE) {
        billing().loadProducts();
        tellProblem(*problem);
        return done(false);
    }
    if (!mobile().slowOperations().waitRealPurchse([this] {
            billing().stopWaiting();
            endPayment(false, true);
        }))
        return done(false);
    _payment = std::make_shared<Payment>(std::move(done));
    dispatch(PURCHASE_FOR_REAL_CASH_BEGIN);
    billing().buy(productId, [this, weak = std::weak_ptr(_payment)](StoreOutcome outcome,
                                                                    const StorePurchase& purchase) {
        const bool isBought = outcome == StoreOutcome::BOUGHT;
        const bool isInSave = isBought && _orders.onOrderCompleteSuccess(purchase);
        const auto payment = weak.lock();
        if (!payment || payment != _payment)
            return isInSave; // nobody waits for it any more
        endPayment(isBought);
        return isBought;
    });
}

void ShopController::endPayment(bool isBought, bool isTimeOut) {
    const auto payment = _payment;
    payment->done(isBought);
    if (isBought)
        dispatch(PURCHASE_FOR_REAL_CASH_SUCCESS);
    else
        dispatch(PURCHASE_FOR_REAL_CASH_CANCEL, isTimeOut);
    _payment.reset();
}

void ShopController::takeOpenPurchases() {
    if (!billing().areProductsLoaded() || billing().isProductsError())
        billing().loadProducts();
    if (_systemManager.getController<MobileController>()->isReady() && InternetChecker::isInternetAvailable())
        billing().takeOpenPurchases([this](StoreOutcome outcome, const StorePurchase& purchase) {
            return outcome == StoreOutcome::BOUGHT && _orders.onOrderCompleteSuccess(purchase);
        });
}

void ShopController::tellProblem(StoreProblem problem) {
    Log::log(LOG, "the store doesn't sell:", static_cast<int>(problem));
    _systemManager.dialogManager()->showConnectionErrorDialog(ConnectionError::PURCHASE,
                                                              static_cast<int>(problem));
}

// The coin shop

void ShopController::showCashShop(std::function<void()> closed) {
    if (closed)
        _closed.push_back(std::move(closed));
    DialogManager& dialogs = *_systemManager.dialogManager();
    _shopListener = dialogs.on(DialogConstants::HIDE_COMPLETE, [this](Dialog* dialog) {
        if (dialog->request().type() != TypeKey::of<CashShop>())
            return;
        _shopListener.stop();
        for (const auto& closed : std::exchange(_closed, {}))
            closed();
    });
    dialogs.show(CashShop{});
}

void ShopController::hideCashShop() {
    _systemManager.dialogManager()->hide<CashShop>();
}
