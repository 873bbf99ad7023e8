/*
 * Changes the network in two steps: changeNetwork marks a login as busy and leaves the outcome to
 * the clock, and that call, or giveUp before it, dispatches the event.
 */
#include "services/SocialManager.h"

#include "core/Device.h"
#include "core/Log.h"
#include "platform/machine/Machine.h"

bool SocialManager::changeNetwork(const std::string& network) {
    if (_isBusy || network == _network)
        return false;
    _isBusy = true;
    Machine::current().clock.call(0, _alive.guard([this, network] {
        // Cleared before the event goes out, so a listener can ask for another network at once.
        _isBusy = false;
        // A guest needs no login, and no other network can be reached from this device.
        if (network == SocialNetwork::NO)
            return connected(network, "");
        Log::warn(LOG, "this network is not there:", network);
        dispatch(NOT_INITIALIZED);
    }));
    return true;
}

void SocialManager::connected(const std::string& network, const std::string& userID) {
    _network = network;
    _userID = userID;
    dispatch(INITIALIZED);
}

void SocialManager::giveUp() {
    if (!std::exchange(_isBusy, false))
        return;
    // Drops the call that changeNetwork left on the clock, which would otherwise send a second
    // event.
    _alive.reset();
    dispatch(NOT_INITIALIZED);
}
