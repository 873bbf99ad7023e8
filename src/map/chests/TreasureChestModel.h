// The chests of the map, one a location. The end of its secret path opens a chest; later it can be opened
// again.
#pragma once

#include "hud/panels/MapInterfaces.h"
#include "platform/basics/Json.h"

#include <nlohmann/json.hpp>
#include <set>

class MapBranchesModel;
class SystemManager;

struct ChestVO {
    int location = 0;
    bool hasNextOpening = false; // else it stays open for good
    int64_t readyAt = 0;         // when it can be opened again, in the server's time

    int timeout() const; // seconds until then; -1 where it never can

    static std::string convertToHHMMSS(int seconds);
};

class TreasureChestModel : public ITreasureChestModel {
public:
    static constexpr Event<> EVENT_CHESTS_UPDATE{"chests_update"}; // a list has come
    static constexpr Event<ChestVO> UPDATE_TIME{"update_chest_time"};

    // The connection and the branches must be registered before.
    explicit TreasureChestModel(SystemManager& systemManager);

    const std::vector<ChestVO>& openedChests() const { return _opened; }
    const ChestVO* getOpenData(int location) const; // none for one that was never opened
    bool isChestOpen(int location) const;
    bool isChestReadyToBeOpened(int location) const;
    int getFirstPreparedChest() const override;
    bool canGive(int resource, bool isLoggedIn) const override;

    const Json& data() const { return _data; } // what is in each chest and what unlocks it, by locations

    // Asks for the list anew, and keeps it in the save.
    void updateChestInfo();
    // Calls back with what was in it, and not at all where it stays closed or is being opened already.
    void open(int location, std::function<void(const Json& drop)> callback);

private:
    int getLevelToUnlockChest(int location) const; // -1 where there is no chest
    bool isUnlocked(int location) const;
    void listArrived(const Json& chests);
    void tick();
    int secondsUntilNextChest() const; // 0 where none is filling

    SystemManager& _systemManager;
    MapBranchesModel& _branches;
    Json _data;
    std::vector<ChestVO> _opened;
    int64_t _lastTick = 0;
    std::set<int> _opening; // their locations
    std::vector<Listener> _listeners;
    Alive _alive;
};
