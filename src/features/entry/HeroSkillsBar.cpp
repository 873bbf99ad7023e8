/*
 * Shows the three skills of the active hero, each with a picture, a lock and a ring for its
 * charge. assignView makes the boxes transparent, createSkillItems builds the slots one after
 * another, and then they are filled and faded in. Later changes of the hero or of the lesson go
 * through fillSlots, which reuses the same slots and sets each part anew.
 */
#include "features/entry/HeroSkillsBar.h"

#include "framework/layouts/Placement.h"
#include "heroes/HeroLook.h"
#include "heroes/SkillsController.h"
#include "hud/widgets/CircularProgressBar.h"
#include "platform/display/Filter.h"
#include "platform/motion/Tween.h"

namespace {

constexpr int SLOTS = 3, PASSIVE = 3; // the number of a skill is also the hero's level that opens it

const char* iconOf(std::string_view hero, int number) {
    return HeroLook::of(HeroTypes::getId(hero)).skills[number - 1];
}

}

void HeroSkillsBar::assignView() {
    for (int number = 1; number <= SLOTS; ++number)
        for (const char* box : {"ContainerSkill", "ContainerLock"})
            part(box + std::to_string(number)).setAlpha(0);
}

void HeroSkillsBar::createSkillItems() {
    // Each call of the clock builds one slot and asks for the next call, which spreads the work.
    // The call that makes the third slot goes on to fill and show them all; so does a call that
    // finds all three there.
    clock().call(0, forView([this] {
                     if (_slots.size() < SLOTS)
                         _slots.push_back(makeSlot(static_cast<int>(_slots.size()) + 1));
                     if (_slots.size() < SLOTS)
                         return createSkillItems();
                     fillSlots();
                     animateShow();
                 }));
}

void HeroSkillsBar::unassignView() {
    // The number of slots tells createSkillItems which one to build next, so a new view must start
    // from none.
    _slots.clear();
}

HeroSkillsBar::Slot HeroSkillsBar::makeSlot(int number) {
    Container& ringBox = container("ContainerSkill" + std::to_string(number));
    Container& iconBox = container("ContainerLock" + std::to_string(number));
    const Rect ringRoom = ringBox.ownBounds(), iconRoom = iconBox.ownBounds();
    Slot slot;
    auto groove = _pack->getImage("SpellProgressOver");
    Placement::fit(*groove, ringRoom);
    ringBox.add(groove);
    slot.ring = std::make_shared<CircularProgressBar>(_pack->getTexture("SpellProgressFull"));
    // The ring copies the scale and place of the fitted groove, so the two lie exactly on each
    // other.
    slot.ring->setScale(groove->scaleX());
    slot.ring->setPosition(groove->position());
    ringBox.add(slot.ring);

    auto addPicture = [&](const char* name) {
        auto picture = _pack->getImage(name);
        Placement::fit(*picture, iconRoom);
        iconBox.add(picture);
        return picture;
    };
    // The cat's picture only gives the slot something to measure and fit; fillSlots puts in the
    // active hero's.
    slot.icon = addPicture(iconOf(HeroTypes::CAT_NAME, number));
    addPicture("GlassSkils");
    slot.lock = addPicture("ImageLock");
    return slot;
}

void HeroSkillsBar::showSkillsForActivatedHero() {
    // No skill has the number 0, so this ends the full ring that a lesson asked for.
    _fullSkill = 0;
    fillSlots();
}

void HeroSkillsBar::fillSlots() {
    const auto& heroes = *getController<HeroesController>();
    const std::string& name = heroes.getActivatedHero();
    const HeroDataVO* hero = heroes.getHeroByName(name);
    // Runs over the slots that exist, because a change of hero may come before all three are
    // built.
    for (int number = 1; number <= static_cast<int>(_slots.size()); ++number) {
        const Slot& slot = _slots[number - 1];
        // A hero of level 2 has skills 1 and 2 open and 3 locked. The check for a missing hero
        // must come first, as the last one reads its level.
        const bool isLocked = !hero || !heroes.getAvailabilityHero(name) || hero->level < number;
        slot.icon->setTexture(_pack->getTexture(iconOf(name, number)));
        slot.lock->setVisible(isLocked);
        slot.ring->setProgress(isLocked ? 0 : charge(number));
        auto look = Filter::colors();
        look->adjustSaturation(-1);
        // The slot is reused, so an open skill must be given null to lose the filter of a locked
        // one.
        slot.icon->setFilter(isLocked ? look : nullptr);
    }
}

void HeroSkillsBar::setFullSkillProgressForTutorial(HeroTypes::SkillKind skill) {
    _fullSkill = skill;
    fillSlots();
}

// A passive skill always works.
float HeroSkillsBar::charge(int number) const {
    // Must come before the cast below, which is meant for the active skills 1 and 2. A lesson's
    // skill counts as full whatever its real charge.
    if (number == PASSIVE || number == _fullSkill)
        return 1;
    const auto kind = static_cast<HeroTypes::SkillKind>(number);
    const auto& skills = *getController<SkillsController>();
    const HeroSkillVO* skill = skills.currentHeroActoveSkillsData(kind);
    // A count of 0 would otherwise be divided by.
    if (!skill || skill->count <= 0)
        return 0;
    const auto charge = static_cast<float>(skills.currentHeroActiveSkillsCount(kind).value_or(0));
    // 15 of 20 gives 0.75, and 25 of 20 is held at 1. The casts to float keep the fraction, which
    // whole numbers would lose.
    return std::clamp(charge / static_cast<float>(skill->count), 0.0f, 1.0f);
}

// Brings back the boxes that assignView made transparent; it runs after fillSlots, so the cat's
// pictures are not seen first.
void HeroSkillsBar::animateShow() {
    for (int number = 1; number <= SLOTS; ++number)
        for (const char* box : {"ContainerSkill", "ContainerLock"})
            tween(clock(), part(box + std::to_string(number)).shared_from_this(), 0.6).to(ALPHA, 1);
}
