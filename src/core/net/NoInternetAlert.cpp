#include "core/net/NoInternetAlert.h"

#include "platform/machine/Machine.h"

void NoInternetAlert::showSoon() {
    constexpr double SECONDS = 2;
    Machine& machine = Machine::current();
    if (_wasShown || !machine.phone.supportsAlerts())
        return;
    _isMissed = true;
    machine.clock.call(SECONDS, [this, &machine] {
        if (_isMissed && !std::exchange(_wasShown, true))
            machine.phone.alert(alert());
    });
}
