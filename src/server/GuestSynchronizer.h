// Brings the guest's save together with the one that the server keeps for this device.
#pragma once

#include "server/GameServerTransport.h"
#include "server/OfflineGameModel.h"

class GuestSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> MERGED{"guestSaveMerged"}; // the save has changed
    // What the store's products bring beside their coins: {"coins_pack_135": [{"type", "count", "id"}]}.
    static constexpr Event<Json> REAL_PACK_BONUS{"real_pack_bonus"};

    GuestSynchronizer(GameServerTransport& transport, OfflineGameModel& files)
        : _transport(transport),
          _files(files) {}

    // `rewrite` makes the server take ours as it is, `reset` makes it forget its own.
    void synchronize(std::function<void(bool success)> done, bool rewrite, bool reset);
    void synchronizeSoon(); // together with whatever else changes in the next seconds

private:
    void introduceDevice();
    void merge(Json theirs);

    GameServerTransport& _transport;
    OfflineGameModel& _files;
    bool _isIntroduced = false;
    CallId _timer = 0;
    Alive _alive;
};
