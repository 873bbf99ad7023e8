#include "game/skills/SkillEffect.h"

SkillEffect::SkillEffect(const Pack& pack, const char* skeleton, const char* atlas)
    : _puppets(skeleton, atlas) {
    add(_place);
    setTouchable(false);
    _puppets.initialize(pack, _place);
}

void SkillEffect::play(const char* puppet, const char* animation, std::function<void()> onComplete) {
    _puppets.play(puppet, animation, std::move(onComplete));
}

void SkillEffect::playLast(const char* puppet, const char* animation, std::function<void()> onComplete) {
    _puppets.play(puppet, animation, [this, onComplete = std::move(onComplete)] {
        const auto self = shared_from_this();
        removeFromParent(true);
        if (onComplete)
            onComplete();
    });
}
