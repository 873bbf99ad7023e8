// What the player is offered when the map comes up: a present that is due, and the two most important of all
// offers and notices. Most are shown once a day.
//
//     popups->offer(StarterPack{}, [sale] { return sale->isAvailable(); });
#pragma once

#include "framework/ShowRequest.h"
#include "platform/Event.h"

#include <functional>
#include <vector>

class SystemManager;
class ValueGroup;

// Adverts for other games: one picture, or presents for playing them. Those that greet the player are counted.
struct BannerPromo {
    bool isAtStart = false;
};
struct OffersPromo {
    bool isAtStart = false;
};

class StartPopupController {
public:
    static constexpr const char* LOG = "START_POP_UP";
    static constexpr int REWARD_AFTER_LEVEL = 7;

    // The screens and the daily reward must be registered before.
    explicit StartPopupController(SystemManager& systemManager);

    // Asked when the map comes up for the first time.
    void offer(ShowRequest popup, std::function<bool()> isDue);

    void addStartPopup(ShowRequest popup) { _queue.push_back(std::move(popup)); }
    void showStartPopups(); // two at most
    void clearShared();     // everything can be shown again today

private:
    struct Offer {
        ShowRequest popup;
        std::function<bool()> isDue;
    };

    void mapShown();
    void showMail(bool isEvent); // once on each map
    std::vector<ShowRequest>::iterator mostImportant();
    bool showNext();

    SystemManager& _systemManager;
    ValueGroup& _shown; // today
    std::vector<Offer> _offers;
    std::vector<ShowRequest> _queue;
    bool _isMapKnown = false, _isPurchaseOffered = false;
    bool _isMailShown[2] = {};
    Listener _mapListener;
};
