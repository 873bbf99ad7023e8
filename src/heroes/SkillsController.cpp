/*
 * Charges the active hero's skills from matched gems, fires them on the board and buys charges in
 * the shop. A played combination raises the counts in SkillCharges and is announced as an
 * increment. Firing stores the running command in _use together with a listener; the command's
 * news comes back through heard, which passes it on as HeroSkillEvents and spends the charge when
 * the skill is done. A level is framed by beginLevel and endLevel, and the server's answer to its
 * start corrects the counts in between.
 */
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

// _charges refers to the object inside HeroesModel, so what the server tells there is seen here
// without copying. It is taken from _heroes, which therefore must be initialised before it.
SkillsController::SkillsController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _heroes(*systemManager.getController<HeroesController>()),
      _charges(_heroes.modelHeroes().colorSkills()),
      _play(*systemManager.getController<TQSwapGamePlayController>()) {
    _combinationListener =
        _play.on(TQSwapGamePlayController::COMBINATION_PLAYED,
                 [this](const GemCombinationModel* combination) { chargeCurrentHeroSkill(*combination); });
}

// ---- A level

void SkillsController::beginLevel() {
    _charges.beginLevel(_heroes.getCurrentHeroSkillsIds());
}

void SkillsController::parseCurrentHeroActiveSkillsValues(const Json& answer) {
    const Json& charges = ObjectUtil::getValueByKeys(answer, {"color_skills"});
    // The skill's full charge is passed as the upper limit. If the answer holds no object of
    // charges, nothing is corrected, but the update below is still sent.
    for (const SkillKind skill : SKILL_KINDS)
        if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill); data && charges.is_object())
            _charges.correctStart(data->id, ObjectUtil::integer(charges, std::to_string(data->id)),
                                  data->count);
    updateHeroActiveSkill();
}

void SkillsController::endLevel() {
    deactivateSkill();
    _charges.endLevel();
}

void SkillsController::playerCame() {
    // Must come before beginLevel, which would otherwise write the former player's level charges
    // into those told for the new one.
    _charges.forgetLevel();
    beginLevel();
}

std::map<int, int> SkillsController::getCurrentHeroActiveSkillsValues() const {
    std::map<int, int> charges;
    for (const int id : _heroes.getCurrentHeroSkillsIds())
        if (const auto order = _orders.find(id); order == _orders.end() || order->second.expired())
            if (const std::optional<int> charge = _charges.of(id))
                charges[id] = *charge;
    return charges;
}

// ---- What the hero can do

const HeroSkillVO* SkillsController::currentHeroActoveSkillsData(SkillKind skill) const {
    const HeroDataVO* hero = _heroes.activeHero();
    return hero ? &hero->skill(skill) : nullptr;
}

std::optional<int> SkillsController::heroesActiveSkillsCount(std::string_view heroName,
                                                             SkillKind skill) const {
    const HeroDataVO* hero = _heroes.getHeroByName(heroName);
    return hero ? _charges.of(hero->skill(skill).id) : std::nullopt;
}

std::optional<int> SkillsController::currentHeroActiveSkillsCount(SkillKind skill) const {
    return heroesActiveSkillsCount(_heroes.getActivatedHero(), skill);
}

bool SkillsController::isSkillAvaliable(SkillKind skill) const {
    const HeroDataVO* hero = _heroes.activeHero();
    // The number of a skill kind is also the hero level it needs: a kind of value 2 opens at level
    // 2.
    return hero && hero->level >= skill && _heroes.getAvailabilityHero(_heroes.getActivatedHero());
}

bool SkillsController::cantUseSkill(SkillKind skill) const {
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    const int charge = currentHeroActiveSkillsCount(skill).value_or(0);
    // An unknown charge counts as 0, and 0 is never enough, even for a skill whose full charge is
    // 0.
    return !data || charge == 0 || charge < data->count;
}

bool SkillsController::isAimed(SkillKind skill) const {
    return isSkillActivated() && _use->isAimed && _use->skill.skill == skill;
}

// ---- Charging

void SkillsController::setCurrentHeroActiveSkillsCount(SkillKind skill, int count) {
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill))
        _charges.set(data->id, count);
}

void SkillsController::fill(SkillKind skill) {
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill))
        bought(data->id, data->count);
}

void SkillsController::updateHeroActiveSkill() {
    if (!_heroes.getActivatedHero().empty())
        dispatch(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL);
}

void SkillsController::chargeCurrentHeroSkill(const GemCombinationModel& combination) {
    const HeroTypes::Hero* type = HeroTypes::find(_heroes.getActivatedHero());
    if (!type || _play.isBonusGame())
        return;
    HeroSkillIncrement increment{combination, {}};
    bool isAnyReady = false;
    for (const SkillKind skill : SKILL_KINDS) {
        const int color = type->skill(skill).color;
        const auto matched = std::ranges::count(combination.gems(), color, &BaseGemModel::type);
        // A skill that gained nothing gets no entry, so the increment names just those that grew.
        if (const int added = addCharge(skill, static_cast<int>(matched))) {
            increment.incrementData[skill][color] = added;
            // Something was added, so the skill was not full before. The sound thus marks the
            // moment of filling, and plays once even if several skills fill together.
            isAnyReady |= !cantUseSkill(skill);
        }
    }
    if (isAnyReady)
        _systemManager.audioManager()->playSound(AudioName::HERO_SKILL);
    if (!increment.incrementData.empty())
        dispatch(HeroSkillEvent::INCREMENT_ACTIVE_SKILL, increment);
}

int SkillsController::addCharge(SkillKind skill, int matchedGems) {
    const std::optional<int> charged = currentHeroActiveSkillsCount(skill);
    if (matchedGems == 0 || !charged || !isSkillAvaliable(skill))
        return 0;
    // Only what still fits is added: 5 matched gems at 8 of 10 add 2. The outer max keeps a charge
    // above full, such as 12 of 10, from being lowered. The skill's data can't be null here, as
    // isSkillAvaliable has already required an active hero.
    const int added =
        std::min(matchedGems, std::max(0, currentHeroActoveSkillsData(skill)->count - *charged));
    setCurrentHeroActiveSkillsCount(skill, *charged + added);
    return added;
}

// ---- Firing

void SkillsController::activateSkill(SkillKind skill) {
    // While any skill is in use, a press only tries to cancel it and starts nothing, even if it
    // was meant for another skill.
    if (cancelCurrentActiveSkill() || cantUseSkill(skill))
        return;
    const std::string& hero = _heroes.getActivatedHero();
    auto command = std::dynamic_pointer_cast<ISkillCommand>(
        _play.runBoosterOrSkillCommand(HeroTypes::find(hero)->skill(skill).name));
    Log::info(LOG, this,
              "HeroesController: Hero:" + hero + "| activated skill:", HeroTypes::getSkillNameById(skill));
    // Null where the board gave no command or one of another type; then no use begins and no
    // charge is spent.
    if (!command)
        return;
    // The listener is in place before the start is announced and before run, so news sent during
    // either is heard.
    _use =
        Use{.skill = {hero, skill},
            .command = command,
            .listener = command->on(ISkillCommand::NEWS, [this](ISkillCommand::News news) { heard(news); }),
            .isAimed = !command->needToRun()};
    dispatch(HeroSkillEvent::ACTIVATION_START, HeroSkillUse(_use->skill));
    // Listeners of ACTIVATION_START may have cancelled the skill or begun another, so it runs only
    // if it is still the one in use.
    if (_use && _use->command == command && command->needToRun())
        command->run(); // it may end at once
}

void SkillsController::heard(ISkillCommand::News news) {
    using enum ISkillCommand::News;
    // A copy, because deactivateSkill empties _use before the last events are sent.
    const HeroSkillUse skill = _use->skill;
    switch (news) {
    case STEP:
        return dispatch(HeroSkillEvent::ACTIVATION_STEP, skill);
    case APPLIED:
        return onHeroSkillCommandApply();
    case ACTS:
        _use->isAimed = false;
        return dispatch(HeroSkillEvent::ANIMATION_TRIGGER, skill);
    case DONE:
        // The use ends before the charge is spent, so whoever hears the updates finds no skill in
        // use.
        deactivateSkill();
        spendCharge(skill.skill);
        return dispatch(HeroSkillEvent::ACTIVATION_COMPLETE, skill);
    case CANCELLED:
        deactivateSkill();
        return dispatch(HeroSkillEvent::ACTIVATION_CANCEL, skill);
    }
}

void SkillsController::onHeroSkillCommandApply() {
    dispatch(HeroSkillEvent::ACTIVATION_APPLY, HeroSkillUse(_use->skill));
}

void SkillsController::spendCharge(SkillKind skill) {
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill)) {
        // Firing costs one full charge and keeps the surplus: 12 with a full charge of 10 leaves
        // 2. The server is sent the removal only when nothing is left.
        const int left = std::max(0, currentHeroActiveSkillsCount(skill).value_or(0) - data->count);
        setCurrentHeroActiveSkillsCount(skill, left);
        if (left == 0 && data->id != 0)
            _heroes.modelHeroes().removeCounterSkill(data->id);
    }
    updateHeroActiveSkill();
}

// One that goes on while the player plays ends by itself.
bool SkillsController::cancelCurrentActiveSkill() {
    if (!isSkillActivated())
        return false;
    // The local copy keeps the command alive through cancel, since its CANCELLED news empties
    // _use. A command that needs to run is left alone, yet the answer is still true, so
    // activateSkill starts nothing beside it.
    if (const auto command = _use->command; !command->needToRun())
        command->cancel();
    return true;
}

void SkillsController::deactivateSkill() {
    // The old use is destroyed only after _use has been emptied.
    std::exchange(_use, std::nullopt);
}

// ---- Buying

StuffItem SkillsController::chargeItem(SkillKind skill) const {
    const HeroTypes::Hero* hero = HeroTypes::find(_heroes.getActivatedHero());
    const StuffShopModel& items = _systemManager.getController<ShopController>()->stuffShopModel();
    return hero ? items.getStuffByNameFromSkillList(hero->skill(skill).name) : nullptr;
}

void SkillsController::activateSkillInCredit(SkillKind skill, bool isFree) {
    const HeroTypes::Hero* type = HeroTypes::find(_heroes.getActivatedHero());
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    if (!type || !data)
        return;
    // A free charge needs no shop item, so it is given before the item is looked up.
    if (isFree)
        return fill(skill);
    const StuffItem item = chargeItem(skill);
    if (!item)
        return Log::info(LOG, this, "Heroes Controller buy active skill has no VO", type->skill(skill).name);
    // The char carries no value; only its lifetime counts. The callback holds it and _orders
    // watches it, so the order closes by itself once the last copy of the callback is gone,
    // whether or not an answer came.
    const auto order = std::make_shared<char>();
    _orders[data->id] = order;
    // A slow answer may find another hero chosen. The charge goes to the hero it was bought for.
    const auto done = [this, id = data->id, order](const ServerAnswer& answer) {
        const Json& charge = ObjectUtil::getValueByKeys(answer.data, {"updated_color_skill"});
        // An error is logged and leaves the charge alone, and so does a good answer that names no
        // new charge.
        if (!answer.ok())
            Log::error(LOG, this, "Bad request of buying of skill . Error", answer.error);
        else if (!charge.is_null())
            bought(id, ObjectUtil::toInteger(charge));
    };
    // It is nothing to whoever plays next.
    const auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    _systemManager.getController<ShopController>()->buyStuff(
        {.item = item,
         .place = PurchasePlace::LEVEL,
         .done = _alive.guard(server.whilePlaying().guard(done))});
}

void SkillsController::bought(int skillID, int charge) {
    // The number is the new total, not an addition. It goes to the level's charges if the skill is
    // being played there, otherwise to the told ones.
    _charges.set(skillID, charge);
    updateHeroActiveSkill();
}
