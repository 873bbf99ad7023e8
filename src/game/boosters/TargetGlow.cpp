/*
 * Lights up the views of gems and remembers them, so that clear can stop just those animations
 * later.
 */
#include "game/boosters/TargetGlow.h"

void TargetGlow::add(const TQGameFieldView* field, const CellModel& cell, GemGlow glow) {
    // A cell without a gem, or a gem without a view, is skipped and not remembered.
    const auto view = field && cell.gem() ? field->getEntityViewByModel(*cell.gem()) : nullptr;
    if (!view)
        return;
    view->animate(std::move(glow));
    _gems.push_back(view);
}

void TargetGlow::addRocking(const TQGameFieldView* field, const CellModel& cell, double delay) {
    const int type = cell.gem() ? cell.gem()->type() : GemTypes::HAS_NO_GEM_TYPE;
    const bool isStill =
        type == GemTypes::PATCH || type == GemTypes::REED_GENERATOR || cell.hasBlockMatchFeature();
    GemGlow glow;
    if (!isStill)
        glow.rocking = {.delay = delay, .repeatCount = std::numeric_limits<int>::max(), .fps = 15};
    add(field, cell, std::move(glow));
}

void TargetGlow::clear() {
    // The list is emptied before the loop, so a second call finds nothing to stop.
    for (const auto& view : std::exchange(_gems, {}))
        view->stopAnimation();
}
