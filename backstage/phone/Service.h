// What the phone's services have in common: they answer a little later, and a test can spoil them.
#pragma once

#include "backstage/Traffic.h"
#include "platform/basics/Event.h"

namespace backstage {

class Service {
protected:
    explicit Service(Traffic& traffic) : _traffic(traffic) {}

    // Notes the call, and runs `answer` soon, late or never. It is told NONE, FAILING, CANCELLED or NONSENSE;
    // without a network everything fails.
    void answerLater(const std::string& name, Json values, std::function<void(Fault::Kind)> answer,
                     double usualSeconds = 0.05);

    Traffic& _traffic;

private:
    Alive _alive;
};

}
