#include "match3/board/machinery/ReedController.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>

void ReedController::update() {
    using CellFeatureTypes::REED_FEATURE_ELEMENT;
    _canGrowNow = true;
    // A reed that the window has left behind has no place on the board.
    std::erase_if(_reeds, [this](const Watched& known) {
        return known.reed->isDestroyed() || !_fieldUtils.getCellByEntity(*known.reed);
    });
    if (_fieldUtils.calcCellFeatures(REED_FEATURE_ELEMENT) != static_cast<int>(_reeds.size()))
        for (const FeaturePtr& reed : _fieldUtils.getCellFeatures(REED_FEATURE_ELEMENT))
            if (std::ranges::count(_reeds, reed, &Watched::reed) == 0)
                _reeds.push_back(
                    {reed, reed->on(CellFeatureEvent::DESTROY_COMPLETE, [this] { _canGrowNow = false; })});
    _hasGenerators = _fieldUtils.hasGemsByType(GemTypes::REED_GENERATOR);
    _hasAnyReed = !_reeds.empty() || _hasGenerators;
}
