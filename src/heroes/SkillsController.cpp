#include "heroes/SkillsController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

using HeroTypes::SKILL_KINDS;

SkillsController::SkillsController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _heroes(*systemManager.getController<HeroesController>()),
      _charges(_heroes.modelHeroes().charges()),
      _play(*systemManager.getController<TQSwapGamePlayController>()) {
    _combinationListener =
        _play.on(TQSwapGamePlayController::COMBINATION_PLAYED,
                 [this](const GemCombinationModel* combination) { chargeWith(*combination); });
}

// ---- A level

void SkillsController::beginLevel() {
    std::vector<int> skills;
    for (const SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = dataOf(skill))
            skills.push_back(data->id);
    _charges.beginLevel(skills);
}

void SkillsController::levelStarted(const Json& answer) {
    const Json& charges = ObjectUtil::getValueByKeys(answer, {"color_skills"});
    for (const SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = dataOf(skill); data && charges.is_object())
            _charges.correctStart(data->id, ObjectUtil::integer(charges, std::to_string(data->id)),
                                  data->count);
    tellCharges();
}

void SkillsController::endLevel() {
    forgetUse();
    _charges.endLevel();
}

void SkillsController::playerCame() {
    _charges.forgetLevel();
    beginLevel();
}

std::map<int, int> SkillsController::chargesToKeep() const {
    std::map<int, int> charges;
    for (const SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = dataOf(skill); data && data->id != 0)
            if (const auto order = _orders.find(data->id); order == _orders.end() || order->second.expired())
                charges[data->id] = charge(skill).value_or(0);
    return charges;
}

// ---- What the hero can do

const HeroSkillVO* SkillsController::dataOf(SkillKind skill) const {
    const HeroDataVO* hero = _heroes.activeHero();
    return hero ? &hero->skill(skill) : nullptr;
}

std::optional<int> SkillsController::charge(SkillKind skill) const {
    const HeroSkillVO* data = dataOf(skill);
    return data ? _charges.of(data->id) : std::nullopt;
}

bool SkillsController::isLearnt(SkillKind skill) const {
    const HeroDataVO* hero = _heroes.activeHero();
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    return hero && hero->minLevelUser < player.level() && hero->level >= skill;
}

SkillState SkillsController::stateOf(SkillKind skill) const {
    if (isInUse() && _use->skill.skill == skill)
        return _use->isAimed ? SkillState::AIMED : SkillState::ACTING;
    if (!isLearnt(skill))
        return SkillState::NOT_LEARNT;
    const int charged = charge(skill).value_or(0);
    return charged > 0 && charged >= dataOf(skill)->count ? SkillState::READY : SkillState::CHARGING;
}

// ---- Charging

void SkillsController::setCharge(SkillKind skill, int count) {
    if (const HeroSkillVO* data = dataOf(skill))
        _charges.set(data->id, count);
}

void SkillsController::fill(SkillKind skill) {
    if (const HeroSkillVO* data = dataOf(skill))
        bought(data->id, data->count);
}

void SkillsController::tellCharges() {
    if (!_heroes.getActivatedHero().empty())
        dispatch(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL);
}

void SkillsController::chargeWith(const GemCombinationModel& combination) {
    const HeroTypes::Hero* type = HeroTypes::find(_heroes.getActivatedHero());
    if (!type || _play.isBonusGame())
        return;
    HeroSkillIncrement increment{combination, {}};
    bool isAnyReady = false;
    for (const SkillKind skill : SKILL_KINDS) {
        const int color = type->skill(skill).color;
        const auto matched = std::ranges::count(combination.gems(), color, &BaseGemModel::type);
        if (const int added = addCharge(skill, static_cast<int>(matched))) {
            increment.incrementData[skill][color] = added;
            isAnyReady |= isReady(skill);
        }
    }
    if (isAnyReady)
        _systemManager.audioManager()->playSound(AudioName::HERO_SKILL);
    if (!increment.incrementData.empty())
        dispatch(HeroSkillEvent::INCREMENT_ACTIVE_SKILL, increment);
}

int SkillsController::addCharge(SkillKind skill, int matchedGems) {
    const std::optional<int> charged = charge(skill);
    if (matchedGems == 0 || !charged || !isLearnt(skill))
        return 0;
    const int added = std::min(matchedGems, std::max(0, dataOf(skill)->count - *charged));
    setCharge(skill, *charged + added);
    return added;
}

// ---- Firing

void SkillsController::fire(SkillKind skill) {
    if (isInUse() || !isReady(skill))
        return;
    const std::string& hero = _heroes.getActivatedHero();
    auto command = std::dynamic_pointer_cast<ISkillCommand>(
        _play.runBoosterOrSkillCommand(HeroTypes::find(hero)->skill(skill).name));
    Log::info(LOG, this, hero, "uses the", HeroTypes::getSkillNameById(skill));
    if (!command)
        return;
    _use =
        Use{.skill = {hero, skill},
            .command = command,
            .listener = command->on(ISkillCommand::NEWS, [this](ISkillCommand::News news) { heard(news); }),
            .isAimed = !command->needToRun()};
    dispatch(HeroSkillEvent::ACTIVATION_START, HeroSkillUse(_use->skill));
    if (_use && _use->command == command && command->needToRun())
        command->run(); // it may end at once
}

void SkillsController::heard(ISkillCommand::News news) {
    using enum ISkillCommand::News;
    const HeroSkillUse skill = _use->skill;
    switch (news) {
    case STEP:
        return dispatch(HeroSkillEvent::ACTIVATION_STEP, skill);
    case APPLIED:
        return dispatch(HeroSkillEvent::ACTIVATION_APPLY, skill);
    case ACTS:
        _use->isAimed = false;
        return dispatch(HeroSkillEvent::ANIMATION_TRIGGER, skill);
    case DONE:
        forgetUse();
        spendCharge(skill.skill);
        return dispatch(HeroSkillEvent::ACTIVATION_COMPLETE, skill);
    case CANCELLED:
        forgetUse();
        return dispatch(HeroSkillEvent::ACTIVATION_CANCEL, skill);
    }
}

void SkillsController::spendCharge(SkillKind skill) {
    if (const HeroSkillVO* data = dataOf(skill)) {
        const int left = std::max(0, charge(skill).value_or(0) - data->count);
        setCharge(skill, left);
        if (left == 0 && data->id != 0)
            _heroes.modelHeroes().removeCounterSkill(data->id);
    }
    tellCharges();
}

// One that goes on while the player plays ends by itself.
bool SkillsController::cancelUse() {
    if (!isInUse())
        return false;
    if (const auto command = _use->command; !command->needToRun())
        command->cancel();
    return true;
}

void SkillsController::forgetUse() {
    std::exchange(_use, std::nullopt);
}

// ---- Buying

void SkillsController::buyCharge(SkillKind skill, bool isFree) {
    const HeroTypes::Hero* type = HeroTypes::find(_heroes.getActivatedHero());
    const HeroSkillVO* data = dataOf(skill);
    if (!type || !data)
        return;
    if (isFree)
        return fill(skill);
    auto& shop = *_systemManager.getController<ShopController>();
    const StuffItem item = shop.stuffShopModel().getStuffByNameFromSkillList(type->skill(skill).name);
    if (!item)
        return Log::info(LOG, this, "the shop has no", type->skill(skill).name);
    const auto order = std::make_shared<char>();
    _orders[data->id] = order;
    // A slow answer may find another hero chosen. The charge goes to the hero it was bought for.
    const auto done = [this, id = data->id, order](const ServerAnswer& answer) {
        const Json& charge = ObjectUtil::getValueByKeys(answer.data, {"updated_color_skill"});
        if (!answer.ok())
            Log::error(LOG, this, "a charge was not sold:", answer.error);
        else if (!charge.is_null())
            bought(id, ObjectUtil::toInteger(charge));
    };
    // It is nothing to whoever plays next.
    const auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    shop.buyStuff({.item = item,
                   .place = PurchasePlace::LEVEL,
                   .done = _alive.guard(server.whilePlaying().guard(done))});
}

void SkillsController::bought(int skillID, int charge) {
    _charges.set(skillID, charge);
    tellCharges();
}
