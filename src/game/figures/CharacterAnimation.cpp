/*
 * Turns a mood into moves of a skeleton puppet's body and of the faces that hang on its bones. The
 * factories give null when no puppet could be made, so callers must test the result. A new figure
 * starts at rest; play() looks up the body's move, records the mood and passes it on to the faces.
 * The end of a move comes back through COMPLETE, which tells the listeners and then plays IDLE.
 */
#include "game/figures/CharacterAnimation.h"

#include "framework/layouts/VisibleBounds.h"
#include "framework/motion/Puppet.h"
#include "heroes/HeroLook.h"

namespace {

// What each face does in the moods idle, attack, happy, upset and ult; nothing where it goes on as before.
constexpr struct {
    const char* bone;
    const char* moves[5];
} FACES[] = {
    {"anim_cat_head", {"mouth", "angry", "happy", "upset", "angry"}},
    {"anim_redhat_head",
     {"anim_redhat_head_blinking", "anim_redhat_head_attack", "anim_redhat_head_smile",
      "anim_redhat_head_upset", "anim_redhat_head_attack"}},
    {"anim_pigthree_head", {"mouth", "mouth", "happy", "sad", "mouth"}},
    {"anim_pigtwo_body", {"blinking", nullptr, "blinking", "upset", nullptr}},
    {"pigone_head", {"blink", "mouth", "mouth", "upset", "mouth"}},
};

const char* bodyMove(const Armature& puppet, CharacterAnimation::Mood mood) {
    using Mood = CharacterAnimation::Mood;
    switch (mood) {
    case Mood::IDLE:
        return "idle";
    case Mood::HAPPY:
        return "happy";
    case Mood::UPSET:
        return "upset";
    case Mood::ULT:
        return puppet.hasAnimation("attack_ult") ? "attack_ult" : "attack";
    case Mood::DAMAGE: // some skeletons misspell it
        return puppet.hasAnimation("damage") ? "damage" : "demage";
    case Mood::ATTACK:
        break;
    }
    return "attack";
}

}

static std::string numberOf(const std::string& hero) {
    return HeroLook::of(HeroTypes::getId(hero)).puppet;
}

std::string CharacterAnimation::heroAsset(const std::string& name) {
    return "AnimPersAndSkill_" + numberOf(name);
}

std::unique_ptr<CharacterAnimation> CharacterAnimation::hero(const std::string& name, const Pack& pack) {
    auto puppet = makePuppet(*pack, heroAsset(name), "AnimPers_" + numberOf(name));
    // make_unique cannot reach the private constructor.
    return std::unique_ptr<CharacterAnimation>(puppet ? new CharacterAnimation(std::move(puppet)) : nullptr);
}

std::unique_ptr<CharacterAnimation> CharacterAnimation::boss(int skin, const Pack& pack) {
    auto puppet = pack->getTextureAtlas(bossAsset(skin)) ? makePuppet(*pack, bossAsset(skin), bossAsset(skin))
                                                         : nullptr;
    return std::unique_ptr<CharacterAnimation>(puppet ? new CharacterAnimation(std::move(puppet)) : nullptr);
}

CharacterAnimation::CharacterAnimation(std::shared_ptr<Armature> puppet) : _puppet(std::move(puppet)) {
    _complete = _puppet->on(Armature::COMPLETE, [this] {
        dispatch(ANIMATION_COMPLETE);
        play(Mood::IDLE);
    });
    play(Mood::IDLE);
}

CharacterAnimation::~CharacterAnimation() {
    // standIn() added the display to a parent; it is taken out here, so that the figure leaves the
    // screen with its owner.
    _puppet->display()->removeFromParent(true);
}

// The bounds are measured in the figure's own space, so their offset must be scaled too before it
// is subtracted. For bounds of 200 by 400 and a place of 100 by 100 the scale is the smaller of
// 0.5 and 0.25, that is 0.25.
void CharacterAnimation::standIn(Container& parent, const Rect& place) {
    const std::shared_ptr<Container>& figure = display();
    const Rect size = visibleBounds(*figure, figure.get());
    const float scale = std::min(place.width / size.width, place.height / size.height);
    figure->setScale(scale);
    figure->setPosition({place.center().x - size.center().x * scale, place.bottom() - size.bottom() * scale});
    parent.add(figure);
}

void CharacterAnimation::play(Mood mood) {
    const char* move = bodyMove(*_puppet, mood);
    _puppet->play(move);
    if (!_puppet->hasAnimation(move)) // it goes on as before, and no end would come
        return;
    _mood = mood;
    // DAMAGE has the index 5, one beyond the five moves of a face, so it must leave before the
    // table is read.
    if (mood == Mood::DAMAGE)
        return;
    for (const auto& face : FACES)
        if (Bone* bone = _puppet->bone(face.bone); bone && bone->armature())
            if (const char* move = face.moves[static_cast<int>(mood)])
                bone->armature()->play(move);
}
