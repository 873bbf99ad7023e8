/*
 * Wraps one named puppet of a skeleton in a container that ignores touches and can remove itself.
 * The layer given to addTo() holds the effect, and the other play methods all go through play(),
 * chaining their next step onto its completion.
 */
#include "game/skills/SkillEffect.h"

std::shared_ptr<SkillEffect> SkillEffect::Source::addTo(Container& layer, const char* puppet,
                                                        Point place) const {
    auto effect = std::make_shared<SkillEffect>(*this, puppet);
    effect->setPosition(place);
    layer.add(effect);
    return effect;
}

SkillEffect::SkillEffect(const Source& source, const char* puppet)
    : _puppets(source.skeleton, source.atlas),
      _puppet(puppet) {
    add(_place);
    setTouchable(false);
    _puppets.initialize(source.pictures, _place);
}

void SkillEffect::changePuppet(const char* puppet) {
    _puppets.removeByName(std::exchange(_puppet, puppet));
}

void SkillEffect::play(const char* animation, std::function<void()> onComplete, double seconds) {
    _puppets.play(_puppet, animation ? animation : _puppet, std::move(onComplete), -1, -1, seconds);
}

void SkillEffect::playThenLoop(const char* first, const char* loop) {
    play(first, [this, loop] { _puppets.play(_puppet, loop, nullptr, 0); });
}

void SkillEffect::playLast(const char* animation, std::function<void()> onComplete) {
    play(animation, [this, onComplete = std::move(onComplete)] {
        // Leaving the layer may drop the last other reference, so self keeps the effect alive
        // until onComplete has run.
        const auto self = shared_from_this();
        removeFromParent(true);
        if (onComplete)
            onComplete();
    });
}
