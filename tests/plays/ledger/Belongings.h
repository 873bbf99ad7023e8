// What a save says its player has, as sums that can be compared and written by hand.
#pragma once

#include "platform/basics/Json.h"

#include <map>
#include <string>

using Sums = std::map<std::string, int>; // nobody has 0 of anything

Sums belongingsIn(const Json& save);
Sums difference(const Sums& before, const Sums& after);
// Makes its owner somebody in the middle of the game, who has some of everything, or who has nothing yet.
void makeVeteran(Json& save);
void makeNewcomer(Json& save);
inline constexpr int ALL_LIVES = 5;
std::string asText(const Sums& sums); // "coins -29, mirrors 1"
