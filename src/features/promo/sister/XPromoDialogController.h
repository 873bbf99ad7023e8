// A sister game: the configuration names it, and players hear of it at the end of the map.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <vector>

class Dialog;
class LocationModel;
class SystemManager;

struct XPromoDialogModel {
    static constexpr const char* LOG = "XPromoDialogModel";

    struct Promo {
        std::string url, textKey, imageUrl; // its page, the words that lead there and its picture
    };

    Promo firstPromo, secondPromo;    // nothing names a second game yet
    bool isLocationPromoSeen = false; // in this run

    // The game server may offer the game for phones to those who play elsewhere. No dialog shows that yet.
    std::string mobileImageUrl, mobileAndroidUrl, mobileIosUrl;
    bool isMobilePromoEnabled = false;
    void update(const Json& section);
};

class XPromoDialogController {
public:
    static constexpr double START_SCREEN_STRIP_DELAY = 0.5, LOBBY_STRIP_DELAY = 1;

    // The game and the map must be registered before.
    explicit XPromoDialogController(SystemManager& systemManager);

    XPromoDialogModel& model() { return _model; }

    // Tells of the sister game where the level that has just been won was the last one.
    void checkForPromoDialogs(int level, int finalLevel);
    bool isLocationPromoAvailable() const;
    bool isMapDone() const; // the player has won all its levels

    bool isMobilePromoAvailable() const;
    void setCrossPromo(); // tells the server that the player has seen the game for phones

    // Where the configuration wants the strip at the upper edge. No screen asks for it at present.
    void showStripAfter(double seconds);

private:
    void screenShown(const Dialog& screen);

    SystemManager& _systemManager;
    LocationModel& _map;
    XPromoDialogModel _model;
    std::vector<Listener> _listeners;
    Alive _alive;
};
