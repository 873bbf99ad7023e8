/*
 * Registers the six skill commands by name and carries the aiming that they share. While
 * `_isAiming` is true, touches are passed to the subclass, which chooses a cell, calls
 * `stopAiming` and ends with `finish`. Cancelling ends the command with other news. At most one
 * gem is lit at a time, and `_lastHoveredGemView` remembers which.
 */
#include "game/skills/AbstractHeroSkillCommand.h"

#include "core/Log.h"
#include "game/skills/CatSkills.h"
#include "game/skills/GirlSkills.h"
#include "game/skills/PigSkills.h"
#include "heroes/SkillsController.h"
#include "match3/turn/TQSwapGamePlayController.h"

void addSkillCommands(TQSwapGamePlayController& play, const SkillsController& skills,
                      const PlayStage::Finder& stage) {
    const auto add = [&]<class Command>(const char* name, std::type_identity<Command>) {
        // The finder is copied, and the stage is looked up only when a command is made, not at
        // registration.
        play.addBoosterType(name, [stage] { return std::make_shared<Command>(stage()); });
    };
    add("cat_1", std::type_identity<CatDestroySkillCommand>());
    add("cat_2", std::type_identity<CatUsefulSkillCommand>());
    add("redhat_1", std::type_identity<GirlDestroySkillCommand>());
    add("redhat_2", std::type_identity<GirlUsefulSkillCommand>());
    add("pig_1", std::type_identity<PigsDestroySkillCommand>());
    play.addBoosterType("pig_2", [&skills, stage] {
        // The cooldown is read when the command is made, and without skill data it is 0. `skills`
        // is held by reference, so it must outlive the registered maker.
        const HeroSkillVO* skill = skills.currentHeroActoveSkillsData(HeroTypes::USEFUL_SKILL);
        return std::make_shared<PigsUsefulSkillCommand>(stage(), skill ? skill->coolDown : 0);
    });
}

void AbstractHeroSkillCommand::run() {
    Log::error(SkillsController::LOG, this, "must override executeExt ");
}

void AbstractHeroSkillCommand::destroyExt() {
    // The lit gem gets its normal blend back before the base class tears the command down.
    stopAiming();
    BaseBoosterCommand::destroyExt();
}

void AbstractHeroSkillCommand::cancelInternal() {
    say(News::CANCELLED);
    commandComplete();
}

void AbstractHeroSkillCommand::cancelOutsideLessons() {
    if (!stage().isLessonRunning())
        cancel();
}

void AbstractHeroSkillCommand::stopAiming() {
    _isAiming = false;
    lightGem(nullptr);
}

void AbstractHeroSkillCommand::finish() {
    say(News::DONE);
    commandComplete();
}

// Touches

void AbstractHeroSkillCommand::updateHoverState(CellModel* cell) {
    // `givenUp` passes null, so the pattern must refuse a null cell before it is dereferenced
    // here.
    lightGem(behaviorPattern().canHoverEntity(cell) ? viewOf(*cell) : nullptr);
}

void AbstractHeroSkillCommand::lightGem(std::shared_ptr<GemView> gem) {
    // The old gem is reset before the new one is lit, so a finger that stays on the same gem
    // leaves it lit.
    if (_lastHoveredGemView)
        _lastHoveredGemView->setBlend(Blend::NORMAL);
    if ((_lastHoveredGemView = std::move(gem)))
        _lastHoveredGemView->setBlend(Blend::SCREEN);
}

void AbstractHeroSkillCommand::touchBegan(CellModel* cell, Point) {
    if (!_isAiming)
        return;
    // The pattern learns of the selected cell before the subclass acts on it.
    behaviorPattern().select(cell);
    applyToCell(cell);
}

void AbstractHeroSkillCommand::touchEnd(CellModel* cell, Point global) {
    if (_isAiming)
        released(cell, global);
}

void AbstractHeroSkillCommand::touchCancelled(Point) {
    if (_isAiming)
        givenUp();
}
