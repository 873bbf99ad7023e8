/*
 * A skill button is filled with pictures from a pack, and its ring, light and add button follow
 * the skill's charge. The charge is read from the SkillsController when the view is assigned and
 * whenever the controller reports a change; between those, incrementProgress adds units as they
 * arrive. Both ways end in showCharge. Whatever is put into the view is also listed in _added, so
 * that unassignView can take out just that.
 */
#include "game/skills/HeroItemSpell.h"

#include "framework/layouts/Placement.h"
#include "heroes/HeroLook.h"
#include "heroes/SkillsController.h"
#include "resource/ConstantsAsset.h"

HeroItemSpell::HeroItemSpell(Pack pictures, HeroTypes::SkillKind skill)
    : _pictures(std::move(pictures)),
      _skill(skill) {}

// A picture the pack doesn't have gives null and adds nothing, and callers use that to leave out
// what depends on it.
std::shared_ptr<DisplayObject> HeroItemSpell::addPicture(const char* place, const std::string& name) {
    const auto picture = _pictures->getImage(name);
    if (!picture)
        return nullptr;
    Placement::fit(*picture, part(place).ownBounds());
    container(place).add(_added.emplace_back(picture));
    return picture;
}

void HeroItemSpell::assignView() {
    const auto full = _pictures->getTexture("SpellProgressFull");
    if (const auto empty = addPicture("ContainerSkillProgress", "SpellProgressOver"); empty && full) {
        _ring = std::make_shared<CircularProgressBar>(full);
        // The ring takes the matrix of the fitted empty picture, so the two cover each other
        // exactly.
        _ring->setMatrix(empty->matrix());
        container("ContainerSkillProgress").add(_added.emplace_back(_ring));
    }
    addPicture("ContainerBtnAddSkill", "ImageBtnAddSkill");
    showSkill();
    showAimed(false);
    keep(getController<SkillsController>()->on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL,
                                               [this] { readCount(); }));
    // The count comes last, because it sets the ring and the light, which must exist by then.
    readCount();
}

// With _ring and _glow dropped, a later showCharge skips them. The list is emptied before the
// loop, so a new view starts with none.
void HeroItemSpell::unassignView() {
    _ring.reset();
    _glow.reset();
    for (const auto& picture : std::exchange(_added, {}))
        picture->removeFromParent(true);
}

void HeroItemSpell::showSkill() {
    static constexpr const char* BADGES_BY_COLOR[] = {"ImageSkillIdleTurtle", "ImageSkillIdleTiger",
                                                      "ImageSkillIdleOwl",    "ImageSkillIdleElephant",
                                                      "ImageSkillIdleMonkey", "ImageSkillIdleSnake"};
    const HeroTypes::Hero* hero = HeroTypes::find(getController<HeroesController>()->getActivatedHero());
    if (!hero || hero->id == HeroTypes::NO_ID)
        return;
    // The skill's colour is the index of the badge, so it must lie between 0 and 5, in the order
    // of the table.
    addPicture("ContainerImage", BADGES_BY_COLOR[hero->skill(_skill).color]);
    // Skill kinds count from 1 and the pictures from 0: kind 1 takes skills[0].
    if (!addPicture("ContainerSkill", HeroLook::of(hero->id).skills[_skill - 1]))
        return;
    addPicture("ContainerSkill", "GlassSkils");
    Container& place = container("ContainerSkill");
    const Point middle = place.ownBounds().center();
    _glow = SkillEffect::Source{_pictures, "AnimGuiIcon", ConstantsAsset::GAME_FIELDS_ANIMATIONS_NAME}.addTo(
        place, "AnimGuiIcon", middle);
    // Index 0 puts the light beneath the pictures that were added before it.
    place.insert(_added.emplace_back(_glow), 0);
}

// Without a charge the old numbers stay. With one, the controller's count replaces what
// incrementProgress has added.
void HeroItemSpell::readCount() {
    const auto& skills = *getController<SkillsController>();
    const std::optional<int> charge = skills.currentHeroActiveSkillsCount(_skill);
    if (!charge)
        return Log::log(LOG, this, "Cannot change the value of skill progress");
    _count = *charge;
    _fullCharge = skills.currentHeroActoveSkillsData(_skill)->count;
    showCharge();
}

// Units count even without a view. While the full charge is still 0, nothing is drawn, as a count
// of 0 would already look full.
void HeroItemSpell::incrementProgress(int units) {
    _count += units;
    if (viewObject() && _fullCharge > 0)
        showCharge();
}

// With 20 needed, 7 gives a ring of 0.35 and keeps the add button; 20 or 23 gives a full ring,
// hides that button and lights the glow. The casts matter, as whole numbers would give 0 until the
// ring is full.
void HeroItemSpell::showCharge() {
    const bool isFull = _count >= _fullCharge;
    part("ContainerBtnAddSkill").setVisible(!isFull);
    if (_glow)
        _glow->setVisible(isFull);
    if (_glow && isFull)
        _glow->play("tmp");
    if (_ring)
        _ring->setProgress(isFull ? 1 : static_cast<float>(_count) / static_cast<float>(_fullCharge));
}

void HeroItemSpell::showAimed(bool isAimed) {
    part("ImageAimed").setVisible(isAimed);
}
