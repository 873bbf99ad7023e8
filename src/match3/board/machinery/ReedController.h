// Knows the board's reeds, and whether they may spread this turn.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"

#include <vector>

class FieldUtils;

class ReedController {
public:
    explicit ReedController(const FieldUtils& fieldUtils) : _fieldUtils(fieldUtils) {}

    // Looks for the reeds that stand at the start of a turn.
    void update();
    // From the first turn on, until one of them is destroyed.
    bool canGrowNow() const;
    bool hasGenerators() const { return _hasGenerators; }
    bool hasAnyReed() const { return !_reeds.empty() || _hasGenerators; }

private:
    const FieldUtils& _fieldUtils;
    std::vector<FeaturePtr> _reeds;
    bool _isStarted = false;
    bool _hasGenerators = false;
};
