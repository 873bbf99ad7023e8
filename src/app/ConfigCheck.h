// Whether the game can start with a configuration. A wrong one must never replace the last good one.
#pragma once

#include "platform/basics/Json.h"

// One line that says what is wrong; empty where nothing is.
std::string findConfigProblem(const Json& config);
