// Once in each run the shared server hears of the device, whoever plays, and tells what the store's products
// bring beside their coins.
#pragma once

#include "core/net/Attempts.h"
#include "server/GameServerTransport.h"

class DeviceIntroduction : public EventDispatcher {
public:
    // {"coins_pack_135": [{"type", "count", "id"}]}
    static constexpr Event<Json> REAL_PACK_BONUS{"real_pack_bonus"};
    static constexpr Event<Json> ANSWERED{"deviceIntroduced"}; // all that the server has told

    explicit DeviceIntroduction(GameServerTransport& transport) : _transport(transport) {}

    void introduce(); // unless that is done; again until the server has answered

private:
    GameServerTransport& _transport;
    enum class State { NONE, ON_ITS_WAY, DONE } _state = State::NONE;
    Attempts _attempts{10};
};
