/*
 * Passes a phone call to the traffic, turns the fault it gets back into one of the few outcomes
 * callers know, and sets the clock for the answer.
 */
#include "backstage/phone/Service.h"

#include "platform/machine/Machine.h"

namespace backstage {

void Service::answerLater(const std::string& name, Json values, std::function<void(Fault::Kind)> answer,
                          double usualSeconds) {
    const Fault fault = _traffic.pass(name, std::move(values));
    if (fault.kind == Fault::SILENT)
        return;
    Fault::Kind outcome = fault.kind == Fault::SLOW ? Fault::NONE : fault.kind;
    // The network counts as it is at the call, not when the answer comes. A slow call without a
    // network fails too, after `fault.seconds`.
    if (outcome == Fault::GONE || outcome == Fault::LOST || !Machine::current().network.reachable())
        outcome = Fault::FAILING;
    Machine::current().clock.call(fault.kind == Fault::SLOW ? fault.seconds : usualSeconds,
                                  _alive.guard([answer = std::move(answer), outcome] { answer(outcome); }));
}

}
