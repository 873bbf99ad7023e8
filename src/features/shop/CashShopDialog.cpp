/*
 * Lays six pack components over places that the drawing already holds, then lets a virtual step
 * arrange them, so a subclass can place them differently. Before any of it is shown, the billing
 * service is asked for a problem; if there is one, the dialog hides itself and the shop tells the
 * player. A visit is tracked only once the dialog is fully shown.
 */
#include "features/shop/CashShopDialog.h"

#include "features/shop/CashItemBuy.h"
#include "game/GameController.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

constexpr int PACKS = 6;

std::string slot(int number) {
    return "ItemCoinsPack" + std::to_string(number);
}

}

void CashShopDialog::assignView() {
    // Places count from 1 and products from 0, so the product list must hold at least PACKS
    // entries.
    for (int number = 1; number <= PACKS; ++number) {
        auto item = makeComponent<CashItemBuy>(BillingService::products()[number - 1]);
        item->setViewObject(getViewChildByPath(slot(number)));
        attach(std::move(item));
    }
    setOrderCashItems();
}

void CashShopDialog::updateTexts() {
    translate("tfTitle", "buy_coin_title");
    // The labels belong to the packs, so they move and hide together with them.
    translate(slot(3) + ".IconActionPopular.tfActionPopular", "popular_text");
    translate(slot(6) + ".IconActionBestValue.tfActionBestValue", "best_value_text");
}

// For the first purchase there are five packs, the smallest one at the bottom.
void CashShopDialog::setOrderCashItems() {
    if (getController<PlayerController>()->mePlayerModel().hasRealCashPayment())
        return;
    // Every place is read before the first pack is moved, otherwise later packs would take places
    // already changed. Index 0 stays unused, so that pack numbers serve as indexes: pack 1 gets
    // its new place from places[6], pack 5 from places[2].
    std::array<float, PACKS + 1> places{};
    for (int number = 1; number <= PACKS; ++number)
        places[number] = part(slot(number)).y();
    const float halfStep = (places[2] - places[1]) / 2;
    for (int number = 1; number <= PACKS; ++number)
        part(slot(number)).setY(places[PACKS + 1 - number] + halfStep);
    part(slot(PACKS)).setVisible(false);
}

// Without a store to buy from, the player is told so instead.
void CashShopDialog::callShowStart() {
    ShopController& shop = *getController<ShopController>();
    const auto problem = shop.billing().problem();
    if (!problem)
        return DialogFor::callShowStart();
    shop.billing().loadProducts(); // for the next time
    hide(true);
    shop.tellProblem(*problem);
}

void CashShopDialog::onShowComplete() {
    constexpr const char* CURRENCY = "CURRENCY";
    Statistics::track(StatisticsEvents::SHOP_ENTERED,
                      {{"isLastMissionFailed", !getController<GameController>()->isLastLevelWon()},
                       {"shopType", CURRENCY},
                       {"shopID", CURRENCY},
                       {"shopName", CURRENCY}});
}
