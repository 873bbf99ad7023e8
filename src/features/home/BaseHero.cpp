/*
 * Draws one hero in a slot of the home screen and keeps the drawing in step with the heroes'
 * model. Events of the model lead to updateView(), which rebuilds the picture only when the hero's
 * availability differs from what _isOpen remembers. A touch on an open hero makes the figure greet
 * and opens the skills' dialog.
 */
#include "features/home/BaseHero.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/Placement.h"
#include "game/figures/CharacterAnimation.h"
#include "heroes/HeroLook.h"
#include "heroes/HeroesController.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "player/DialogRequests.h"

BaseHero::BaseHero(int heroID, Pack pack) : _heroID(heroID), _pack(std::move(pack)) {}

// Defined here because unique_ptr needs the complete CharacterAnimation to delete it, and the
// header only declares that class.
BaseHero::~BaseHero() = default;

void BaseHero::assignView() {
    HeroesModel& heroes = getController<HeroesController>()->modelHeroes();
    for (Event<> event : {HeroesModel::CHANGE, HeroesModel::UPDATE_HERO})
        keep(heroes.on(event, [this] { updateView(); }));
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        const DisplayObject& slot = *viewObject();
        if (touch.phase == TouchPhase::ENDED && !touch.cancelled && slot.ownBounds().contains(touch.in(slot)))
            touched();
    }));
    updateView();
}

void BaseHero::unassignView() {
    _figure.reset();
    // An empty value equals neither true nor false, so the next view is drawn from scratch.
    _isOpen.reset();
}

void BaseHero::updateView() {
    const char* name = HeroTypes::getName(_heroID);
    const bool isOpen = getController<HeroesController>()->getAvailabilityHero(name);
    const HeroDataVO* hero = getController<HeroesController>()->getHeroByName(name);
    part("LockSign").setVisible(hero && !isOpen);
    // The level is shown one higher than it is stored: a minLevelUser of 9 reads as 10.
    if (hero)
        translate("LockSign.tfLevel", "level_text", {hero->minLevelUser + 1});
    if (std::exchange(_isOpen, isOpen) == isOpen)
        return;
    _figure.reset();
    Container& place = container("ContainerPers");
    Placement::fill(place, nullptr);
    // An open hero without an animation falls through to the still picture, which then keeps its
    // colours.
    if (isOpen && (_figure = CharacterAnimation::hero(name, _pack)))
        return _figure->standIn(place, place.ownBounds());
    const auto picture = _pack->getImage(HeroLook::of(_heroID).picture);
    if (!picture)
        return;
    Placement::stand(place, picture);
    if (isOpen)
        return;
    auto grey = Filter::colors();
    grey->adjustSaturation(-1);
    picture->setFilter(grey);
}

void BaseHero::greet() {
    if (_figure)
        _figure->play(CharacterAnimation::Mood::HAPPY);
}

void BaseHero::touched() {
    if (!_isOpen.value_or(false))
        return;
    audioManager()->playSound(AudioName::BUTTON_CLICK);
    greet();
    dialogManager()->show(HeroSkills{_heroID});
}
