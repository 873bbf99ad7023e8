// What the game remembers of how its assets came: the first copy, and whether the later lands are still to
// come.
#pragma once

#include "platform/machine/Machine.h"

inline ValueGroup& loadingInfo() {
    return Machine::current().store.group("loadingInfo");
}
