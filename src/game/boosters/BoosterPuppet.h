// A booster as the player sees it, in front of the board: the bow or the mirror under the finger, the lamp
// over its button.
#pragma once

#include "game/boosters/AbstractBoosterCommand.h"
#include "platform/motion/Skeleton.h"

class BoosterPuppet {
public:
    explicit BoosterPuppet(const PlayStage& stage, const char* name, float scale = 1);
    ~BoosterPuppet(); // takes it away

    void play(const char* animation); // goes on where it plays already
    void moveTo(Point global);
    Point place() const { return _display->position(); }
    Bone* bone(const char* name) const { return _armature ? _armature->bone(name) : nullptr; }
    void fadeOut(); // it stays until it can't be seen any more

    const std::shared_ptr<Container>& display() const { return _display; }

private:
    std::shared_ptr<Armature> _armature; // none where the packs lack it
    std::shared_ptr<Container> _display = std::make_shared<Container>();
};
