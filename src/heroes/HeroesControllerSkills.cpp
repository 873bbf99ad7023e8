// The second half of the heroes' controller, their skills in a level: how they are charged, fired and bought.
#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "heroes/HeroesController.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/MePlayerModel.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

using HeroTypes::SKILL_KINDS;

// Charges

void HeroesController::parseCurrentHeroActiveSkillsValues(const Json& answer) {
    _charges.clear();
    if (const Json& counts = ObjectUtil::getValueByKeys(answer, {"color_skills"}); counts.is_object())
        for (SkillKind skill : SKILL_KINDS) {
            const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
            const std::string id = std::to_string(data ? data->id : 0);
            _charges[skill] = ObjectUtil::integer(counts, id);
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

std::vector<int> HeroesController::getCurrentHeroSkillsIds() const {
    const HeroDataVO* hero = activeHero();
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
    return !data || charge == 0 || charge < data->count;
}

void HeroesController::chargeCurrentHeroSkill(const GemCombinationModel& combination) {
    const HeroDataVO* hero = activeHero();
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    if (!hero || !type || _play.isBonusGame())
        return;
    HeroSkillIncrement increment{combination, {}};
    bool isReady = false;
    for (SkillKind skill : SKILL_KINDS) {
        const auto charge = _charges.find(skill);
        if (charge == _charges.end() || !isSkillAvaliable(skill))
            continue;
        const int full = hero->skill(skill).count, color = type->skill(skill).color;
        const int matched = static_cast<int>(std::ranges::count_if(
            combination.gems(), [&](const GemPtr& gem) { return gem->type() == color; }));
        const int added = std::min(matched, full - charge->second);
        if (added <= 0)
            continue;
        increment.incrementData[skill][color] = added;
        setCurrentHeroActiveSkillsCount(skill, charge->second + added);
        isReady |= charge->second == full;
    }
    if (isReady)
        _systemManager.audioManager()->playSound(AudioName::HERO_SKILL);
    if (!increment.incrementData.empty())
        dispatch(HeroSkillEvent::INCREMENT_ACTIVE_SKILL, increment);
}

// Firing

void HeroesController::activateSkill(SkillKind skill) {
    if (cancelCurrentActiveSkill())
        return;
    _activeSkill = skill;
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    if (!type || cantUseSkill(skill))
        return;
    const auto command = _play.runBoosterOrSkillCommand(type->skill(skill).name);
    if (auto started = std::dynamic_pointer_cast<ISkillCommand>(command))
        follow(std::move(started));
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
    Log::info(LOG, this, "Hero:", _activeHero, "activated skill:", _activeSkill);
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
        if (left == 0)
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

// Buying

void HeroesController::activateSkillInCredit(SkillKind skill, bool isFree) {
    _activeSkill = skill;
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    if (!type || !data)
        return;
    if (isFree)
        return skillBought(skill, data->count);
    const StuffItem item = _shop.stuffShopModel().getStuffByNameFromSkillList(type->skill(skill).name);
    if (!item)
        return Log::info(LOG, this, "the shop has no skill", type->skill(skill).name);
    _shop.buyStuff({.item = item,
                    .place = PurchasePlace::LEVEL,
                    .done = _alive.guard([this, skill](const ServerAnswer& answer) {
                        const Json& charge = ObjectUtil::getValueByKeys(answer.data, {"updated_color_skill"});
                        if (!answer.ok())
                            Log::error(LOG, this, "Bad request of buying of skill. Error", answer.error);
                        else if (!charge.is_null())
                            skillBought(skill, ObjectUtil::toInteger(charge));
                    })});
}

void HeroesController::skillBought(SkillKind skill, int charge) {
    setCurrentHeroActiveSkillsCount(skill, charge);
    updateHeroActiveSkill();
}
