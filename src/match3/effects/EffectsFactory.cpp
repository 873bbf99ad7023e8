#include "match3/effects/EffectsFactory.h"

#include "match3/effects/CollectItemAnimation.h"
#include "match3/effects/ColorSplash.h"
#include "match3/effects/ExplosionAnimations.h"
#include "match3/effects/FloatingScoreAnimation.h"
#include "match3/effects/TransformAnimations.h"

void EffectsFactory::setArt(std::shared_ptr<const BoardArt> art) {
    _art = std::move(art);
    _pools = std::make_unique<RecycleFactory<BaseAnimation>>();
    add<CollectItemAnimation>();
    add<DropItemAnimation>();
    add<LinearExplosionAnimation>();
    add<FlyItemToTransformAnimation>();
    add<ColorSplash>();
    add<SequenceSparks>();
    add<ColorBombActivateAnimation>();
    add<HideItemAnimation>();
    add<FloatingScoreAnimation>();
    add<SplashTransformAnimation>();
    add<SparksTransformAnimation>();
    add<ColorizeItemAnimation>();
    add<PainterBombActivateAnimation>();
}

std::shared_ptr<BaseAnimation> EffectsFactory::receiveAnimation(int type) {
    std::shared_ptr<BaseAnimation> effect = _pools->receive(type);
    if (effect) {
        effect->_type = type;
        effect->_art = _art;
        effect->_random = Random(_random.next());
    }
    return effect;
}
