// Writes to the console of the page around a browser build. On a phone nothing happens.
#pragma once

#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace ConsoleLog {

template <class... Values> void log(const Values&... values) {
    Machine::current().page.call("console.log", Json::array({values...}));
}

}
