// Has a pack of coins for a player who keeps losing, where the game server sends one.
#pragma once

#include "shop/CashShopModel.h"

class SystemManager;

class PayPromoDialogController : public EventDispatcher {
public:
    static constexpr int MAX_AVAILABLE_DEFEAT = 2;
    static constexpr Event<> PAY_PROMO_STATE_CHANGED{"PayPromoVO.State"}; // it was bought

    // The shop and the game must be registered before.
    explicit PayPromoDialogController(SystemManager& systemManager);

    CashShopModel::Pack payPromoPack() const; // none where nothing is offered, or no more
    void purchaseItem();

    // At once where the map is shown, else as soon as somebody asks there.
    void showAfterDefeatDialog(); // after every second defeat, or when no life is left
    void showAfterBuyLifeDialog();
    void checkConditionsForShowingDialog();

private:
    void tryToShow();

    SystemManager& _systemManager;
    int _defeats = 0;
    bool _isAlreadyPayed = false, _isPending = false;
    Listener _defeatListener;
    Alive _alive;
};
