// One attempt at a level, from the tap on Play until the map is back.
#pragma once

#include "server/SaveBook.h"

#include <optional>

// What the rest of the game hears of it, also when it is over.
struct LevelPlayedInfoVO {
    int level = 0;
    bool isWon = true;
    int levelType = 0;
    bool hasTutorial = false; // it began with a lesson
};

struct Attempt : LevelPlayedInfoVO {
    enum Stage : uint8_t {
        OVER,
        COMING, // Play was pressed, but the level can't be seen yet
        PLAYED, // also while the last gems of a won level fall
        LOST,   // given up: the player leaves the level, or tries again
    };

    Stage stage = OVER;
    std::optional<PlayerID> payer; // whose life it has cost
    bool isStrange = false; // another player has begun it, and whoever plays now could not: it brings nothing
    double loadingSince = 0; // the player wanted to start, repeat or leave it
};
