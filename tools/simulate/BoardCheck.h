// What holds on every board that waits for a move.
#pragma once

#include "match3/turn/LevelPlay.h"

#include <string>

// The first rule that the board breaks, in words; empty when there is none.
std::string findBrokenRule(LevelPlay& play);
