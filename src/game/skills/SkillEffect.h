// A puppet that a hero's skill brings onto the board. It belongs to the layer that it stands on.
#pragma once

#include "framework/motion/SimpleAnimationComponentExt.h"
#include "platform/display/Container.h"

class SkillEffect : public Container {
public:
    // All puppets of one skeleton can play in it, one after the other.
    SkillEffect(const Pack& pack, const char* skeleton, const char* atlas);

    void play(const char* puppet, const char* animation, std::function<void()> onComplete = nullptr);
    // And is gone afterwards.
    void playLast(const char* puppet, const char* animation, std::function<void()> onComplete = nullptr);

private:
    std::shared_ptr<Container> _place = std::make_shared<Container>();
    SimpleAnimationComponentExt _puppets;
};
