/*
 * Works out what the next level of the chosen hero costs and carries out the level-up, either with
 * resources in hand or after buying the missing ones. A purchase runs from buySkillUp() through
 * bought() and checkUpHero() to levelUpHero(), and levelAnswered() ends it. Two flags keep a
 * purchase or a level-up from being started twice, and each way out must clear its flag before it
 * dispatches. Answers are guarded by _alive and carry the hero's id from the time of asking, since
 * the chosen hero may change meanwhile.
 */
#include "features/home/HeroSkillsDialogController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "heroes/HeroesController.h"
#include "heroes/ResourcesModel.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

HeroSkillsDialogController::HeroSkillsDialogController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _heroes(*systemManager.getController<HeroesController>()),
      _resources(*systemManager.getModel<ResourcesModel>()),
      _shop(*systemManager.getController<ShopController>()) {
    // What one player has bought or begun spends nothing of the next.
    _playerListener =
        systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED, [this] {
            _alive.reset();
            // Callbacks guarded for the former player no longer clear these flags, so it has to
            // happen here, or the next player could neither buy nor level up.
            _isBuying = _isLevelingUp = _isSkillUpPaid = false;
        });
}

const HeroDataVO* HeroSkillsDialogController::hero() const {
    return _heroes.getHeroByName(HeroTypes::getName(_heroID));
}

bool HeroSkillsDialogController::isAtLastLevel() const {
    return hero() && hero()->level >= HeroDataVO::MAX_LEVEL;
}

bool HeroSkillsDialogController::isOpen() const {
    return _heroes.getAvailabilityHero(HeroTypes::getName(_heroID));
}

bool HeroSkillsDialogController::isSkillLockedForHeroLevel(int level) const {
    // At level 2 the third skill is locked and the first two are not. For a hero who isn't open
    // yet no skill counts as locked, and without data all do.
    return !hero() || (isOpen() && hero()->level < level);
}

// What is needed

HeroSkillsDialogController::Need HeroSkillsDialogController::need(int resource, int required) const {
    // At the last level nothing is required, so nothing is missing and hasEnough() is true.
    return {resource, isAtLastLevel() ? 0 : required, _resources.countOf(resource)};
}

HeroSkillsDialogController::Need HeroSkillsDialogController::heroResource() const {
    return need(_heroID, hero() ? hero()->nextLevelCost().countResources : 0);
}

HeroSkillsDialogController::Need HeroSkillsDialogController::viralResource() const {
    return need(HeroTypes::VIRAL_RESOURCE_ID, hero() ? hero()->nextLevelCost().countViralResource : 0);
}

Offer::Goods HeroSkillsDialogController::missing() const {
    Offer::Goods goods;
    for (const Need& need : {heroResource(), viralResource()}) {
        if (need.missing() == 0)
            continue;
        const StuffItem item =
            _shop.stuffShopModel().getStuffItemVOByIDFromArrayByType(need.id, StuffItemVO::TYPE_RESOURCE);
        if (!item) {
            Log::error(LOG, this, "the shop doesn't sell the resource", need.id);
            // One resource that can't be sold empties the whole list, for buying only the other
            // would not be enough for the level.
            return {};
        }
        // Only the gap is bought: with 5 required and 3 owned, 2 go into the offer.
        goods.push_back({item, need.missing()});
    }
    return goods;
}

// The ways to the next level

void HeroSkillsDialogController::buySkillUp(Offer& offer, std::function<void()> cancelled) {
    // A second call during a purchase is dropped, and its `cancelled` is not called.
    if (std::exchange(_isBuying, true))
        return;
    auto notBought = [this, cancelled = std::move(cancelled)] {
        _isBuying = false;
        cancelled();
    };
    offer.buy(_alive.guard([this, id = _heroID](const ServerAnswer& answer) { bought(id, answer); }),
              _alive.guard(std::move(notBought)));
}

// The save has told a guest and an offline player the new counts already.
void HeroSkillsDialogController::bought(int heroID, const ServerAnswer& answer) {
    if (!answer.ok()) {
        Log::error(LOG, this, "the resources were not sold:", answer.error);
        _isBuying = false;
        return dispatch(UPDATE_STATS);
    }
    // Stays set if the level-up doesn't follow at once, until the next successful one reports it.
    _isSkillUpPaid = true;
    const SocialManager& social = _systemManager.getController<MobileController>()->mobile().socialManager();
    // Here the counts come from the server, and checkUpHero() has to wait for them, or hasEnough()
    // would judge by the old ones.
    if (!social.isNoSocialNetwork() && !social.isSocOffline())
        return _resources.updateFromServerResources(_alive.guard([this, heroID] { checkUpHero(heroID); }));
    checkUpHero(heroID);
}

// The player may be looking at another hero by now, who then keeps the level.
void HeroSkillsDialogController::checkUpHero(int heroID) {
    // Cleared first, because listeners of UPDATE_STATS read isBuying() to set their button.
    _isBuying = false;
    if (heroID == _heroID && hasEnough())
        levelUpHero();
    else
        dispatch(UPDATE_STATS);
}

void HeroSkillsDialogController::levelUpHero() {
    // The order matters: without a hero the flag isn't touched, so it can't remain set with no
    // answer to clear it.
    if (!hero() || std::exchange(_isLevelingUp, true))
        return;
    const auto answered = [this, id = _heroID](bool isReached) { levelAnswered(id, isReached); };
    if (_heroes.levelUpHero(HeroTypes::getName(_heroID), _alive.guard(answered)))
        return HeroLevelUpTutorial::finish(true);
    // The request was not accepted, so the flag is taken back here and the dialogs can enable
    // their buttons.
    _isLevelingUp = false;
    dispatch(UPDATE_STATS);
}

void HeroSkillsDialogController::levelAnswered(int heroID, bool isReached) {
    _isLevelingUp = false;
    if (!isReached)
        return dispatch(UPDATE_STATS);
    const std::string name = HeroTypes::getName(heroID);
    const HeroDataVO* hero = _heroes.getHeroByName(name);
    const char* skill = HeroesController::friendlyRussianFeatureName(name, hero->level);
    // The paid mark is read and cleared in one step, so a later level-up counts as paid only after
    // another purchase. A skill without a name is sent as JSON null.
    Statistics::track(
        StatisticsEvents::FEATURE_UNLOCKED,
        {{"userLevel", _systemManager.getController<PlayerController>()->mePlayerModel().level()},
         {"userXP", 0},
         {"featureType", "SKILL"},
         {"featureID", HeroesController::getFeatureID(name, hero->level)},
         {"featureName", skill ? Json(skill) : Json()},
         {"unlockReason", std::exchange(_isSkillUpPaid, false) ? "HCURRENCY_PAID" : "RESOURCES_USED"}});
    dispatch(LEVEL_UP_HERO);
}
