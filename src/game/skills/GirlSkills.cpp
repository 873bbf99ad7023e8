/*
 * Two hero skills live here: one bursts three picked gems, the other mends one cell. Both let a
 * pattern decide which cells count and change the board, while the command plays the animation and
 * sound. When the choice is complete, aiming stops first, and the board changes in a last step
 * that runs either at the animation's end or at once when there is nothing to show.
 */
#include "game/skills/GirlSkills.h"

#include "core/Log.h"
#include "match3/art/BoardSound.h"
#include "match3/mechanics/patterns/CreateCellPattern.h"
#include "match3/mechanics/patterns/SelectiveExplosionPattern.h"

// Three chosen gems

std::unique_ptr<BaseBoosterBehaviorPattern> GirlDestroySkillCommand::createPattern() {
    return std::make_unique<SelectiveExplosionPattern>(session(), MAX_TO_REMOVE);
}

// The pattern has its list of picks up to date when this is called, so a cell that isn't in it was
// refused, and the skill is put back.
void GirlDestroySkillCommand::applyToCell(CellModel* cell) {
    const std::vector<CellModel*> picked = behaviorPattern().getTargetCells();
    if (std::ranges::count(picked, cell) == 0)
        return cancelOutsideLessons();
    BoardSound::play(AudioName::SKILL_HAT1);
    if (fieldView() && !_animation)
        _animation.emplace(stage().pictures(), *fieldView());
    if (_animation)
        _animation->playSelectGemAnimation(fieldView()->getCellCenterPoint(cell->position()));
    say(News::STEP);
    // With a limit of 3, the lists of one and two gems end here after their sound and glow, and
    // the third goes on to the burst.
    if (picked.size() < MAX_TO_REMOVE)
        return;
    stopAiming();
    say(News::ACTS);
    if (_animation)
        _animation->playBeamAnimations([this] { burst(); });
    else
        burst();
}

void GirlDestroySkillCommand::burst() {
    Log::warn("", this, "GIRL DESTROY TRUE!");
    behaviorPattern().apply();
    finish();
}

void GirlDestroySkillCommand::destroyExt() {
    if (_animation)
        _animation->clearGemAnimations();
    AbstractHeroSkillCommand::destroyExt();
}

// A new cell

std::unique_ptr<BaseBoosterBehaviorPattern> GirlUsefulSkillCommand::createPattern() {
    return std::make_unique<CreateCellPattern>(session());
}

// The base must start first; then the cells that can be mended are marked for the player.
void GirlUsefulSkillCommand::executeExt() {
    AbstractHeroSkillCommand::executeExt();
    if (!fieldView())
        return;
    _animation.emplace(stage().pictures(), *fieldView());
    _animation->showHelpers(behaviorPattern().getTargetCells());
}

// Letting go of the hold gives the boosters back their look, also when the skill ends in the
// middle of the flight.
void GirlUsefulSkillCommand::destroyExt() {
    _greyBoosters.reset();
    _animation.reset();
    AbstractHeroSkillCommand::destroyExt();
}

void GirlUsefulSkillCommand::updateHoverState(CellModel* cell) {
    if (_animation)
        _animation->highlight(cell);
}

// Boosters are greyed before the flight starts and stay so until destroyExt, since the board
// changes only on landing.
void GirlUsefulSkillCommand::applyToCell(CellModel* cell) {
    if (!behaviorPattern().canApplyToCell(cell))
        return cancel();
    stopAiming();
    _greyBoosters = stage().greyOutBoosters();
    say(News::ACTS);
    say(News::APPLIED);
    // The place of the button is optional. Without it the flight has no start, so the cell is
    // mended at once.
    const auto button = stage().usefulButtonPosition();
    if (_animation && button)
        _animation->playFlyAnimation(*button, *cell, [this, cell] { mend(*cell); });
    else
        mend(*cell);
}

// The sound belongs to the moment the cell appears, not to the tap.
void GirlUsefulSkillCommand::mend(CellModel& cell) {
    behaviorPattern().applyToCell(&cell);
    BoardSound::play(AudioName::SKILL_HAT2);
    finish();
}
