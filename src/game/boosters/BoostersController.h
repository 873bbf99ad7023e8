// The player's boosters, and the one that is being used: aimed at the board, then paid for, and only then
// does it change anything. One that is left in the stock is taken first; without one it costs coins.
#pragma once

#include "game/boosters/AbstractBoosterCommand.h"
#include "game/boosters/BoosterModel.h"
#include "shop/Offer.h"

#include <map>
#include <optional>

class SystemManager;
class TQSwapGamePlayController;

class BoostersController : public EventDispatcher {
public:
    static constexpr const char* LOG = "BoostersController";
    static constexpr Event<> ASK_BOOSTER_CONFIRM{"askBoosterConfirm"}; // a booster is in the player's hand
    static constexpr Event<> BOOSTER_BUTTON_HIDE{"boosterHide"};
    static constexpr Event<> BOOSTER_TARGET{"boosterTarget"}, BOOSTER_TARGET_IS_LOST{"boosterTargetIsLost"};
    static constexpr Event<> BOOSTER_BUTTON_LOCK{"boosterLock"}, BOOSTER_BUTTON_UNLOCK{"boosterUnlock"};
    static constexpr Event<> BOOSTER_CONFIRM{"confirmBooster"}; // it is paid for and acts
    static constexpr Event<> BOOSTER_CANCEL{"cancelBooster"}, BOOSTER_FINISH{"boosterFinish"};
    static constexpr Event<> BOOSTER_DESTROYED{"boosterDestroyed"}; // the hand is empty again
    static constexpr Event<> BOOSTER_UPDATE{"boosterUpdate"};       // one was bought

    // The shop must be registered before.
    BoostersController(SystemManager& systemManager, TQSwapGamePlayController& play);
    ~BoostersController() override;

    BoosterModel& getBoosterByID(const std::string& id);
    const std::map<std::string, BoosterModel>& getBoosters() const { return _boosters; } // by their ids
    // Takes one from the stock, and says whether the server has done so.
    void withdrawBooster(const std::string& id, std::function<void(bool)> callback);
    // The player has come far enough for it.
    bool isBoosterAvailable(std::string_view id) const;
    std::vector<std::string> getAvailableBoosterTypes() const;
    const StuffShopModel::Items& shopItems() const;
    StuffItem itemOf(std::string_view id) const; // in the shop

    bool isLocked() const;            // while a booster or a hero's skill is used
    Offer& offer() { return _offer; } // of the one in the player's hand
    BoosterModel* currentBooster() const { return _use ? _use->booster : nullptr; }
    void startBoosterUse(const std::string& id);
    void confirmUsingBooster();
    void cancelUsingBooster(); // does nothing once the payment is on its way

private:
    // From the moment in which the player takes a booster in hand until it acts or is put back.
    struct Use {
        BoosterModel* booster;
        bool isInStock;
        std::shared_ptr<AbstractBoosterCommand> command;
        std::vector<Listener> listeners = {};
        bool isPaying = false;
        Hold spinner = nullptr; // until the server has taken it out of the stock
    };

    void follow(AbstractBoosterCommand& command);
    void pay(std::function<void(bool)> paid);
    void paid(bool isPaid);
    void clearUse();
    void stockChanged(const Json& records);

    SystemManager& _systemManager;
    TQSwapGamePlayController& _play;
    std::map<std::string, BoosterModel> _boosters;
    std::optional<Use> _use;
    Offer _offer;
    Listener _stockListener;
    Alive _alive;
};
