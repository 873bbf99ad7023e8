/*
 * Decides with which status the wait for a purchase ends, by listening to the shop, its cash model
 * and the store. For real money the store's answer is only the first half: it sets a flag, and
 * that flag decides how a later failure or delay is reported.
 */
#include "shop/PurchaseInspectors.h"

#include "core/net/InternetChecker.h"
#include "services/Mobile.h"
#include "shop/ShopController.h"

void InappPurchseOperationInspector::listen() {
    if (!_mobile.isInSocialNetwork())
        return endInspect(WaitStatus::DONE);
    endOn(_shop, ShopController::PURCHASE_FOR_INAPP_CASH_SUCCESS, WaitStatus::DONE);
    endOn(_shop, ShopController::PURCHASE_FOR_INAPP_CASH_CANCEL, WaitStatus::ERROR);
}

// While an order is running, a second wait is refused.
std::optional<WaitStatus> RealPurchseOperationInspector::refusal() const {
    return _shop.processPurchase() ? std::optional(WaitStatus::IN_PROCESS) : std::nullopt;
}

void RealPurchseOperationInspector::listen() {
    // One inspector serves all orders of the shop, so the flag of the previous order must be
    // cleared.
    _isPaid = false;
    if (!InternetChecker::isInternetAvailable())
        return endInspect(WaitStatus::DISCONNECT);
    endOn(_shop, ShopController::PURCHASE_FOR_REAL_CASH_SUCCESS, WaitStatus::DONE);
    endOn(_shop.cashShopModel(), CashShopModel::PURCHASE_ERROR, WaitStatus::ERROR);
    // Who has paid is told that the goods will come.
    _listeners.push_back(_shop.on(ShopController::PURCHASE_FOR_REAL_CASH_CANCEL, [this] {
        endInspect(_isPaid ? WaitStatus::CHECKING_TIMEOUT : WaitStatus::ERROR);
    }));
    _listeners.push_back(
        _mobile.billingService().on(BillingService::STORE_ANSWERED, [this](StoreOutcome outcome) {
            // A sale doesn't end the wait, since the shop's success event is still to come.
            _isPaid = outcome == StoreOutcome::BOUGHT;
            if (!_isPaid)
                endInspect(outcome == StoreOutcome::CANCELLED ? WaitStatus::CANCELED : WaitStatus::ERROR);
        }));
}

WaitStatus RealPurchseOperationInspector::statusWhenLate() const {
    return _isPaid ? WaitStatus::CHECKING_TIMEOUT : WaitStatus::TIMEOUT;
}
