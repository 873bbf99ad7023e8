// While only the first locations are there: asks the player to load the rest where they end, lets a login
// with Facebook wait for it, and tells the map when there is more to show.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <vector>

class DialogManager;
class SystemManager;

class MobileBackloadAssetsHelper : public EventDispatcher {
public:
    static constexpr Event<Json> UPDATE_LOCATIONS_INFO{"update_locations_info"}; // all there are now
    static constexpr Event<> UPDATE_LOCATIONS{"update_locations"};               // the latest can be shown
    static constexpr Event<> SHOW_DIALOG_CONNECT_TO_FB{"show_dialog_connect_to_fb"};

    // How far the lands reach that are there now.
    static bool isBeyond(int level);
    static int landCount(); // while the rest is still to come
    // A player who has come further must load the rest, unless that is impossible: then they may go on with
    // what is there. False where nothing was asked.
    static bool askToLoad(DialogManager& dialogs, int level);

    // Registered before any screen listens to the game: the last level's win must not reach the map.
    explicit MobileBackloadAssetsHelper(SystemManager& systemManager);

    // In place of a guest's login, which follows when the rest is there, or before a win is shared.
    void showLoadContentDialog();

private:
    void mapUpdated(const Json& answer);
    void authorized();
    void contentLoaded(const Json& locations);

    SystemManager& _systemManager;
    bool _isLoginWaiting = false;
    std::vector<Listener> _listeners;
};
