/*
 * Keeps the reeds found by update() and later asks those same objects whether one is destroyed.
 */
#include "match3/board/machinery/ReedController.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>

void ReedController::update() {
    _isStarted = true;
    _reeds = _fieldUtils.getCellFeatures(CellFeatureTypes::REED_FEATURE_ELEMENT);
    _hasGenerators = _fieldUtils.hasGemsByType(GemTypes::REED_GENERATOR);
}

bool ReedController::canGrowNow() const {
    // Without reeds this is true too.
    return _isStarted && std::ranges::none_of(_reeds, &CellFeatureModel::isDestroyed);
}
