#include "shop/ShopController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <algorithm>

// A purchase for which the coins are short.
struct ShopController::Waiting {
    std::function<void()> buy;
    Cancelled cancelled;
    Listener coins;
};

ShopController::ShopController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _player(systemManager.getController<PlayerController>()->mePlayerModel()),
      _stuff(systemManager) {}

ShopController::~ShopController() = default;

void ShopController::buyStuff(Purchase purchase) {
    const int64_t price = int64_t{purchase.item->priceNow()} * purchase.count;
    Cancelled cancelled = purchase.cancelled;
    auto answered = _alive.guard([this, done = std::move(purchase.done)](const ServerAnswer& answer) {
        dispatch(PURCHASE_FOR_INAPP_CASH_SUCCESS);
        if (done)
            done(answer);
    });
    whenPaid(
        price,
        [this, purchase = std::move(purchase), answered = std::move(answered)] {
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
    whenPaid(
        price,
        [this, items = std::move(items), place, done = std::move(done)] {
            _stuff.buyMultiple(items, place, done);
        },
        std::move(cancelled));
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

// The coin shop

void ShopController::showCashShop(std::function<void()> closed) {
    if (closed)
        _closed.push_back(std::move(closed));
    DialogManager& dialogs = *_systemManager.dialogManager();
    // Where there is no store, the player is told so instead.
    _shopListener = dialogs.on(DialogConstants::HIDE_COMPLETE, [this](Dialog* dialog) {
        const TypeKey type = dialog->request().type();
        if (type != TypeKey::of<CashShop>() && type != TypeKey::of<ConnectionError>())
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
