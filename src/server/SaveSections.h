// The sections that a save and the server's answers are made of.
#pragma once

#include "platform/basics/Json.h"

#include <string_view>

namespace saveSections {

inline constexpr const char *PROFILE = "profile", *USER_LEVELS = "user_levels";
// Won and paid for, and not yet known to the server.
inline constexpr const char *UNSENT_LEVELS = "unsent_levels", *UNSENT_COINS = "unsent_coins";

// Leaves out each section of the wrong shape, with a line in the log that names it. Done once, where an
// answer arrives.
void refuseWrong(Json& data, std::string_view source);

// A section of the save as an object or list; made anew where it is missing or something else.
Json& object(Json& save, std::string_view key);
Json& list(Json& save, std::string_view key);

// The next life comes in so many seconds; 0: none is awaited. The save remembers the moment.
void setNextLife(Json& save, int seconds);
int64_t nextLife(const Json& save);

// Records {level, score, stars}: each level once, with its better score.
void addLevels(Json& levels, const Json& others);
// Takes away those that `known` holds with a score as good.
void removeKnown(Json& levels, const Json& known);

// The level of the main map that is open once this one is won; 0 beside the main map.
constexpr int levelAfter(int level) {
    constexpr int FIRST_BRANCH_LEVEL = 10000;
    return level < FIRST_BRANCH_LEVEL ? level + 1 : 0;
}

// One save of two that went different ways: that of whoever came further, with the wins of both.
Json merged(const Json& ours, const Json& theirs);

}
