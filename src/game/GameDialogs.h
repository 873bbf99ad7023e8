// What the screens and dialogs are shown with that stand around a level.
#pragma once

#include "hud/MapScreens.h"

struct LeaveLevel {}; // asks whether to give up the running level

// No moves are left: more can be had.
struct OutOfMoves {
    int level = 0;
    const char* offer = ""; // an item of the shop
};

struct Defeat {
    int level = 0;
    bool isBoss = false;
    bool isOverCombination = false; // no move was possible any more
};

struct Victory {
    int level = 0;
    int points = 0;
    int stars = 0;
    bool isBoss = false;
};
