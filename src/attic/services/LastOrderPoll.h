// Asks the game server again and again whether a payment has arrived there.
#pragma once

#include "server/ServerConnection.h"

class SystemManager;

class LastOrderPoll {
public:
    static constexpr const char* LOG = "cashshopservice";
    static constexpr int MAX_COUNT_PAYMENT_CHECK = 10;

    explicit LastOrderPoll(SystemManager& systemManager);

    void checkComleteLastOrder(std::function<void(bool hasArrived)> done);

private:
    void ask();
    void answered(const ServerAnswer& answer);

    SystemManager& _systemManager;
    ServerConnection& _server;
    int64_t _paymentTime = 0; // of the last payment that the server knows
    int _counter = 0;
    std::function<void(bool)> _done;
    Listener _timeListener;
    Alive _polling;
};
