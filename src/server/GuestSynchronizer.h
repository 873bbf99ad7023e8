// Brings the guest's save together with the one that the server keeps for this device.
#pragma once

#include "core/net/Attempts.h"
#include "server/DeviceIntroduction.h"
#include "server/SaveBook.h"

class GuestSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> MERGED{"guestSaveMerged"}; // the save has changed

    GuestSynchronizer(GameServerTransport& transport, DeviceIntroduction& device, SaveBook& book)
        : _transport(transport),
          _device(device),
          _book(book) {}

    // `rewrite` makes the server take ours as it is, `reset` makes it forget its own.
    void synchronize(std::function<void(bool success)> done, bool rewrite, bool reset);
    void synchronizeSoon(); // together with whatever else changes in the next seconds
    void sendForLater();    // when somebody else plays; the answer is of no use then

private:
    bool hasUnknownWins(const Json& theirs);
    void merge(Json theirs);

    GameServerTransport& _transport;
    DeviceIntroduction& _device;
    SaveBook& _book;
    CallId _timer = 0;
    Attempts _attempts{3};
    Alive _alive;
};
