// The table of everything that coins buy. It comes with the game; the game server may send another.
#pragma once

#include "server/ServerConnection.h"
#include "shop/StuffItemVO.h"

#include <functional>
#include <vector>

class SystemManager;

// Where the player was when they bought; the game server wants to know.
enum class PurchasePlace { GENERAL = 0, LEVEL = 1 };

class StuffShopModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "stuffshopmodel";
    static constexpr Event<> CHANGE{"change"}; // after the others
    static constexpr Event<> EVENT_CHANGE_SERVICE_LIST{"eventCangeServeiceList"},
        EVENT_CHANGE_BOOSTER_LIST{"eventCangeBoosterList"},
        EVENT_CHANGE_RESOURCE_LIST{"eventCangeResourceList"}, EVENT_CHANGE_SKILL_LIST{"eventCangeSkillList"};

    using Items = std::vector<StuffItem>;
    using Done = std::function<void(const ServerAnswer&)>;

    static constexpr const char *VIP_3_DAY_NAME = "vip_3", *VIP_30_DAY_NAME = "vip_30";

    // The connection must be registered before.
    explicit StuffShopModel(SystemManager& systemManager);

    // Each kind that the records bring anything of replaces the old list of that kind. Where something on
    // sale has a price that can't be read, or VIP lasts no time, all of them are refused.
    void update(const Json& records);
    bool isLoaded() const { return _isLoaded; } // a table has come

    const Items& boosterStuffItemVOArray() const { return _boosters; }
    const Items& serviceStuffItemVOArray() const { return _services; }
    const Items& resourceStuffItemVOArray() const { return _resources; }
    const Items& skillStuffItemVOArray() const { return _skills; }
    bool isSaleEnabled() const { return _isSaleEnabled; } // something once cost more

    // Each is none where the table lacks it.
    StuffItem getBoosterStuffItemVOByID(int id) const;
    StuffItem getStuffItemVOByNameFromServiceArray(std::string_view name) const;
    StuffItem getStuffByNameFromSkillList(std::string_view name) const;
    StuffItem getStuffItemVOByIDFromArrayByType(int id, std::string_view type) const;
    StuffItem getAdditionalMovesStuffItemVO() const { return getStuffItemVOByNameFromServiceArray("plus5"); }
    StuffItem getAdditionalTimeStuffItemVO() const {
        return getStuffItemVOByNameFromServiceArray("plus_time15");
    }
    StuffItem getAdditionalBombMovesStuffItemVO() const {
        return getStuffItemVOByNameFromServiceArray("plus5_oil_bomb");
    }
    StuffItem getLifeStuffItemVO() const { return getStuffItemVOByNameFromServiceArray("add_life"); }
    StuffItem getInfiniteLifeStuffItemVO() const {
        return getStuffItemVOByNameFromServiceArray("infinite_life_30");
    }
    StuffItem getVIP3DayStuffItemVO() const { return getStuffItemVOByNameFromServiceArray(VIP_3_DAY_NAME); }
    StuffItem getVIP30DayStuffItemVO() const { return getStuffItemVOByNameFromServiceArray(VIP_30_DAY_NAME); }
    StuffItem getViralResourceStuffItemVO() const;

    struct Wanted {
        StuffItem item;
        int count = 1;
        bool operator==(const Wanted&) const = default;
    };
    // What the latest table asks for all of them. A sale is for single items.
    int64_t priceOf(const std::vector<Wanted>& items) const;

    // Ask the game server to sell, whatever the player has. Others call ShopController.
    void buy(const StuffItemVO& item, int count, PurchasePlace place, Done done,
             const std::string& level = {});
    void buyMultiple(const std::vector<Wanted>& items, PurchasePlace place, Done done,
                     const std::string& level = {});

private:
    void tellSave(const Json& records);
    void replace(Items& list, Items items, const Event<>& event);

    SystemManager& _systemManager;
    ServerConnection& _server;
    Items _boosters, _services, _resources, _skills;
    bool _isLoaded = false, _isSaleEnabled = false;
    Listener _tableListener;
    Alive _alive;
};
