// Keeps track of the tracery parts that are left on a board. No board makes one yet.
#pragma once

#include "match3/board/FieldUtils.h"

#include <utility>
#include <vector>

class TraceryController {
public:
    explicit TraceryController(FieldUtils& fieldUtils) : _fieldUtils(fieldUtils) {}

    void update() {
        _features.clear();
        for (const FeaturePtr& feature : _fieldUtils.getCellFeatures(CellFeatureTypes::TRACERY))
            _features.emplace_back(
                feature, feature->on(CellFeatureEvent::DESTROY_COMPLETE, [this](CellFeatureModel* gone) {
                    std::erase_if(_features, [&](const auto& known) { return known.first.get() == gone; });
                }));
    }
    int count() const { return static_cast<int>(_features.size()); }

private:
    FieldUtils& _fieldUtils;
    std::vector<std::pair<FeaturePtr, Listener>> _features;
};
