#include "heroes/HeroesController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/texts/LanguageManager.h"
#include "heroes/ResourcesModel.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

using HeroTypes::SKILL_KINDS;

HeroesController::HeroesController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _heroes(*systemManager.getModel<HeroesModel>()),
      _resources(*systemManager.getModel<ResourcesModel>()),
      _shop(*systemManager.getController<ShopController>()),
      _play(*systemManager.getController<TQSwapGamePlayController>()) {
    _heroesListener = _heroes.on(HeroesModel::CHANGE, [this] {
        for (const HeroDataVO& hero : *_heroes.heroesDataVO())
            checkLevelHeroesAchievement(hero);
    });
    _combinationListener =
        _play.on(TQSwapGamePlayController::COMBINATION_PLAYED,
                 [this](const GemCombinationModel* combination) { chargeCurrentHeroSkill(*combination); });
}

// For an answer that is nothing to whoever plays next.
ServerConnection::Callback HeroesController::whilePlaying(ServerConnection::Callback callback) const {
    const auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    return _alive.guard(server.whilePlaying().guard(std::move(callback)));
}

MePlayerModel& HeroesController::player() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel();
}

const HeroDataVO* HeroesController::getHeroByName(std::string_view name) const {
    return name.empty() ? nullptr : _heroes.getHeroByID(HeroTypes::getId(name)); // nobody may be chosen yet
}

bool HeroesController::getAvailabilityHero(std::string_view name) const {
    const HeroDataVO* hero = getHeroByName(name);
    return hero && hero->minLevelUser < player().level();
}

void HeroesController::setActivatedHero(const std::string& name) {
    Log::info(LOG, this, "setActivatedHero", name);
    if (name != _activeHero)
        _charges.clear(); // they belong to the hero chosen before
    _activeHero = name;
}

const HeroDataVO* HeroesController::activeHero() const {
    return getHeroByName(_activeHero);
}

// ---- The next level

bool HeroesController::levelUpHero(std::string_view name, std::function<void()> callback) {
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
    const HeroLevelCost& cost = hero->nextLevelCost();
    const ResourcesDataVO* resource = _resources.getResourcesById(cost.idResources);
    const int owned = resource ? resource->count : 0;
    if (owned < cost.countResources) {
        Log::error(LOG, this, "insufficient resources id:", cost.idResources, "need:", cost.countResources,
                   "user have:", owned);
        return false;
    }
    _heroes.levelUpHero(hero->id, whilePlaying([this, id = hero->id, level = hero->level,
                                                callback = std::move(callback)](const ServerAnswer&) {
                            if (callback)
                                callback();
                            heroLeveledUp(id, level);
                        }));
    return true;
}

// The answer has brought the heroes as they are now. One that was refused its level is not celebrated.
void HeroesController::heroLeveledUp(int heroID, int oldLevel) {
    const HeroDataVO* hero = _heroes.getHeroByID(heroID);
    if (hero && hero->level > oldLevel)
        _systemManager.dialogManager()->show(
            HeroLevelUp{.heroID = heroID, .heroLevel = hero->level, .showSkillsDialog = true});
}

void HeroesController::checkForOpenedHero() {
    if (!_heroes.heroesDataVO())
        return;
    for (const HeroDataVO& hero : *_heroes.heroesDataVO())
        if (hero.minLevelUser == player().level() - 1) {
            _systemManager.dialogManager()->show(HeroLevelUp{.heroID = hero.id, .heroLevel = hero.level});
            return trackOpened(hero);
        }
}

void HeroesController::trackOpened(const HeroDataVO& hero) const {
    const HeroTypes::Hero* type = HeroTypes::find(hero.id);
    const std::string name = HeroTypes::getName(hero.id);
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

int HeroesController::getCountAddingScorePoints() const {
    return getCountOfPassiveSkillHero(HeroTypes::CAT_NAME) + _extraBossDamage;
}

int HeroesController::getCountAddingPointsBossActivation() const {
    return getCountOfPassiveSkillHero(HeroTypes::PIG_NAME);
}

int HeroesController::getCountAddingLinearElements() const {
    return getCountOfPassiveSkillHero(HeroTypes::GIRL_NAME);
}

void HeroesController::helpLevel(GameFieldModel& board, GameScoreController& score) const {
    score.setBonusPoints(getCountAddingScorePoints());
    if (BossLevelModel* boss = board.bossLevelModel())
        boss->changeBossCooldownLimit(getCountAddingPointsBossActivation());
    if (getCountAddingLinearElements() != 0) {
        std::vector<StartGemBonusVO> bombs{
            {board.random().unit() < 0.5 ? GemSubType::H_BOMB : GemSubType::V_BOMB, 1}};
        board.fillStartBonusGems(bombs);
    }
}

// ---- Analytics

std::string HeroesController::getFeatureID(std::string_view heroName, int skill) {
    std::string id = "SKILL_";
    for (char letter : heroName)
        id += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return id + "_" + std::to_string(skill);
}

const char* HeroesController::friendlyRussianFeatureName(std::string_view heroName, int skill) {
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

// ---- Charges

void HeroesController::beginLevel() {
    _charges.clear();
    for (SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill); data && _heroes.colorSkills())
            _charges[skill] = _heroes.skillCharge(data->id);
    _chargesAtStart = _charges;
}

void HeroesController::parseCurrentHeroActiveSkillsValues(const Json& answer) {
    const Json& counts = ObjectUtil::getValueByKeys(answer, {"color_skills"});
    for (SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill); data && counts.is_object()) {
            const int atStart = ObjectUtil::integer(counts, std::to_string(data->id));
            const int since = _charges[skill] - std::exchange(_chargesAtStart[skill], atStart);
            setCurrentHeroActiveSkillsCount(skill, since == 0 ? atStart
                                                              : std::clamp(atStart + since, 0, data->count));
        }
    updateHeroActiveSkill();
}

void HeroesController::updateHeroActiveSkill() {
    if (!_activeHero.empty())
        dispatch(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL);
}

const HeroSkillVO* HeroesController::currentHeroActoveSkillsData(SkillKind skill) const {
    const HeroDataVO* hero = activeHero();
    return hero ? &hero->skill(skill) : nullptr;
}

std::vector<int> HeroesController::getHeroSkillsIdsByHeroName(std::string_view name) const {
    const HeroDataVO* hero = getHeroByName(name);
    if (!hero || hero->destroySkill.id == 0 || hero->usefulSkill.id == 0)
        return {};
    return {hero->destroySkill.id, hero->usefulSkill.id};
}

// The server keeps what it is told, so a charge that this level does not know is told as it was before.
std::vector<int> HeroesController::getCurrentHeroActiveSkillsValues() const {
    std::vector<int> values;
    for (SkillKind skill : SKILL_KINDS)
        values.push_back(
            currentHeroActiveSkillsCount(skill).value_or(heroesActiveSkillsCount(_activeHero, skill)));
    return values;
}

std::map<int, int> HeroesController::chargesToKeep() const {
    std::map<int, int> charges;
    const std::vector<int> ids = getCurrentHeroSkillsIds(), values = getCurrentHeroActiveSkillsValues();
    for (size_t index = 0; index < ids.size(); ++index)
        if (const auto order = _orders.find(SKILL_KINDS[index]);
            order == _orders.end() || order->second.expired())
            charges[ids[index]] = values[index];
    return charges;
}

std::optional<int> HeroesController::currentHeroActiveSkillsCount(SkillKind skill) const {
    const auto found = _charges.find(skill);
    return found == _charges.end() ? std::nullopt : std::optional(found->second);
}

void HeroesController::setCurrentHeroActiveSkillsCount(SkillKind skill, int count) {
    _charges[skill] = count;
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill))
        _heroes.setSkillCharge(data->id, count);
}

int HeroesController::heroesActiveSkillsCount(std::string_view heroName, SkillKind skill) const {
    const HeroDataVO* hero = getHeroByName(heroName);
    return hero ? _heroes.skillCharge(hero->skill(skill).id) : 0;
}

bool HeroesController::isSkillAvaliable(SkillKind skill) const {
    const HeroDataVO* hero = activeHero();
    return hero && hero->minLevelUser < player().level() && hero->level >= skill;
}

bool HeroesController::cantUseSkill(SkillKind skill) const {
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    const int charge = currentHeroActiveSkillsCount(skill).value_or(0);
    if (!data)
        Log::error(LOG, this,
                   "HeroesController::cantUseSkill _currentHeroActoveSkillsData null , skillType =",
                   HeroTypes::getSkillNameById(skill));
    else if (charge == 0)
        Log::log(LOG, this, "HeroesController::cantUseSkill _currentHeroActiveSkillsCount 0 , skillType =",
                 HeroTypes::getSkillNameById(skill));
    return !data || charge == 0 || charge < data->count;
}

void HeroesController::chargeCurrentHeroSkill(const GemCombinationModel& combination) {
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    if (!type || _play.isBonusGame())
        return;
    const HeroDataVO* hero = activeHero();
    if (!hero)
        return Log::error(LOG, this, "hero == null");
    if (hero->minLevelUser >= player().level())
        return Log::log(LOG, this, "too small user level", hero->id);

    HeroSkillIncrement increment{combination, {}};
    bool isReady = false;
    for (SkillKind skill : SKILL_KINDS) {
        const int color = type->skill(skill).color;
        const auto matched = std::ranges::count(combination.gems(), color, &BaseGemModel::type);
        if (const int added = chargeSkill(skill, static_cast<int>(matched))) {
            increment.incrementData[skill][color] = added;
            isReady |= !cantUseSkill(skill);
        }
    }
    if (isReady)
        _systemManager.audioManager()->playSound(AudioName::HERO_SKILL);
    if (!increment.incrementData.empty())
        dispatch(HeroSkillEvent::INCREMENT_ACTIVE_SKILL, increment);
}

int HeroesController::chargeSkill(SkillKind skill, int matchedGems) {
    const std::optional<int> charge = currentHeroActiveSkillsCount(skill);
    if (matchedGems == 0 || !charge)
        return 0;
    if (!isSkillAvaliable(skill)) {
        Log::log(LOG, this, "hero level is too small for charge this skill", skill);
        return 0;
    }
    const int added = std::min(matchedGems, std::max(0, activeHero()->skill(skill).count - *charge));
    setCurrentHeroActiveSkillsCount(skill, *charge + added);
    return added;
}

// ---- Firing

void HeroesController::activateSkill(SkillKind skill) {
    if (cancelCurrentActiveSkill())
        return;
    _activeSkill = skill;
    if (!HeroTypes::hasNameOrID(_activeHero) || cantUseSkill(skill))
        return;
    const auto command = _play.runBoosterOrSkillCommand(HeroTypes::find(_activeHero)->skill(skill).name);
    if (auto started = std::dynamic_pointer_cast<ISkillCommand>(command))
        follow(std::move(started));
    Log::info(LOG, this, "HeroesController: Hero:" + _activeHero + "| activated skill:",
              HeroTypes::getSkillNameById(skill));
}

void HeroesController::follow(std::shared_ptr<ISkillCommand> command) {
    _command = std::move(command);
    auto tellOn = [this](const Event<>& event, const Event<HeroSkillUse>& told) {
        _commandListeners.push_back(_command->on(event, [this, told] { dispatch(told, currentUse()); }));
    };
    tellOn(ISkillCommand::ACTIVATION_STEP, HeroSkillEvent::ACTIVATION_STEP);
    tellOn(ISkillCommand::ANIMATION_TRIGGER, HeroSkillEvent::ANIMATION_TRIGGER);
    _commandListeners.push_back(
        _command->on(ISkillCommand::ACTIVATION_COMPLETE, [this] { skillComplete(); }));
    _commandListeners.push_back(_command->on(ISkillCommand::ACTIVATION_CANCEL, [this] {
        dispatch(HeroSkillEvent::ACTIVATION_CANCEL, currentUse());
        deactivateSkill();
    }));
    dispatch(HeroSkillEvent::ACTIVATION_START, currentUse());
    if (_command && _command->needToRun())
        std::shared_ptr(_command)->run(); // it may end at once
}

bool HeroesController::cancelCurrentActiveSkill() {
    if (!isSkillActivated()) {
        deactivateSkill();
        return false;
    }
    // One that goes on while the player plays ends by itself.
    if (!_command->needToRun())
        std::shared_ptr(_command)->cancel();
    return true;
}

void HeroesController::skillComplete() {
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(_activeSkill)) {
        const int left = std::max(0, currentHeroActiveSkillsCount(_activeSkill).value_or(0) - data->count);
        setCurrentHeroActiveSkillsCount(_activeSkill, left);
        if (left == 0 && data->id != 0)
            _heroes.removeCounterSkill(data->id);
    }
    updateHeroActiveSkill();
    dispatch(HeroSkillEvent::ACTIVATION_COMPLETE, currentUse());
    deactivateSkill();
}

void HeroesController::deactivateSkill() {
    _commandListeners.clear();
    _command.reset();
}

void HeroesController::onHeroSkillCommandApply() {
    dispatch(HeroSkillEvent::ACTIVATION_APPLY, currentUse());
}

// ---- Buying

void HeroesController::activateSkillInCredit(SkillKind skill, bool isFree) {
    _activeSkill = skill;
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    if (!type || !data)
        return;
    if (isFree)
        return skillBought(_activeHero, skill, data->count);
    const StuffItem item = _shop.stuffShopModel().getStuffByNameFromSkillList(type->skill(skill).name);
    if (!item)
        return Log::info(LOG, this, "Heroes Controller buy active skill has no VO");
    const auto order = std::make_shared<char>();
    _orders[skill] = order;
    const auto done = [this, hero = _activeHero, skill, order](const ServerAnswer& answer) {
        const Json& charge = ObjectUtil::getValueByKeys(answer.data, {"updated_color_skill"});
        if (!answer.ok())
            Log::error(LOG, this, "Bad request of buying of skill . Error", answer.error);
        else if (!charge.is_null())
            skillBought(hero, skill, ObjectUtil::toInteger(charge));
    };
    _shop.buyStuff({.item = item, .place = PurchasePlace::LEVEL, .done = whilePlaying(done)});
}

// A slow answer may find another hero chosen. The charge goes to the hero it was bought for.
void HeroesController::skillBought(const std::string& heroName, SkillKind skill, int charge) {
    if (heroName == _activeHero)
        setCurrentHeroActiveSkillsCount(skill, charge);
    else if (const HeroDataVO* hero = getHeroByName(heroName))
        _heroes.setSkillCharge(hero->skill(skill).id, charge);
    updateHeroActiveSkill();
}
