// The save of whoever plays: finds it, changes it, and copies into it what the server says.
#pragma once

#include "server/OfflineGameModel.h"
#include "server/offline/SaveEditor.h"

class SaveKeeper {
public:
    static constexpr const char* GUEST = "no";

    // Whether the server knows all that the save of a network's player holds.
    enum class Sync { KNOWN, BEHIND, SENDING };

    explicit SaveKeeper(std::string salt);
    ~SaveKeeper();

    OfflineGameModel& files() { return _files; }
    void setShopItems(const Json& records); // each replaces the known item of its type and id

    // From now on it is this player's save. Each user of a network finds their own again.
    void open(const std::string& network, const std::string& socialID);
    const Json& save(); // made when there is none
    // Stores what `edit` leaves, with the lives that have come back meanwhile. True when `edit` changed it.
    bool change(const std::function<void(SaveEditor&)>& edit, bool flush = false);
    Json now(); // a copy whose lives and time are those of this moment

    Sync sync();
    static void setSync(Json& save, Sync sync);

    // Keeps the sections of an answer, and adds to the answer the wins and coins that the server lacks.
    void take(Json& data);
    void keepWin(const Json& levels);
    void forgetUnsent(const Json& levels); // the server has them now

private:
    OfflineGameModel _files;
    std::string _network = GUEST;
    std::unique_ptr<Json> _shopItems;
};
