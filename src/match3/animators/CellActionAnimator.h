// The base of what happens in one cell: it shows the points that were won there, and a splash where a bomb
// hit.
#pragma once

#include "match3/animators/FieldActionAnimator.h"

class CellActionAnimator : public FieldActionAnimator {
protected:
    void createAnimations() override;

    // What the action is about: a gem, or a cell feature.
    const FieldEntity& entity() const;
    GemPtr gem() const { return action().cell.gem; }
    std::shared_ptr<GemView> gemView() const;
    Point getCellCenterPoint() const {
        return view().getCellCenterPoint({entity().row(), entity().column()});
    }

    // Puts an effect over the gems, and plays it with the animator. A set without it shows nothing.
    template <class Effect, class... Arguments>
    std::shared_ptr<Effect> showEffect(Point place, Arguments&&... arguments) {
        const auto effect = effects().receiveAnimation<Effect>();
        if (!effect)
            return nullptr;
        effect->init(std::forward<Arguments>(arguments)...);
        effect->setPosition(place);
        view().gemsEffectsLayer().add(effect);
        registerAnimation(effect);
        return effect;
    }
};
