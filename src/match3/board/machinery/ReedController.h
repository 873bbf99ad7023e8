// Knows the board's reeds, and whether they may spread this turn.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"

#include <vector>

class FieldUtils;

class ReedController {
public:
    explicit ReedController(FieldUtils& fieldUtils) : _fieldUtils(fieldUtils) {}

    // Looks for new reeds at the start of each turn, and allows growth again.
    void update();
    // True until a reed is destroyed.
    bool canGrowNow() const { return _canGrowNow; }
    bool hasGenerators() const { return _hasGenerators; }
    bool hasAnyReed() const { return _hasAnyReed; }

private:
    struct Watched {
        FeaturePtr reed;
        Listener destroyed;
    };

    FieldUtils& _fieldUtils;
    std::vector<Watched> _reeds;
    bool _canGrowNow = false;
    bool _hasGenerators = false;
    bool _hasAnyReed = false;
};
