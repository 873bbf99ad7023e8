#include "game/skills/HeroItemSpell.h"

#include "heroes/HeroesController.h"
#include "platform/motion/Tween.h"

// By the gem's colour: an apple, a pumpkin, a crown, a clover, the moon and a tulip.
static constexpr const char* PICTURE_PREFIX[] = {"", "ImagePigSkill_", "ImageRedSkill_", "ImageCatSkill_"};

HeroItemSpell::HeroItemSpell(Pack pictures, HeroTypes::SkillKind skill)
    : _pictures(std::move(pictures)),
      _skill(skill) {}

static void fit(DisplayObject& picture, DisplayObject& place) {
    picture.setScale(place.ownBounds().width / picture.ownBounds().width);
}

void HeroItemSpell::assignView() {
    const auto texture = _pictures->getTexture("SpellProgressFull");
    if (const auto empty = _pictures->getImage("SpellProgressOver"); empty && texture) {
        Container& place = container("ContainerSkillProgress");
        fit(*empty, place);
        _ring = std::make_shared<CircularProgressBar>(texture);
        _ring->setScale(empty->scaleX());
        place.add(empty);
        place.add(_ring);
    }
    if (const auto plus = _pictures->getImage("ImageBtnAddSkill")) {
        fit(*plus, part("ContainerBtnAddSkill"));
        container("ContainerBtnAddSkill").add(plus);
    }
    showSkill();
    keep(getController<HeroesController>()->on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL,
                                               [this] { update(); }));
    update();
}

void HeroItemSpell::unassignView() {
    _ring.reset();
    _glow.reset();
}

// The picture of the skill, and the gem that charges it.
void HeroItemSpell::showSkill() {
    constexpr double GLOW_SECONDS = 0.6;
    const HeroTypes::Hero* hero = HeroTypes::find(getController<HeroesController>()->getActivatedHero());
    if (!hero || hero->id == HeroTypes::NO_ID)
        return;
    Container& place = container("ContainerSkill");
    if (const auto picture = _pictures->getImage(PICTURE_PREFIX[hero->id] + std::to_string(_skill))) {
        fit(*picture, place);
        place.add(picture);
    }
    if (const auto glass = _pictures->getImage("GlassSkils")) {
        fit(*glass, place);
        place.add(glass);
    }
    if (const auto gem = _pictures->getImage("entity_" + std::to_string(hero->skill(_skill).color))) {
        fit(*gem, part("ContainerImage"));
        container("ContainerImage").add(gem);
    }
    if ((_glow = _pictures->getImage("TQ_SplashSmallYellow"))) {
        const Rect area = place.ownBounds();
        _glow->setPivot(_glow->ownBounds().center());
        _glow->setPosition(area.center());
        const float scale = 1.7f * area.width / _glow->ownBounds().width;
        _glow->setScale(scale);
        place.insert(_glow, 0);
        tween(clock(), _glow, GLOW_SECONDS, Ease::IN_OUT).to(SCALE, 1.15f * scale).repeat(0, true);
    }
}

void HeroItemSpell::update() {
    const auto* heroes = getController<HeroesController>();
    const HeroSkillVO* data = heroes->currentHeroActoveSkillsData(_skill);
    const std::optional<int> count = heroes->currentHeroActiveSkillsCount(_skill);
    if (!data || !count)
        return;
    _count = *count;
    _fullCharge = data->count;
    show();
}

void HeroItemSpell::incrementProgress(int units) {
    _count += units;
    if (viewObject())
        show();
}

void HeroItemSpell::show() {
    const bool isFull = _fullCharge > 0 && _count >= _fullCharge;
    part("ContainerBtnAddSkill").setVisible(!isFull);
    if (_glow)
        _glow->setVisible(isFull);
    if (_ring && _fullCharge > 0)
        _ring->setProgress(std::min(1.0f, static_cast<float>(_count) / static_cast<float>(_fullCharge)));
}
