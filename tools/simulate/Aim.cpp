#include "Aim.h"

#include <algorithm>
#include <iterator>

// What the careless player should win of a land's first and last level, and of its villain's.
struct LandAim {
    int first, last, villain;
};
static constexpr LandAim LANDS[] = {{90, 55, 45}, {60, 35, 30}, {45, 25, 20}};
static constexpr int LEVELS_OF_LAND = 15;
static constexpr int LESSONS = 5; // the first levels, which everybody wins

// A secret path is as hard as the level at its door.
static constexpr int DOORS[] = {6, 21, 43};
static constexpr int PATH = 10000; // its levels count from 10001, 20001 and so on

static int aimOfCareless(int level) {
    if (level > PATH)
        level = DOORS[std::min(level / PATH, static_cast<int>(std::size(DOORS))) - 1];
    if (level <= LESSONS)
        return 95;
    const int land = std::min((level - 1) / LEVELS_OF_LAND, static_cast<int>(std::size(LANDS)) - 1);
    const int place = (level - 1) % LEVELS_OF_LAND;
    const LandAim& aim = LANDS[land];
    if (place == LEVELS_OF_LAND - 1)
        return aim.villain;
    const int first = land == 0 ? LESSONS : 0;
    return aim.first + (aim.last - aim.first) * (place - first) / (LEVELS_OF_LAND - 2 - first);
}

std::string describeAim(int level, Player player, int wins, int threeStars) {
    constexpr int FAR = 10;
    constexpr int CLEVER_WINS = 75, FEWEST_STARS = 25, MOST_STARS = 50;
    const auto isBetween = [](int value, int least, int most) { return value >= least && value <= most; };
    if (player == Player::CARELESS) {
        const int aim = aimOfCareless(level);
        const bool isLesson = aim > LANDS[0].first;
        return isBetween(wins, aim - FAR, isLesson ? 100 : aim + FAR)
                   ? ""
                   : "careless players should win " + std::to_string(aim) + "%  ";
    }
    if (wins < CLEVER_WINS)
        return "clever players should win " + std::to_string(CLEVER_WINS) + "%  ";
    if (level > LESSONS && !isBetween(threeStars, FEWEST_STARS, MOST_STARS))
        return "three stars are for " + std::to_string(FEWEST_STARS) + " to " + std::to_string(MOST_STARS) +
               "% of the clever wins  ";
    return "";
}
