// The bar across the top of the maps: coins, lives, the mail, and a chest that can be opened.
#pragma once

#include "framework/components/Component.h"

// What the panel needs to know of the treasure chests on the map. Their locations count from 1.
class ITreasureChestModel : public EventDispatcher {
public:
    static constexpr Event<> UPDATE_TREASURE_CHEST_DATA{"updateTreasureChestData"};
    static constexpr Event<int> OPEN_CHEST_FROM_TOPMENU{"openChestFromTopMenu"}; // the location
    virtual int getFirstPreparedChest() const = 0; // the location of one that can be opened, or 0
};

// What the panel and the game screen need of the map. Its locations count from 0.
class IMapController {
public:
    virtual ~IMapController() = default;
    virtual int currentLocationId() const = 0;
    virtual void showLocationSafely(int location, bool isForChest) = 0;
};

class TopPanel : public Component {
public:
    // Of this bar and of the buttons in a screen's corners. They grow with the window's longer side, as far
    // as they have room along its shorter one.
    static float screenScale();

    void kernButtons(); // spreads them over the width of the screen

private:
    void assignView() override;
    void showMail();
    void showChest();
    void openChest();
};
