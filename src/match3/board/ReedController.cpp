/*
 * Follows the reeds on the board through their destroy events and works out whether reeds may grow
 * now.
 */
#include "match3/board/ReedController.h"

#include "match3/board/FieldUtils.h"

void ReedController::update() {
    _canGrowNow = true;
    // An equal count keeps the list and its listeners; a different one rebuilds both.
    if (_reeds.size() != static_cast<size_t>(_fieldUtils.calcCellFeatures(CellFeatureTypes::REED_FEATURE_ELEMENT))) {
        _reeds.clear();
        for (const FeaturePtr& reed : _fieldUtils.getCellFeatures(CellFeatureTypes::REED_FEATURE_ELEMENT))
            _reeds.emplace_back(reed, reed->on(CellFeatureEvent::DESTROY_COMPLETE, [this](CellFeatureModel* gone) {
                // A reed lost after this update forbids growth until the next update allows it
                // again.
                _canGrowNow = false;
                std::erase_if(_reeds, [&](const auto& known) { return known.first.get() == gone; });
            }));
    }
    _hasGenerators = _fieldUtils.hasGemsByType(GemTypes::REED_GENERATOR);
    _hasAnyReed = !_reeds.empty() || _hasGenerators;
}
