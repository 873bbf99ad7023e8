// How hard the levels of the map should be, for each of the two players. docs/levels.md shows the same
// numbers.
#pragma once

#include "Player.h"

#include <string>

// Says what is far from its aim, or nothing. Both shares are percents: of the games that were won, and of the
// wins that brought three stars.
std::string describeAim(int level, Player player, int wins, int threeStars);
