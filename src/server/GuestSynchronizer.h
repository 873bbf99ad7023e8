// Tells the server what this device's guest has done, whoever plays now, and hears what it has kept.
#pragma once

#include "core/net/Attempts.h"
#include "server/DeviceIntroduction.h"
#include "server/SaveBooks.h"

class GuestSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> MERGED{"guestSaveMerged"}; // the server knew more

    GuestSynchronizer(GameServerTransport& transport, DeviceIntroduction& device, SaveBooks& books);

    // `rewrite` makes the server take ours as it is, `reset` makes it forget its own.
    void synchronize(std::function<void(bool success)> done, bool rewrite, bool reset);
    void synchronizeSoon(); // where there is news, together with that of the next seconds

private:
    void hearTime(const Json& data);
    void take(Json theirs, const std::vector<std::string>& told, bool isFinal);

    GameServerTransport& _transport;
    DeviceIntroduction& _device;
    SaveBooks& _books;
    bool _wasHeard = false; // in this run; the phone may have been put back from a backup
    CallId _timer = 0;
    Attempts _attempts{3};
    Listener _timeListener;
    Alive _alive;
};
