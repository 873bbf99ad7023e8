// The sections that a save and the server's answers are made of.
#pragma once

#include "platform/basics/Json.h"

#include <string_view>

namespace saveSections {

inline constexpr const char *PROFILE = "profile", *USER_LEVELS = "user_levels",
                            *USER_BOOSTERS = "user_boosters", *HEROES = "heroes",
                            *COLOR_SKILLS = "color_skills", *RESOURCES = "resources",
                            *OPEN_CHESTS = "open_chests", *LIFE_RECOVER = "time_life_recover";
// What the map holds for every player.
inline constexpr const char *CHESTS = "chests", *BRANCHES = "branches";
// Switches: free help may be offered when the moves run out, and the starter pack was bought.
inline constexpr const char *PREFAIL_REQUEST = "prefail_request", *PREFAIL_VIDEO = "prefail_video",
                            *STARTER_PACK = "starter_pack";
inline constexpr const char* STORE_ORDERS = "store_orders"; // and presents: what the player has got once
inline constexpr const char* WHEEL_PRIZE = "wheel_prize";   // drawn and not taken yet
inline constexpr const char* BOSS_POWER = "boss_power";     // bought against a villain, by his level
inline constexpr const char* OWED_SPINS = "owed_spins";     // turns of the wheel that were paid for
// Deeds that the server may not know, in a save; those that it counts, in an answer that holds a save.
inline constexpr const char* ENTRIES = "entries";
// "1" in the save of a network's player while it holds what the server does not know yet.
inline constexpr const char* LOST_CONNECTION = "lost_connection";

// The latest moment that a save may hold, in more than a thousand years.
inline constexpr int64_t LAST_MOMENT = 100'000'000'000;

// Leaves out whatever is missing in truth (null) or of the wrong shape, with a line in the log that names it.
// Done once, where an answer arrives.
void refuseWrong(Json& data, std::string_view source);
// The same for the values of one profile, the player's or a friend's: an odd value refuses only itself.
void refuseWrongValues(Json& profile, std::string_view source);

// A section of the save as an object or list; made anew where it is missing or something else.
Json& object(Json& save, std::string_view key);
Json& list(Json& save, std::string_view key);

// Copies the sections that a save keeps of the server's answers. A profile may lack something, which stays.
void copyKept(const Json& from, Json& to);
void eraseKept(Json& data);

// Records {level, score, stars}: each level once, with its better score.
void addLevels(Json& levels, const Json& others);
// Takes away those that `known` holds with a score as good.
void removeKnown(Json& levels, const Json& known);

// The list of one such record, from the parameters of "level/end".
Json winOf(const Json& levelEnd);
// The save has them, and the level after them is open.
void addWins(Json& save, const Json& levels);
// The level of the main map that is open once this one is won; 0 beside the main map.
constexpr int levelAfter(int level) {
    constexpr int FIRST_BRANCH_LEVEL = 10000;
    return level < FIRST_BRANCH_LEVEL ? level + 1 : 0;
}

}
