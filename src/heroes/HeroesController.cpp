/*
 * Answers questions about the player's heroes, asks the server for their next level and turns the
 * passive skill of the chosen one into help for a level. The heroes themselves stay in
 * `HeroesModel` and are looked up by name or id each time; kept here are the name of the chosen
 * hero and the extra boss damage. A change of the model's list leads to the achievements, and a
 * newly opened hero to a dialog and to the statistics.
 */
#include "heroes/HeroesController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/texts/LanguageManager.h"
#include "heroes/ResourcesModel.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/turn/GameScoreController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

HeroesController::HeroesController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _heroes(*systemManager.getModel<HeroesModel>()),
      _resources(*systemManager.getModel<ResourcesModel>()) {
    _heroesListener = _heroes.on(HeroesModel::CHANGE, [this] {
        for (const HeroDataVO& hero : *_heroes.heroesDataVO())
            checkLevelHeroesAchievement(hero);
    });
}

MePlayerModel& HeroesController::player() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel();
}

const HeroDataVO* HeroesController::getHeroByName(std::string_view name) const {
    return name.empty() ? nullptr : _heroes.getHeroByID(HeroTypes::getId(name)); // nobody may be chosen yet
}

// The limit itself is not enough: a hero with a `minLevelUser` of 5 is open from level 6 on.
bool HeroesController::getAvailabilityHero(std::string_view name) const {
    const HeroDataVO* hero = getHeroByName(name);
    return hero && hero->minLevelUser < player().level();
}

void HeroesController::setActivatedHero(const std::string& name) {
    Log::info(LOG, this, "setActivatedHero", name);
    _activeHero = name;
}

// Gives both ids or none. Id 0 is what a record without skills leaves behind, and a list of one
// would no longer tell which skill it belongs to.
std::vector<int> HeroesController::getHeroSkillsIdsByHeroName(std::string_view name) const {
    const HeroDataVO* hero = getHeroByName(name);
    if (!hero || hero->destroySkill.id == 0 || hero->usefulSkill.id == 0)
        return {};
    return {hero->destroySkill.id, hero->usefulSkill.id};
}

// ---- The next level

bool HeroesController::levelUpHero(std::string_view name, std::function<void(bool isReached)> callback) {
    Log::log(LOG, this, "levelUpHero", name);
    const HeroDataVO* hero = getHeroByName(name);
    if (!hero) {
        Log::error(LOG, this, "hero == null");
        return false;
    }
    if (hero->level >= HeroDataVO::MAX_LEVEL) {
        Log::error(LOG, this, "MAX level hero name:", name, "and ID=" + std::to_string(hero->id));
        return false;
    }
    // Level 1 pays for level 2, and level 2 for level 3; the check above has turned away those at
    // the top.
    const HeroLevelCost& cost = hero->nextLevelCost();
    const int owned = _resources.countOf(cost.idResources);
    if (owned < cost.countResources) {
        Log::error(LOG, this, "insufficient resources id:", cost.idResources, "need:", cost.countResources,
                   "user have:", owned);
        return false;
    }
    // The answer has brought the heroes as they are now.
    auto answered = [this, id = hero->id, oldLevel = hero->level,
                     callback = std::move(callback)](const ServerAnswer& answer) {
        // Looked up again by id, because the list may have been replaced while the server was
        // answering. For the same reason the old level was copied instead of keeping the pointer.
        const HeroDataVO* hero = _heroes.getHeroByID(id);
        const int level = hero ? hero->level : 0;
        // A good answer alone is not enough, the level must have grown as well. A hero who is no
        // longer in the list counts as level 0 and so as not reached.
        const bool isReached = answer.ok() && level > oldLevel;
        // The caller hears of failures too, and before the dialog is shown; the dialog comes only
        // after a success.
        if (callback)
            callback(isReached);
        if (isReached)
            _systemManager.dialogManager()->show(
                HeroLevelUp{.heroID = id, .heroLevel = level, .showSkillsDialog = true});
    };
    _heroes.levelUpHero(hero->id, _alive.guard(std::move(answered)));
    return true;
}

void HeroesController::checkForOpenedHero() {
    if (!_heroes.heroesDataVO())
        return;
    // Matches only at the first level at which `getAvailabilityHero` says yes: with a limit of 5
    // that is 6, since 6 - 1 = 5. Asked again at the same player level, it would show the dialog
    // and track the hero once more. The first match ends the search, so one call opens one dialog
    // at most.
    for (const HeroDataVO& hero : *_heroes.heroesDataVO())
        if (hero.minLevelUser == player().level() - 1) {
            _systemManager.dialogManager()->show(HeroLevelUp{.heroID = hero.id, .heroLevel = hero.level});
            return trackOpened(hero);
        }
}

void HeroesController::trackOpened(const HeroDataVO& hero) const {
    const HeroTypes::Hero* type = HeroTypes::find(hero.id);
    const std::string name = HeroTypes::getName(hero.id);
    // Sent twice, for the hero and for the skill that comes with his level. The level told is the
    // one before the player's present one, which is the hero's `minLevelUser` when called from
    // `checkForOpenedHero`.
    auto track = [&](const char* kind, const std::string& id, const Json& featureName) {
        Statistics::track(StatisticsEvents::FEATURE_UNLOCKED, {{"userLevel", player().level() - 1},
                                                               {"featureType", kind},
                                                               {"featureID", id},
                                                               {"featureName", featureName},
                                                               {"unlockReason", "LEVEL_REACHED"}});
    };
    track("HERO", "HERO_" + std::to_string(hero.id),
          type ? _systemManager.languageManager()->get(type->textKey) : "UNDEFINED");
    const char* skill = friendlyRussianFeatureName(name, hero.level);
    // A skill without a name is sent as a JSON null, as a null text can't be made into a string.
    track("SKILL", getFeatureID(name, hero.level), skill ? Json(skill) : Json());
}

// Asked for again with every new list: the phone's network may not have been there the last time.
void HeroesController::checkLevelHeroesAchievement(const HeroDataVO& hero) {
    static constexpr struct {
        int heroID, level;
        const char* key; // of the games service's own id in the settings
    } ACHIEVEMENTS[] = {{HeroTypes::CAT_ID, 2, "CAT_LEVEL_2"},   {HeroTypes::CAT_ID, 3, "CAT_LEVEL_3"},
                        {HeroTypes::GIRL_ID, 2, "GIRL_LEVEL_2"}, {HeroTypes::GIRL_ID, 3, "GIRL_LEVEL_3"},
                        {HeroTypes::PIG_ID, 2, "PIGS_LEVEL_2"},  {HeroTypes::PIG_ID, 3, "PIGS_LEVEL_3"}};
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    // Lower levels count as well, so a hero who is at level 3 unlocks the achievements of levels 2
    // and 3 together.
    for (const auto& achievement : ACHIEVEMENTS)
        if (achievement.heroID == hero.id && achievement.level <= hero.level) {
            Log::log(LOG, this, "[ACHIEVEMENTS] unlock Achievement", achievement.key);
            mobile.gameService().unlockAchievement(achievement.key);
            Log::log(LOG, this, "[ACHIEVEMENTS] /unlock Achievement", achievement.key);
        }
}

// ---- The passive skills

// Every level asks about all three heroes, so one who stays at home is no error.
int HeroesController::getCountOfPassiveSkillHero(const char* name) const {
    Log::log(LOG, this, "getCountOfPassiveSkillHero", name);
    // Looked up only for the chosen hero, so that a null below means a chosen hero without data,
    // which is an error, and not one who stays at home.
    const HeroDataVO* hero = _activeHero == name ? activeHero() : nullptr;
    if (_activeHero != name)
        Log::log(LOG, this, "_currentActivatedHero:", _activeHero, "name:", name);
    else if (!hero)
        Log::error(LOG, this, "hero == null");
    else if (hero->minLevelUser > player().level())
        Log::log(LOG, this, "passive skill. too small user level", hero->id);
    else if (hero->level != HeroDataVO::MAX_LEVEL)
        Log::log(LOG, this, "passive skill. too small hero level", hero->id);
    else
        return hero->passive;
    return 0;
}

// The extra boss damage counts whoever is chosen: with 10 of it, a cat whose passive skill gives 5
// makes 15, and any other hero leaves 10.
int HeroesController::getCountAddingScorePoints() const {
    return getCountOfPassiveSkillHero(HeroTypes::CAT_NAME) + _extraBossDamage;
}

int HeroesController::getCountAddingPointsBossActivation() const {
    return getCountOfPassiveSkillHero(HeroTypes::PIG_NAME);
}

int HeroesController::getCountAddingLinearElements() const {
    return getCountOfPassiveSkillHero(HeroTypes::GIRL_NAME);
}

// Each kind of help asks for its own hero by name, so at most one passive skill has an effect
// here; the others give 0.
void HeroesController::helpLevel(GameFieldModel& board, GameScoreController& score) const {
    score.setBonusPoints(getCountAddingScorePoints());
    if (BossLevelModel* boss = board.bossLevelModel())
        boss->changeBossCooldownLimit(getCountAddingPointsBossActivation());
    // Only whether the number is 0 matters, there is one bomb however large it is. The board's
    // random numbers are drawn from only in this case, so a level without this help doesn't use
    // one up.
    if (getCountAddingLinearElements() != 0) {
        std::vector<StartGemBonusVO> bombs{
            {board.random().unit() < 0.5 ? GemSubType::H_BOMB : GemSubType::V_BOMB, 1}};
        board.fillStartBonusGems(bombs);
    }
}

// ---- Analytics

std::string HeroesController::getFeatureID(std::string_view heroName, int skill) {
    std::string id = "SKILL_";
    // `std::toupper` is undefined for negative values, hence the cast to unsigned first. "girl"
    // and 3 give "SKILL_GIRL_3".
    for (char letter : heroName)
        id += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return id + "_" + std::to_string(skill);
}

const char* HeroesController::friendlyRussianFeatureName(std::string_view heroName, int skill) {
    // The places follow the skill numbers from 1, so "cat" and 2 give the second name of its row.
    // The range check in the loop keeps other numbers out of the array, and they end in null like
    // an unknown hero.
    static constexpr struct {
        std::string_view hero;
        const char* skills[3];
    } NAMES[] = {{HeroTypes::PIG_NAME, {"Волшебный браслет", "Заморозка", "Оковы"}},
                 {HeroTypes::GIRL_NAME, {"Метеориты", "Восстановление справедливости", "Помощь со старта"}},
                 {HeroTypes::CAT_NAME, {"Огненный крест", "Взрыв", "Бонус"}},
                 {HeroTypes::BURATINO_NAME, {"Урон боссу", "Диагональный крест", "Осыпание линейного"}}};
    for (const auto& names : NAMES)
        if (names.hero == heroName && skill >= 1 && skill <= 3)
            return names.skills[skill - 1];
    return nullptr;
}
