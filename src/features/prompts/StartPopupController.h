// When the first map of a run comes up, the player sees the two most important of all offers and notices.
// Most are shown once a day.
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

    // The screens and the offerings must be registered before.
    explicit StartPopupController(SystemManager& systemManager);

    void addStartPopup(ShowRequest popup) { _queue.push_back(std::move(popup)); }
    void showStartPopups(); // two at most
    void clearShared();     // everything can be shown again today

private:
    void collectPopups();
    std::vector<ShowRequest>::iterator mostImportant();
    bool showNext();

    SystemManager& _systemManager;
    ValueGroup& _shown; // today
    std::vector<ShowRequest> _queue;
    bool _isPurchaseOffered = false;
    Listener _mapListener;
};
