#include "shop/ShopController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "shop/Pricepoints.h"
#include "shop/PurchaseInspectors.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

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

ShopController::ShopController(SystemManager& systemManager) : BaseShopController(systemManager) {
    InternetConnectionManager* waits = systemManager.internetConnectionManager();
    waits->setInspector(WaitAction::INAPP_PURCHSE,
                        std::make_shared<InappPurchseOperationInspector>(systemManager, mobile(), *this));
    waits->setInspector(WaitAction::HARD_PURCHSE,
                        std::make_shared<RealPurchseOperationInspector>(systemManager, mobile(), *this));
}

void ShopController::showCashShop() {
    _opener.show(TypeKey::of<CashShop>());
}

bool ShopController::isSaleAvailable() const {
    return _isSaleAvailable && !_player.hasRealCashPayment();
}

void ShopController::buyStuff(Purchase purchase) {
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
    if (_player.coins() >= _stuff.priceOf(items))
        mobile().slowOperations().waitForInappPurchse();
    whenAffordable({items, std::move(buy), std::move(answered), std::move(cancelled)},
                   TypeKey::of<CashShop>());
}

void ShopController::buyStuffMultiple(Basket basket) {
    auto answered = [basket](const ServerAnswer& answer) {
        if (basket.done)
            basket.done(answer);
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

void ShopController::makeOrder(const std::optional<PriceInfoVO>& price, const std::string& productId,
                               Paid done) {
    if (!price)
        return Log::error(LOG, this, "ShopController createCashItemOrderCommand price info == null");
    buyCoinsForCash(productId, std::move(done));
}

void ShopController::makeMobilePricepointOrder(const std::optional<PricepointVO>& pricepoint) {
    if (pricepoint)
        buyForCashSMS(*pricepoint);
}
