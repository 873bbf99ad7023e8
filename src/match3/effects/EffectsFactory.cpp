#include "match3/effects/EffectsFactory.h"

#include "match3/effects/ColorSplash.h"

EffectsFactory::EffectsFactory(std::shared_ptr<const BoardArt> art) : _art(std::move(art)) {
    registerProductConstructor<ColorSplash>(ColorSplash::TYPE);
}
