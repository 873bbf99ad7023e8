// A VIP has a seat in the box for some time: more moves or seconds in each level, and a ribbon on the
// picture. Keeps the player's flag in step with that time.
#pragma once

#include "platform/basics/Event.h"
#include "shop/StuffItemVO.h"

#include <vector>

class MePlayerModel;
class StuffShopModel;
class SystemManager;

class VIPController : public EventDispatcher {
public:
    static constexpr const char* LOG = "vipController";
    static constexpr Event<> VIP_PURCHASE_COMPLETE{"vipPurchaseComplete"};
    static constexpr Event<> CONFIG_UPLOADED_FIRST{"config_uploaded_first"}; // the shop's items have come

    // The shop must be registered before.
    explicit VIPController(SystemManager& systemManager);

    // What is offered to the player; none where the shop has no such item.
    StuffItem getCurrentVIP() const;
    int getRemainSeconds() const; // 0 without VIP
    void showVIPDialog() const;
    void completePurchase();

    // What each level gives in addition; 0 without VIP.
    int bonusTime() const;
    int bonusMoves() const;

private:
    void update();

    SystemManager& _systemManager;
    MePlayerModel& _player;
    StuffShopModel& _items;
    Listener _itemsListener;
    std::vector<Listener> _listeners;
};
