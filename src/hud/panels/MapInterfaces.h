// What panels and levels ask of the map, which stands above them.
#pragma once

#include "platform/basics/Event.h"

#include <string>

// The treasure chests on the map. Their locations count from 1.
class ITreasureChestModel : public EventDispatcher {
public:
    static constexpr Event<> UPDATE_TREASURE_CHEST_DATA{"updateTreasureChestData"};
    static constexpr Event<int> OPEN_CHEST_FROM_TOPMENU{"openChestFromTopMenu"}; // the location
    virtual int getFirstPreparedChest() const = 0; // the location of one that can be opened, or 0
    // Whether any still gives the resource. Opened chests fill again only for those who have logged in.
    virtual bool canGive(int resource, bool isLoggedIn) const = 0;
};

// The map itself. Its locations count from 0.
class IMapController {
public:
    virtual ~IMapController() = default;
    virtual int currentLocationId() const = 0;
    virtual void showLocationSafely(int location, bool isForChest) = 0;

    // The pack with the villains of a location, which counts from 1 here.
    static std::string bossPack(int location) {
        return (location < 10 ? "BossLocation_0" : "BossLocation_") + std::to_string(location);
    }
};
