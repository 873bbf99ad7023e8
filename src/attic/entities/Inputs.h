// What the next entity of a type is made with. The factory fills the type's record, the new entity reads it,
// and the factory empties it again.
#pragma once

#include "match3/board/cells/DirectionType.h"

#include <vector>

namespace entities {

class CellModel;

using Directions = std::vector<int>;

struct InputIndexableEntity {
    virtual ~InputIndexableEntity() = default;
    virtual void empty() { index = 0; }

    int index = 0;
};

// Gems and ingredients need nothing but their index.
using InputGem = InputIndexableEntity;
using InputIngredient = InputIndexableEntity;

struct InputTimeBomb : InputIndexableEntity {
    void empty() override { *this = {}; }

    int countdown = 0;
};

struct InputShred : InputIndexableEntity {
    void empty() override { *this = {}; }

    int health = 0;
};

struct InputPlatform : InputIndexableEntity {
    void empty() override { *this = {}; }

    std::vector<std::shared_ptr<CellModel>> cells;
    int step = 0;
};

struct InputCell : InputIndexableEntity {
    void empty() override { *this = {}; }
    void setGravity(std::vector<Directions> ids) {
        gravity = std::move(ids);
        for (Directions& directions : gravity)
            for (int& direction : directions)
                direction = DirectionType::getType(direction);
    }

    CellPosition position;
    std::vector<Directions> gravity; // by the id of the GravityType
    bool spawning = false, collecting = false;
};

}
