/*
 * Keeps the goods and price of one button up to date and carries out its purchase. sell() wraps a
 * single item for sellAll(), which stores the source that renew() asks again. Changes of the shop
 * or the player, and a timer each second, call renew(), but only while somebody listens for
 * CHANGE. buy() asks once more itself and goes ahead only at an unchanged price.
 */
#include "shop/Offer.h"

#include "core/SystemManager.h"
#include "platform/display/Stage.h"
#include "player/PlayerController.h"

Offer::Offer(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()) {
    const auto renewed = [this] {
        if (hasListener(CHANGE.name))
            renew();
    };
    MePlayerModel& player = systemManager.getController<PlayerController>()->mePlayerModel();
    _listeners.push_back(_shop.stuffShopModel().on(StuffShopModel::CHANGE, renewed));
    _listeners.push_back(player.on(MePlayerModel::CHANGE, renewed));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, renewed)); // a sale may end
}

void Offer::sell(std::function<StuffItem()> item, PurchasePlace place) {
    const auto goods = [item = std::move(item)] {
        const StuffItem found = item();
        return found ? Goods{{found}} : Goods{};
    };
    sellAll(goods, place);
}

void Offer::sellAll(std::function<Goods()> goods, PurchasePlace place) {
    // A purchase still under way belongs to the earlier goods; its end must not clear _isBuying
    // for the new ones.
    _purchase.reset();
    _source = std::move(goods);
    _place = place;
    _isBuying = false;
    renew();
}

void Offer::renew() {
    Goods goods = _source ? _source() : Goods{};
    const int64_t price = _shop.stuffShopModel().priceOf(goods);
    // The timer comes here each second, so without this check a held button would lose its press
    // every time.
    if (goods == _goods && price == _price)
        return;
    _goods = std::move(goods);
    _price = price;
    // A button that is held was pressed for the old price.
    if (Stage* stage = _systemManager.stage(); stage && hasListener(CHANGE.name))
        for (const Container* layer : {_systemManager.screensLayer(), _systemManager.dialogsLayer()})
            stage->giveUpPresses(*layer);
    dispatch(CHANGE);
}

void Offer::setBuying(bool isBuying) {
    _isBuying = isBuying;
    dispatch(CHANGE);
}

bool Offer::stands() {
    const int64_t shown = _price;
    // Listeners get the new price through CHANGE, even where the answer is false.
    renew();
    return _price == shown;
}

void Offer::buy(Done done, Cancelled cancelled) {
    // stands() goes first, so that isOpen() judges the renewed goods.
    if (!stands() || !isOpen())
        return cancelled ? cancelled() : void();
    setBuying(true);
    auto ended = _purchase.guard([this] { setBuying(false); });
    auto answered = [ended, done = std::move(done)](const ServerAnswer& answer) mutable {
        // The purchase ends before the caller is told, so the offer can be open again inside
        // `done`.
        ended();
        if (done)
            done(answer);
    };
    auto givenUp = [ended, cancelled = std::move(cancelled)]() mutable {
        ended();
        if (cancelled)
            cancelled();
    };
    // A single item has its own call in the shop; several go together.
    if (_goods.size() == 1)
        _shop.buyStuff({.item = _goods[0].item,
                        .count = _goods[0].count,
                        .place = _place,
                        .done = std::move(answered),
                        .cancelled = std::move(givenUp)});
    else
        _shop.buyStuffMultiple(
            {.items = _goods, .place = _place, .done = std::move(answered), .cancelled = std::move(givenUp)});
}
