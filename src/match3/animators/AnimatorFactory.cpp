#include "match3/animators/AnimatorFactory.h"

using namespace FieldActionType;

// The gem goes.
class DropFieldElementAnimator : public FieldActionAnimator {
    FieldEntityView* waitsFor() override { return view().getEntityViewByModel(*action().cell.gem).get(); }
    void createAnimations() override {
        if (const auto gem = view().pullOutEntity(*action().cell.gem))
            gem->removeFromParent(true);
    }
    double releaseTime() const override { return 0.1; }
};

// A new special gem takes the place of those that made it.
class ReplaceFieldElementAnimator : public FieldActionAnimator {
    void createAnimations() override {
        action().cell.cell->setGem(action().replacerGem);
        view().addEntity(action().replacerGem);
    }
};

AnimatorFactory::AnimatorFactory() {
    for (const int type :
         {MATCH, MATCH_TRANSFORM, DOWNGRADE_FIELD_ELEMENT, DOWNGRADE_CELL_FEATURE,
          COLLECT_FIELD_ELEMENT_GRADATION, DROP_FIELD_ELEMENT_GRADATION, COLLECT_CELL_FEATURE,
          DROP_CELL_FEATURE, ACTIVATE_H_BOMB, ACTIVATE_V_BOMB, ACTIVATE_CROSS_BOMB, ACTIVATE_X_CROSS_BOMB,
          ACTIVATE_AROUND_BOMB, ACTIVATE_BIG_AROUND_BOMB, ACTIVATE_COLOR_BOMB, ACTIVATE_PAINTER_BOMB,
          COLORIZE_FIELD_ELEMENT})
        registerProductConstructor<FieldActionAnimator>(type);
    for (const int type : {COLLECT_FIELD_ELEMENT, DROP_FIELD_ELEMENT, HIDE_FIELD_ELEMENT})
        registerProductConstructor<DropFieldElementAnimator>(type);
    registerProductConstructor<ReplaceFieldElementAnimator>(REPLACE_FIELD_ELEMENT);
}
