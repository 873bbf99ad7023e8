// When one kind of element may enter the board again: after so many turns, or when too few are there.
#pragma once

#include "match3/board/FieldEditorVO.h"

struct SpawnSetting {
    SpawnSetting(const SpawnRule& rule, int type)
        : type(type),
          period(rule.period),
          minimum(rule.min),
          maximum(rule.max),
          counter(rule.period) {}

    void countdown() { --counter; }
    void resetCounter() { counter = period; }

    int type;
    int period;
    int minimum;
    int maximum; // -1 for no limit
    int counter;
    int count = 0; // on the board, as last counted
    bool canSpawnDrop = false;
};
