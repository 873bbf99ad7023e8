// When one kind of element may enter the board again: after so many turns, or when too few are there.
#pragma once

#include "match3/board/level/FieldEditorVO.h"

struct SpawnSetting {
    static constexpr int NO_LIMIT = -1;

    SpawnSetting(const SpawnRule& rule, int type, int maximum)
        : type(type),
          period(rule.period),
          minimum(rule.min),
          maximum(maximum),
          counter(rule.period) {}

    void countdown() { --counter; }
    void resetCounter() { counter = period; }
    bool hasPeriodRunOut() const { return counter < 0 && period > 0; }
    bool isPeriodToSpawn() const {
        return count < minimum || (hasPeriodRunOut() && (count < maximum || maximum == NO_LIMIT));
    }

    int type;
    int period;
    int minimum;
    int maximum; // on the board at a time
    int counter;
    int count = 0; // on the board, as last counted
    bool canSpawnDrop = false;
};
