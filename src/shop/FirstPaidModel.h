// A better price for the first purchase, for as long as the game server offers it.
#pragma once

#include "shop/CashShopModel.h"

class PlayerController;
class PlayerModel;
class ShopController;
class SystemManager;

class FirstPaidModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "FirstPaidModel";
    static constexpr int FRIEND_ITEM_COUNT = 3;                             // shown at once
    static constexpr Event<> UPDATE_FIRST_PAID_ID{"updateFirstPaidId"};     // the server has sent the offer
    static constexpr Event<> UPDATE_FIRST_PAID_DATA{"updateFirstPaidData"}; // its pack may have changed
    static constexpr Event<int> UPDATE_ACTION_TIME{"updateActionTime"};     // the seconds left, each second
    static constexpr Event<> PAYED_STATE_CHANGED{"payedStateChanged"};

    // The shop and the players must be registered before.
    explicit FirstPaidModel(SystemManager& systemManager);

    bool isFirstPaidOfferAvailable() const;
    bool isEnabled() const { return _isEnabled; } // by the server, whose packs may still be to come
    CashShopModel::Pack paidItem() const;         // the pack that is offered, or none
    int firstPaidTime() const;                    // seconds; -1: it doesn't end by itself
    void purchaseItem();

    // The three who are shown as buyers. nextFriends() first moves the row on by one.
    std::vector<PlayerModel*> getFriends() const;
    std::vector<PlayerModel*> nextFriends();

private:
    void forget();
    void update(const Json& section);
    void chooseFriends();
    void tick();
    void orderPaid(const std::string& productId);

    PlayerController& _players;
    ShopController& _shop;
    bool _isEnabled = false, _isAlreadyPayed = false;
    int _firstPayItemID = -1;
    int64_t _endsAt = -1; // in the server's time
    bool _wasCounting = false;
    std::vector<std::string> _friendIDs, _notFriendIDs; // of those who have bought
    std::vector<PlayerModel*> _friends;
    std::vector<Listener> _listeners;
};
