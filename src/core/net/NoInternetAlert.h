// Tells the player that a download needs the network: once, and only when it stays away for a moment.
#pragma once

#include "platform/phone/Phone.h"

class NoInternetAlert {
public:
    static Alert alert() {
        return {.title = "No internet connection for load updates", .text = "Need internet connection"};
    }

    void showSoon();
    void networkIsBack() { _waiting.reset(); }
    void allowAgain() { _wasShown = false; }

private:
    Alive _waiting; // for the network, since it went
    bool _wasShown = false;
};
