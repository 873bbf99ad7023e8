/*
 * Adds effects at the centre of the action's cell: a splash with sparks where the parent action's
 * type lies between ACTIVATE_H_BOMB and ACTIVATE_COLOR_BOMB, and a floating score where the points
 * are not zero.
 */
#include "match3/animators/CellActionAnimator.h"

#include "match3/effects/ColorSplash.h"
#include "match3/effects/ExplosionAnimations.h"
#include "match3/effects/FloatingScoreAnimation.h"

void CellActionAnimator::createAnimations() {
    using namespace FieldActionType;
    static constexpr float CELL = BoardArt::CELL;
    const Point place = getCellCenterPoint();
    if (superAction() && superAction()->actionType >= ACTIVATE_H_BOMB &&
        superAction()->actionType <= ACTIVATE_COLOR_BOMB) {
        showEffect<ColorSplash>(place, entity().type(), CELL, 3.5f * CELL, 0.5);
        showEffect<SequenceSparks>(place, CELL);
    }
    if (action().points != 0)
        showEffect<FloatingScoreAnimation>(place, action().points, CELL, 1);
}

const FieldEntity& CellActionAnimator::entity() const {
    // The gem goes first; a feature is used only where there is no gem, and then it must exist.
    if (action().cell.gem)
        return *action().cell.gem;
    return *action().cell.cellFeature;
}

std::shared_ptr<GemView> CellActionAnimator::gemView() const {
    return gem() ? view().getEntityViewByModel(*gem()) : nullptr;
}
