// What an entity was like at one moment.
#pragma once

#include "attic/entities/Pooled.h"
#include "attic/entities/Types.h"

namespace entities {

struct IModelSnapshot {
    virtual ~IModelSnapshot() = default;
    virtual void dispose() = 0; // clears its fields
};

struct GemFacts {
    Record<GemType> type;
};

struct TimeBombFacts {
    Record<TimeBombType> type;
    int countdown = 0;
};

// Neighbours are held weakly, so a snapshot doesn't keep cells alive.
struct CellFacts {
    Record<CellType> type;
    CellPosition position;
    bool spawning = false, collecting = false;
    Directions gravityIn, gravityOut;
    std::vector<std::weak_ptr<CellModel>> prevCellsByGravity, nextCellsByGravity;
};

template <class Facts> struct Snapshot : IModelSnapshot, Facts, Pooled<Snapshot<Facts>> {
    // Assigns the facts alone, so the pool's in-use flag in the other base is untouched.
    void initialize(Facts facts) { static_cast<Facts&>(*this) = std::move(facts); }
    // Default facts replace the old ones, so a snapshot waiting in the pool holds on to no type
    // record.
    void dispose() override { initialize({}); }
};

using GemSnapshot = Snapshot<GemFacts>;
using TimeBombSnapshot = Snapshot<TimeBombFacts>;
using CellSnapshot = Snapshot<CellFacts>;

}
