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
    // Emptied first, so that an answer without counts leaves the charges unknown instead of
    // keeping those of an earlier level or hero.
    _charges.clear();
    if (const Json& counts = ObjectUtil::getValueByKeys(answer, {"color_skills"}); counts.is_object())
        for (SkillKind skill : SKILL_KINDS) {
            const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
            const std::string id = std::to_string(data ? data->id : 0);
            // With counts in the answer both skills get an entry, and from then on `chargeSkill`
            // may add to them.
            _charges[skill] = ObjectUtil::integer(counts, id);
        }
    updateHeroActiveSkill();
}

// Told without any values; whoever listens has to ask for the counts, so they must be stored
// before this is called.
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
    // In the order destroy, useful, the same as that of `getHeroSkillsIdsByHeroName`, so that ids
    // and values can be paired by place.
    for (SkillKind skill : SKILL_KINDS)
        values.push_back(
            currentHeroActiveSkillsCount(skill).value_or(heroesActiveSkillsCount(_activeHero, skill)));
    return values;
}

// Nothing means that the level was not told the charge, which differs from a charge of 0: the
// first can't be added to, the second can.
std::optional<int> HeroesController::currentHeroActiveSkillsCount(SkillKind skill) const {
    const auto found = _charges.find(skill);
    return found == _charges.end() ? std::nullopt : std::optional(found->second);
}

// Writes to the level's own charges and to the model, so that `heroesActiveSkillsCount` gives the
// same number afterwards. The count is taken as it is, without a limit.
void HeroesController::setCurrentHeroActiveSkillsCount(SkillKind skill, int count) {
    _charges[skill] = count;
    if (const HeroSkillVO* data = currentHeroActoveSkillsData(skill))
        _heroes.setSkillCharge(data->id, count);
}

int HeroesController::heroesActiveSkillsCount(std::string_view heroName, SkillKind skill) const {
    const HeroDataVO* hero = getHeroByName(heroName);
    return hero ? _heroes.skillCharge(hero->skill(skill).id) : 0;
}

// The number of the skill serves as the hero's level: the useful skill is 2 and needs a hero of
// level 2 or 3.
bool HeroesController::isSkillAvaliable(SkillKind skill) const {
    const HeroDataVO* hero = activeHero();
    return hero && hero->minLevelUser < player().level() && hero->level >= skill;
}

// Only a full charge will do: with 7 of 10 the skill can't be used yet. An unknown charge counts
// as 0, and 0 is refused even if the skill asks for no charges at all.
bool HeroesController::cantUseSkill(SkillKind skill) const {
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    const int charge = currentHeroActiveSkillsCount(skill).value_or(0);
    if (!data)
        Log::error(LOG, this,
                   "HeroesController::cantUseSkill _currentHeroActoveSkillsData null , skillType =", skill);
    else if (charge == 0)
        Log::log(LOG, this,
                 "HeroesController::cantUseSkill _currentHeroActiveSkillsCount 0 , skillType =", skill);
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

    // Holds a reference to the combination, so listeners must not keep it beyond the dispatch.
    HeroSkillIncrement increment{combination, {}};
    bool isReady = false;
    for (SkillKind skill : SKILL_KINDS) {
        const int color = type->skill(skill).color;
        const auto matched = std::ranges::count(combination.gems(), color, &BaseGemModel::type);
        if (const int added = chargeSkill(skill, static_cast<int>(matched))) {
            increment.incrementData[skill][color] = added;
            // Reached only if this match added something, so a skill that was full before doesn't
            // sound again with each match. Two skills that fill up together give one sound.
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
    // Takes no more than there is room for: with 8 of 10 and 5 gems, 2 are added. A charge already
    // above the limit, say 12 of 10, gets 0 and is not cut down.
    const int added = std::min(matchedGems, std::max(0, activeHero()->skill(skill).count - *charge));
    setCurrentHeroActiveSkillsCount(skill, *charge + added);
    return added;
}

// Firing

void HeroesController::activateSkill(SkillKind skill) {
    // While a skill is active, a second call doesn't start another one, not even of the other
    // kind; it cancels the first where that is possible.
    if (cancelCurrentActiveSkill())
        return;
    // Must be set before the command starts, since `skillComplete` takes the charge from this
    // skill.
    _activeSkill = skill;
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    if (!type || cantUseSkill(skill))
        return;
    const auto command = _play.runBoosterOrSkillCommand(type->skill(skill).name);
    // A command that is no `ISkillCommand` is not followed, so it sends no skill events and costs
    // no charge through `skillComplete`.
    if (auto started = std::dynamic_pointer_cast<ISkillCommand>(command))
        follow(std::move(started));
    Log::info(LOG, this, "HeroesController: Hero:" + _activeHero + "| activated skill:", skill);
}

// Keeps the command and passes its events on as those of the heroes. The listeners come first,
// then the start is told, and only then it runs; a command that ends within `run` would otherwise
// finish unheard and keep its charge.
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
        // Told before the command is let go. No charge is taken on this way.
        dispatch(HeroSkillEvent::ACTIVATION_CANCEL, currentUse());
        deactivateSkill();
    }));
    dispatch(HeroSkillEvent::ACTIVATION_START, currentUse());
    // A listener of the start may have cancelled the skill already, so the command is checked
    // again. The extra pointer keeps it alive while it runs, as its end resets `_command`.
    if (_command && _command->needToRun())
        std::shared_ptr(_command)->run(); // it may end at once
}

// True means that a skill was active, even if it was left to go on, and that the caller should
// start nothing. Otherwise it drops what remains of an earlier command.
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
        // Only the price of one use is taken: 12 charges with a count of 10 leave 2. It never
        // falls below 0.
        const int left = std::max(0, currentHeroActiveSkillsCount(_activeSkill).value_or(0) - data->count);
        setCurrentHeroActiveSkillsCount(_activeSkill, left);
        if (left == 0)
            _heroes.removeCounterSkill(data->id);
    }
    // The new count is stored and told before the end of the skill, so listeners of both events
    // find the charge already reduced.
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
    // Also set when buying, so this must not be called while another skill is active, or that
    // one's end would be charged to this skill.
    _activeSkill = skill;
    const HeroTypes::Hero* type = HeroTypes::find(_activeHero);
    const HeroSkillVO* data = currentHeroActoveSkillsData(skill);
    if (!type || !data)
        return;
    // Fills the charge at once without the shop or the server. The charge is set to the full
    // count, not added to what was there.
    if (isFree)
        return skillBought(_activeHero, skill, data->count);
    const StuffItem item = _shop.stuffShopModel().getStuffByNameFromSkillList(type->skill(skill).name);
    if (!item)
        return Log::info(LOG, this, "Heroes Controller buy active skill has no VO");
    // The hero's name is copied, because `_activeHero` may have changed when the answer comes.
    const auto done = [this, hero = _activeHero, skill](const ServerAnswer& answer) {
        const Json& charge = ObjectUtil::getValueByKeys(answer.data, {"updated_color_skill"});
        if (!answer.ok())
            Log::error(LOG, this, "Bad request of buying of skill . Error", answer.error);
        else if (!charge.is_null())
            skillBought(hero, skill, ObjectUtil::toInteger(charge));
    };
    _shop.buyStuff({.item = item, .place = PurchasePlace::LEVEL, .done = _alive.guard(done)});
}

// A slow answer may find another hero chosen. The charge is his for whom it was bought.
void HeroesController::skillBought(const std::string& heroName, SkillKind skill, int charge) {
    // For the chosen hero both the level's charges and the model are set. For another one only the
    // model is, since `_charges` belongs to the chosen hero.
    if (heroName == _activeHero)
        setCurrentHeroActiveSkillsCount(skill, charge);
    else if (const HeroDataVO* hero = getHeroByName(heroName))
        _heroes.setSkillCharge(hero->skill(skill).id, charge);
    updateHeroActiveSkill();
}
