/*
 * Leads purchases for coins and orders for money into the game's own ShopController. Purchases for
 * coins are packed as a step to be run once they are affordable, with a dialog to sell the missing
 * coins. Orders on a network's page are placed under an operation name and a product, and their
 * answer comes back through the coin shop's model. It also hands the currency of the price points
 * on to the packs.
 */
#include "attic/shop/BaseShopController.h"

#include "attic/shop/Pricepoints.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

BaseShopController::BaseShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()) {}

const MePlayerModel& BaseShopController::player() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel();
}

Social& BaseShopController::social() const {
    return _systemManager.getController<MobileController>()->mobile().social();
}

// ---- For coins

void BaseShopController::setClassDialogCash(TypeKey coinShop) {
    Log::log(LOG, this, "ShopController set classDialogCash:", coinShop);
    _classDialogCash = coinShop;
}

void BaseShopController::buyStuff(ShopController::Purchase purchase) {
    // The step holds its own copy of the purchase, as it may have to wait for coins. The event is
    // dispatched when the step runs, not when buyStuff() is called.
    auto buy = [this, purchase](ShopController::Done done) {
        dispatch(PURCHASE_FOR_INAPP_CASH_BEGIN);
        _shop.stuffShopModel().buy(*purchase.item, purchase.count, purchase.place, std::move(done),
                                   purchase.userLevel);
    };
    // A single purchase becomes a basket of one entry, so that both ways of buying share the price
    // check.
    buyPlainly("ShopController.buyStuff",
               {{{purchase.item, purchase.count}}, std::move(buy), purchase.done, purchase.cancelled});
}

void BaseShopController::buyStuffMultiple(ShopController::Basket basket) {
    auto buy = [this, basket](ShopController::Done done) {
        _shop.stuffShopModel().buyMultiple(basket.items, basket.place, std::move(done), basket.userLevel);
    };
    buyPlainly("ShopController.buyStuffMultiple",
               {basket.items, std::move(buy), basket.done, basket.cancelled});
}

void BaseShopController::buyPlainly(const char* operation, ShopController::Waiting purchase) {
    // The dialog matters only when coins are missing. With 60 coins and a price of 100 an unset
    // dialog ends the purchase here, and neither done nor cancelled is called; with 100 coins it
    // goes on.
    if (player().coins() < _shop.stuffShopModel().priceOf(purchase.items) && !_classDialogCash)
        return Log::error(LOG, this, operation, "ERROR not init _classDialogCash");
    _shop.whenAffordable(std::move(purchase), _classDialogCash);
}

// ---- For money

void BaseShopController::makeOrder(const std::optional<PriceInfoVO>& price, const std::string& productId,
                                   ShopController::Paid done) {
    // Stops before any order is placed, and done is not called.
    if (!price)
        return Log::error(LOG, this, "ShopController createCashItemOrderCommand price info == null");
    _shop.buyCoinsForCash(productId, std::move(done));
}

void BaseShopController::makeMobilePricepointOrder(const std::optional<PricepointVO>& pricepoint) {
    if (pricepoint)
        buyForCashSMS(*pricepoint);
}

void BaseShopController::buyForCashSMS(const PricepointVO& pricepoint) {
    // The outcome is not needed here, hence the empty callback. The last step refers to pricepoint
    // without copying it, so it has to run before this method returns.
    _shop.placeOrder(
        "CashShopModel.buyInOrderBox", pricepoint.id, [](bool) {},
        [&](auto answered) { buyInOrderBoxSMS(pricepoint, std::move(answered)); });
}

void BaseShopController::buyPayerPromotion(const std::string& productId) {
    _shop.placeOrder(
        "CashShopModel.buyPayerPromotion", productId, [](bool) {},
        [&](auto answered) { buyInPromotionOrderBox(productId, std::move(answered)); });
}

void BaseShopController::buyInOrderBoxSMS(const PricepointVO& pricepoint,
                                          CashShopModel::OrderAnswered answered) {
    // beginOrder() wraps the callback, so the page's answer passes through the coin shop's model
    // before it gets to placeOrder().
    social().fbOrderBoxSMS(pricepoint.payerAmount, pricepoint.USDExchangeInverse, pricepoint.id,
                           _shop.purchaseplaceName(), _shop.cashShopModel().beginOrder(std::move(answered)));
}

void BaseShopController::buyInPromotionOrderBox(const std::string& productId,
                                                CashShopModel::OrderAnswered answered) {
    social().showPayPromotionBox(productId, _shop.purchaseplaceName(),
                                 _shop.cashShopModel().beginOrder(std::move(answered)));
}

// Worked out anew at each call: a first payment with real money ends the sale although the flag
// stays set.
bool BaseShopController::isSaleAvailable() const {
    return _isSaleAvailable && !player().hasRealCashPayment();
}

// ---- Price points

void BaseShopController::setMobilePricepointController(MobilePricepointController& pricepoints) {
    // The currency and the packs can arrive in either order, and fresh packs don't have the
    // currency yet, so both events hand it over. The price points are held by reference and must
    // outlive these listeners.
    const auto handOver = [this, &pricepoints] {
        setUserCurrencyFromMobilePircepointController(pricepoints);
    };
    _listeners.push_back(pricepoints.on(MobilePricepointController::LOAD_USER_CURRENCY, handOver));
    _listeners.push_back(_shop.cashShopModel().on(CashShopModel::PACKS_DATA_UPDATED, handOver));
}

void BaseShopController::setUserCurrencyFromMobilePircepointController(
    const MobilePricepointController& pricepoints) {
    Log::log(LOG, this, "the player's currency:", pricepoints.currencyType());
    // As long as no currency is known the packs keep the one they have.
    if (!pricepoints.currencyType().empty())
        setUserCurrency(pricepoints.currencyType(), pricepoints.USDExchangeInverse());
}

void BaseShopController::setUserCurrency(const std::string& currency, double rate) {
    // Changes the pack objects themselves, so whoever holds one of them sees the new currency.
    for (const CashShopModel::Pack& pack : _shop.cashShopModel().allCashItemVOVec())
        pack->setCurrency(currency, rate);
}
