// What needs the network: it is done at once, or the player is told that there is none.
#pragma once

#include <functional>

void whenOnline(const std::function<void()>& callback);
