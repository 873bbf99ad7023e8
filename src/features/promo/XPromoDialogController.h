// A sister game: the configuration names it, and players hear of it at the end of the map.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <vector>

class LocationModel;
class SystemManager;

class XPromoDialogController {
public:
    static constexpr const char* LOG = "XPromoDialogController";
    static constexpr int MOBILE_PROMO_FIRST_LEVEL = 1;

    struct Promo {
        std::string url, textKey, imageUrl; // its page, the words that lead there and its picture
    };

    // The game and the map must be registered before.
    explicit XPromoDialogController(SystemManager& systemManager);

    const Promo& firstPromo() const { return _firstPromo; }
    bool isLocationPromoSeen = false; // in this run

    // Tells of the sister game where the level that has just been won was the last one.
    void checkForPromoDialogs(int level, int finalLevel);
    bool isLocationPromoAvailable() const;
    bool isMapDone() const; // the player has won all its levels, and all are there

    // The game server may offer the game for phones to those who play elsewhere.
    bool isMobilePromoAvailable() const;
    void setCrossPromo(); // it was seen

private:
    void serverTold(const Json& section);

    SystemManager& _systemManager;
    LocationModel& _map;
    const Promo _firstPromo;
    bool _isMobilePromoEnabled = false;
    std::vector<Listener> _listeners;
};
