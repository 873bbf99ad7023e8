// What the game runs on, as the first lines of its log.
#pragma once

#include <string>

// Returns the same lines for a letter to support, with the player's id in them.
std::string logStartHeader();
