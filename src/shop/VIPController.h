// A VIP has a seat in the box for some time: more moves or seconds in each level, and a ribbon on the
// picture. Keeps the player's flag in step with that time.
#pragma once

#include "platform/basics/Event.h"
#include "shop/StuffItemVO.h"

#include <vector>

class MePlayerModel;
class StuffShopModel;
class SystemManager;

class VIPController {
public:
    // The shop must be registered before.
    explicit VIPController(SystemManager& systemManager);

    // What is offered to the player; none where the shop has no such item.
    StuffItem getCurrentVIP() const;
    int getRemainSeconds() const; // 0 without VIP

    // What each level gives in addition; 0 without VIP.
    int bonusTime() const;
    int bonusMoves() const;

private:
    void update();

    MePlayerModel& _player;
    const StuffShopModel& _items;
    std::vector<Listener> _listeners;
};
