// What the player is offered when the map comes up: a present that is due, and the two most important of all
// offers and notices. Most are shown once a day.
#pragma once

#include "framework/dialogs/ShowRequest.h"
#include "platform/basics/Event.h"

#include <functional>
#include <vector>

class SystemManager;
class ValueGroup;

class StartPopupController {
public:
    static constexpr const char* LOG = "START_POP_UP";
    static constexpr int REWARD_AFTER_LEVEL = 7;

    // The screens and the offerings must be registered before.
    explicit StartPopupController(SystemManager& systemManager);

    void addStartPopup(ShowRequest popup) { _queue.push_back(std::move(popup)); }
    void showStartPopups(); // two at most
    void clearShared();     // everything can be shown again today

private:
    void screenShown(TypeKey screen);
    void showPresents();
    void showMail(const ShowRequest& dialog, bool& wasShown); // once on each map
    std::vector<ShowRequest>::iterator mostImportant();
    bool showNext();

    SystemManager& _systemManager;
    ValueGroup& _shown; // today
    std::vector<ShowRequest> _queue;
    bool _hasShownPopups = false, _hasShownMail = false, _hasShownEventMail = false; // in this run
    bool _isPurchaseOffered = false;
    Listener _mapListener;
};
