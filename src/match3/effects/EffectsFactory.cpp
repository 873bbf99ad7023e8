/*
 * Fills the pools with the effects of one set, and equips each effect as it is handed out.
 */
#include "match3/effects/EffectsFactory.h"

#include "match3/effects/CollectItemAnimation.h"
#include "match3/effects/ColorSplash.h"
#include "match3/effects/ExplosionAnimations.h"
#include "match3/effects/FloatingScoreAnimation.h"

EffectsFactory::EffectsFactory(Set set, std::shared_ptr<const BoardArt> art) : _art(std::move(art)) {
    add<DropItemAnimation>();
    add<FlyItemToTransformAnimation>();
    add<ColorBombActivateAnimation>();
    add<HideItemAnimation>();
    if (set == Set::PLAIN) {
        // These two have the same ids as the first two of the larger set below, so a set takes one
        // pair or the other.
        add<SimpleCollectItemAnimation>();
        add<BaseLinearExplosionAnimation>();
        return;
    }
    add<CollectItemAnimation>();
    add<LinearExplosionAnimation>();
    add<ColorSplash>();
    add<SequenceSparks>();
    add<FloatingScoreAnimation>();
    add<ColorizeItemAnimation>();
    add<PainterBombActivateAnimation>();
}

std::shared_ptr<BaseAnimation> EffectsFactory::receiveAnimation(int type) {
    std::shared_ptr<BaseAnimation> effect = _pools.receive(type);
    if (effect) {
        effect->_type = type;
        effect->_art = _art;
        // A new seed at every use, drawn only when there is an effect. Pictures and seed come
        // after construction, so an effect cannot use them in its constructor.
        effect->_random = Random(_random.next());
    }
    return effect;
}
