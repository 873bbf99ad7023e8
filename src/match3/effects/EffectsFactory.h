// Hands out the board's effects. One whose last holder lets go of it is emptied and used again.
#pragma once

#include "core/types/RecycleFactory.h"
#include "match3/art/BoardArt.h"
#include "match3/effects/AnimationType.h"
#include "match3/effects/BaseAnimation.h"

class EffectsFactory : public std::enable_shared_from_this<EffectsFactory> {
public:
    // The plain set has eight effects. The theatre's replaces two of them and adds its own.
    enum class Set { PLAIN, THEATRE };

    explicit EffectsFactory(Set set = Set::THEATRE);

    // The pictures of the board that it serves now, or none. Effects keep pictures between their uses, so
    // those that were made for the board before are let go of.
    void setArt(std::shared_ptr<const BoardArt> art);

    // None for a type that has no effect.
    std::shared_ptr<BaseAnimation> receiveAnimation(int type);
    // `Effect::TYPE` is the id that it is registered under, and it must be the class that this set has there.
    template <class Effect> std::shared_ptr<Effect> receiveAnimation() {
        return std::static_pointer_cast<Effect>(receiveAnimation(Effect::TYPE));
    }

private:
    template <class Effect> void add() { _constructors.registerProductConstructor<Effect>(Effect::TYPE); }

    AbstractFactory<BaseAnimation> _constructors;
    std::unique_ptr<RecycleFactory<BaseAnimation>> _pools;
    std::shared_ptr<const BoardArt> _art;
    Random _random;
};
