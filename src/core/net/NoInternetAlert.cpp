/*
 * Puts the alert on a two-second timer that `_waiting` can call off.
 */
#include "core/net/NoInternetAlert.h"

#include "platform/machine/Machine.h"

void NoInternetAlert::showSoon() {
    constexpr double SECONDS = 2;
    Machine& machine = Machine::current();
    if (_wasShown || !machine.phone.supportsAlerts())
        return;
    machine.clock.call(SECONDS, _waiting.guard([this, &machine] {
        // Several timers may run; the first sets the flag.
        if (!std::exchange(_wasShown, true))
            machine.phone.alert(alert());
    }));
}
