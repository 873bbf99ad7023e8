// Tells friends of a success, from the dialog that celebrates it.
#pragma once

#include "platform/basics/Json.h"

#include <functional>
#include <string>

namespace Sharing {

// Calls back if the player's network can be reached. Otherwise the player is told that it can't.
void whenReachable(const std::function<void()>& callback);
// A posting by its name, with the values that its words need. `whenPosted` is a line for the log.
void post(const std::string& key, const Json& values, const char* whenPosted = nullptr);

}
