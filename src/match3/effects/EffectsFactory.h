// Hands out the board's effects. One whose last holder lets go of it is emptied and used again.
#pragma once

#include "core/types/RecycleFactory.h"
#include "match3/art/BoardArt.h"
#include "match3/effects/AnimationType.h"
#include "match3/effects/BaseAnimation.h"

class EffectsFactory {
public:
    // The plain set has six effects. The theatre has two of its own instead, and more.
    enum class Set { PLAIN, THEATRE };

    // Each board has its own, since effects keep its pictures between their uses.
    explicit EffectsFactory(Set set = Set::THEATRE, std::shared_ptr<const BoardArt> art = nullptr);

    template <class Effect> void add() { _pools.registerProductConstructor<Effect>(Effect::TYPE); }
    // None for a type that has no effect.
    std::shared_ptr<BaseAnimation> receiveAnimation(int type);
    // `Effect::TYPE` is the id that it is registered under. None where this set has another class there.
    template <class Effect> std::shared_ptr<Effect> receiveAnimation() {
        return std::dynamic_pointer_cast<Effect>(receiveAnimation(Effect::TYPE));
    }

private:
    RecycleFactory<BaseAnimation> _pools;
    std::shared_ptr<const BoardArt> _art;
    Random _random;
};
