/*
 * Decides whether something may have its turn: place, hero and level must all fit. Each is looked
 * up in the screens, heroes and map at the moment of asking, so no answer is kept that could grow
 * old. When a player has been authorized, the dialog manager is told that the player changed.
 */
#include "map/Doorkeeper.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "heroes/HeroesController.h"
#include "map/MapBranchesModel.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

Doorkeeper::Doorkeeper(SystemManager& systemManager) : _systemManager(systemManager) {
    constexpr int AFTER_ALL_OTHERS = -1; // who take leave of the last player first
    _playerListener = systemManager.getController<PlayerController>()->on(
        PlayerController::AUTH_COMPLETE, [this] { _systemManager.dialogManager()->playerChanged(); },
        AFTER_ALL_OTHERS);
}

bool Doorkeeper::admits(const Needs& needs) const {
    // Level 0 asks for none, and the map isn't consulted then.
    return isAt(needs.place) && hasHero(needs.heroID) &&
           (needs.level == 0 || _systemManager.getModel<MapBranchesModel>()->isLevelOpen(needs.level));
}

bool Doorkeeper::isAt(Needs::Place place) const {
    const ScreenManager& screens = *_systemManager.screenManager();
    switch (place) {
    case Needs::MAP:
        return screens.staysOn<Lobby, EventLocation>();
    case Needs::MAP_OR_HOME:
        return screens.staysOn<Lobby, EventLocation, Home>();
    case Needs::EVENT_MAP:
        return screens.staysOn<EventLocation>();
    case Needs::LEVEL:
        return screens.staysOn<PlayLevel>();
    case Needs::ANYWHERE:
        break;
    }
    return true;
}

bool Doorkeeper::hasHero(int heroID) const {
    const HeroesController& heroes = *_systemManager.getController<HeroesController>();
    // Any hero will do, so it is enough that the latest one is a known hero.
    if (heroID == Needs::ANY_HERO)
        return HeroTypes::hasNameOrID(heroes.modelHeroes().latestHeroID());
    const HeroTypes::Hero* hero = HeroTypes::find(heroID);
    // An ID that HeroTypes doesn't know sets no condition and lets the request through.
    return !hero || heroes.getAvailabilityHero(hero->name);
}
