// Has a pack of coins for a player who keeps losing, where the game server sends one.
#pragma once

#include "core/TypeKey.h"
#include "shop/CashShopModel.h"

class SystemManager;

class PayPromoVO : public EventDispatcher {
public:
    static constexpr const char* TYPE = "promotion"; // the tag of its pack
    static constexpr int MAX_AVAILABLE_DEFEAT = 2;
    static constexpr Event<> UPDATE_PROMO_PAID_DATA{"PayPromoVO.Update"}; // the server has sent its packs

    const CashShopModel::Pack& payPromoPack() const { return _pack; } // none where nothing is offered
    int payPromoPackID() const { return _pack ? _pack->id : 0; }
    void setPayPromoPack(CashShopModel::Pack pack);

    void increaseDefeatOrder() { ++_defeats; }
    bool isMaxDefeat(); // When it says so, the count begins anew.

    bool isAlreadyPayed = false;

private:
    CashShopModel::Pack _pack;
    int _defeats = 0;
};

class PayPromoDialogController : public EventDispatcher {
public:
    static constexpr const char* LOG = "PayPromoDialogController";
    static constexpr Event<> PAY_PROMO_STATE_CHANGED{"PayPromoVO.State"}; // it was bought

    // The shop, the game and the map's first dialogs must be registered before.
    explicit PayPromoDialogController(SystemManager& systemManager);

    PayPromoVO& model() { return _model; }
    void purchaseItem();

    // At once where the map is shown, else as soon as somebody asks there.
    void showAfterDefeatDialog(); // after every second defeat, or when no life is left
    void showAfterBuyLifeDialog();
    void showAfterStart() { tryToShow(true); } // among the map's first dialogs
    void checkConditionsForShowingDialog();

private:
    void tryToShow(bool isAtStart = false);
    void showPayPromoDialog(TypeKey after) const; // only says in the log what could be offered

    SystemManager& _systemManager;
    PayPromoVO _model;
    bool _isPending = false;
    TypeKey _lastShown; // the dialog
    std::vector<Listener> _listeners;
    Alive _alive;
};
