// A puppet that a hero's skill brings onto the board. It belongs to the layer that it stands on.
#pragma once

#include "framework/motion/SimpleAnimationComponentExt.h"
#include "platform/display/Container.h"

class SkillEffect : public Container {
public:
    // Where the puppets of one skill come from.
    struct Source {
        Pack pictures;
        const char *skeleton, *atlas;

        std::shared_ptr<SkillEffect> addTo(Container& layer, const char* puppet, Point place = {}) const;
    };

    SkillEffect(const Source& source, const char* puppet);

    void changePuppet(const char* puppet);
    // Without a name it plays the animation that is named like the puppet.
    void play(const char* animation = nullptr, std::function<void()> onComplete = nullptr,
              double seconds = -1);
    void playThenLoop(const char* first, const char* loop);
    // It is gone afterwards.
    void playLast(const char* animation = nullptr, std::function<void()> onComplete = nullptr);

private:
    std::shared_ptr<Container> _place = std::make_shared<Container>();
    SimpleAnimationComponentExt _puppets;
    const char* _puppet;
};
