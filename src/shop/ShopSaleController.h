// All that costs fewer coins for some time, one beside the other in a ring. The one in the middle can be
// bought.
#pragma once

#include "shop/StuffShopModel.h"

class ShopSaleController : public EventDispatcher {
public:
    static constexpr Event<> DATA_CHANGED{"dataChanged"};

    // The shop must be registered before.
    explicit ShopSaleController(SystemManager& systemManager) : _systemManager(systemManager) {}

    void refreshItems(); // looks what is on sale now
    bool isSaleAvailable() const;

    const StuffShopModel::Items& items() const { return _items; }
    StuffItem itemAt(int place) const; // from -1, left of the middle, to 1; none where nothing is on sale
    void nextItem() { move(1); }
    void previousItem() { move(-1); }

    void buyCurrentItem(std::function<void()> done); // called once, whether it was bought or not

private:
    bool isOnSale(const StuffItem& item) const;
    void move(int by);

    SystemManager& _systemManager;
    StuffShopModel::Items _items;
    int _current = 0;
    std::map<std::string, int> _bought; // of what there is only so much of, since the game began
    Alive _alive;
};
