#include "match3/board/machinery/ReedController.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>

void ReedController::update() {
    _canGrowNow = true;
    const auto reeds = _fieldUtils.getCellFeatures(CellFeatureTypes::REED_FEATURE_ELEMENT);
    if (!std::ranges::equal(reeds, _reeds, {}, {}, &std::pair<FeaturePtr, Listener>::first)) {
        _reeds.clear();
        for (const FeaturePtr& reed : reeds)
            _reeds.emplace_back(
                reed, reed->on(CellFeatureEvent::DESTROY_COMPLETE, [this](CellFeatureModel* gone) {
                    _canGrowNow = false;
                    std::erase_if(_reeds, [&](const auto& known) { return known.first.get() == gone; });
                }));
    }
    _hasGenerators = _fieldUtils.hasGemsByType(GemTypes::REED_GENERATOR);
    _hasAnyReed = !_reeds.empty() || _hasGenerators;
}
