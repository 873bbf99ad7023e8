#include "game/boosters/TargetGlow.h"

void TargetGlow::add(const TQGameFieldView* field, const CellModel& cell, GemAnimation glow) {
    const auto view = field && cell.gem() ? field->getEntityViewByModel(*cell.gem()) : nullptr;
    if (!view)
        return;
    glow.kind = GemAnimation::GLOW;
    view->animate(std::move(glow));
    _gems.push_back(view);
}

void TargetGlow::addRocking(const TQGameFieldView* field, const CellModel& cell, double delay) {
    const int type = cell.gem() ? cell.gem()->type() : GemTypes::HAS_NO_GEM_TYPE;
    GemAnimation glow;
    glow.delay = delay;
    glow.repeatCount = std::numeric_limits<int>::max();
    glow.hasIdleChild = type != GemTypes::PATCH && type != GemTypes::REED_GENERATOR &&
                        !cell.getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT);
    add(field, cell, std::move(glow));
}

void TargetGlow::clear() {
    for (const auto& view : std::exchange(_gems, {}))
        view->stopAnimation();
}
