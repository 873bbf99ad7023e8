// A better price for the first purchase, for as long as the game server offers it.
#pragma once

#include "shop/CashShopModel.h"

class PlayerModel;
class ShopController;
class SystemManager;

class FirstPaidModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "FirstPaidModel";
    static constexpr int FRIEND_ITEM_COUNT = 3;                             // shown at once
    static constexpr Event<> UPDATE_FIRST_PAID_DATA{"updateFirstPaidData"}; // the offer has changed
    static constexpr Event<int> UPDATE_ACTION_TIME{"updateActionTime"};     // the seconds left, each second
    static constexpr Event<> PAYED_STATE_CHANGED{"payedStateChanged"};

    // The shop and the players must be registered before.
    explicit FirstPaidModel(SystemManager& systemManager);

    bool isFirstPaidOfferAvailable() const;
    CashShopModel::Pack paidItem() const;                 // the pack that is offered, or none
    static std::string productOf(const CashItemVO& pack); // the same in the store, or ""
    int firstPaidTime() const { return _firstPaidTime; }  // -1: it doesn't end by itself
    void purchaseItem();

    // Friends who play, those who have bought first; each call of the second one shows one more.
    std::vector<PlayerModel*> getFriends() const;
    std::vector<PlayerModel*> nextFriends();

private:
    void update(const Json& section);
    void tick();

    SystemManager& _systemManager;
    ShopController& _shop;
    bool _isEnabled = false, _isAlreadyPayed = false;
    int _firstPaidTime = -1, _firstPayItemID = -1;
    std::vector<std::string> _buyers;
    size_t _firstFriend = 0;
    std::vector<Listener> _listeners;
    Alive _alive;
};
