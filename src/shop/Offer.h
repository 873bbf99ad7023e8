// What a button sells for coins, from the price that it shows to the purchase. The price list, the player and
// the end of a sale may change it at any time; it tells so, and sells only what it told last.
//
//     _lives.sell([&items] { return items.getLifeStuffItemVO(); });              // in beginShowing()
//     keep(_lives.on(Offer::CHANGE, [this] { showPrice(_lives.price()); }));      // in assignView()
//     attach<ZButton>("BtnBuy").click([this] { _lives.buy(forShowing(...)); });
#pragma once

#include "shop/ShopController.h"

class Offer : public EventDispatcher {
public:
    static constexpr Event<> CHANGE{"change"}; // of the price, or a purchase has begun or ended

    using Goods = std::vector<StuffShopModel::Wanted>;
    using Done = ShopController::Done;
    using Cancelled = ShopController::Cancelled;

    // The shop must be registered before.
    explicit Offer(SystemManager& systemManager);

    // Both are asked again whenever the answer may have changed and somebody listens. An earlier purchase
    // still reaches its buyer.
    void sell(std::function<StuffItem()> item, PurchasePlace place = PurchasePlace::GENERAL);
    void sellAll(std::function<Goods()> goods, PurchasePlace place = PurchasePlace::GENERAL);

    const Goods& goods() const { return _goods; } // nothing where the shop lacks it
    StuffItem item() const { return _goods.empty() ? nullptr : _goods.front().item; }
    int64_t price() const { return _price; }
    std::string priceText() const { return std::to_string(_price); }
    bool isBuying() const { return _isBuying; }
    bool isOpen() const { return !_goods.empty() && !_isBuying; } // it can be bought now

    void renew();  // asks now
    bool stands(); // after asking now: false where the player has seen another price
    // One of both is called, once. An answer may be an error.
    void buy(Done done = nullptr, Cancelled cancelled = nullptr);

private:
    void setBuying(bool isBuying);

    SystemManager& _systemManager;
    ShopController& _shop;
    std::function<Goods()> _source;
    PurchasePlace _place = PurchasePlace::GENERAL;
    Goods _goods;
    int64_t _price = 0;
    bool _isBuying = false;
    Alive _purchase; // of what is sold now
    std::vector<Listener> _listeners;
};
