// Knows the board's reeds, and whether they may spread this turn.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"

#include <utility>
#include <vector>

class FieldUtils;

class ReedController {
public:
    explicit ReedController(FieldUtils& fieldUtils) : _fieldUtils(fieldUtils) {}

    // At the start of each turn.
    void update();
    // True until a reed is destroyed.
    bool canGrowNow() const { return _canGrowNow; }
    bool hasGenerators() const { return _hasGenerators; }
    bool hasAnyReed() const { return _hasAnyReed; }

private:
    FieldUtils& _fieldUtils;
    std::vector<std::pair<FeaturePtr, Listener>> _reeds;
    bool _canGrowNow = false;
    bool _hasGenerators = false;
    bool _hasAnyReed = false;
};
