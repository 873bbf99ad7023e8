// A hero or a villain on the game screen: the body does one thing at a time and then rests again, and the
// faces on it go along.
#pragma once

#include "platform/motion/Skeleton.h"
#include "resource/AssetManagerExt.h"

class CharacterAnimation : public EventDispatcher {
public:
    static constexpr Event<> ANIMATION_COMPLETE{"ANIMATION_COMPLETE"}; // before it rests

    enum class Mood { IDLE, ATTACK, HAPPY, UPSET, ULT, DAMAGE };

    // A hero by name, and the pack that holds that hero's puppet.
    static std::string heroAsset(const std::string& name);
    static std::unique_ptr<CharacterAnimation> hero(const std::string& name, const Pack& pack);
    // A villain, by the number of its skin; none where the packs lack it.
    static std::unique_ptr<CharacterAnimation> boss(int skin, const Pack& pack);
    static std::string bossAsset(int skin) { return "AnimBoss_" + std::to_string(skin); }
    ~CharacterAnimation();

    // As large as fits into the place, with the feet on its lower edge.
    void standIn(Container& parent, const Rect& place);
    void play(Mood mood);
    bool isIdle() const { return _mood == Mood::IDLE; }
    const std::shared_ptr<Container>& display() const { return _puppet->display(); }

private:
    explicit CharacterAnimation(std::shared_ptr<Armature> puppet);

    std::shared_ptr<Armature> _puppet;
    Mood _mood = Mood::IDLE;
    Listener _complete;
};
