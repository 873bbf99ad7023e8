/*
 * Two hero skills are run here, each as a command over a pattern that knows the target cells and
 * changes the board. The command adds what the player sees and hears around it and reports the
 * steps as news. The cross does all its work within one accepted tap. The exchange gathers two
 * picks first, and where it has an animation, the gems change places only when the beams are done.
 */
#include "game/skills/CatSkills.h"

#include "core/Log.h"
#include "match3/art/BoardSound.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/mechanics/patterns/GemsSwapPattern.h"

// The cross

std::unique_ptr<BaseBoosterBehaviorPattern> CatDestroySkillCommand::createPattern() {
    return std::make_unique<ExplosionPattern>(session(), ExplosionPattern::CROSS_EXPLOSION);
}

// The cross is rebuilt only when the finger comes to another cell, so the rocking doesn't start
// again with every small move. A disabled gem leaves the last cross as it is.
void CatDestroySkillCommand::updateHoverState(CellModel* cell) {
    constexpr double ROCK_DELAY = 0.1;
    if (!behaviorPattern().canHoverEntity(cell))
        return _cross.clear();
    const auto gem = viewOf(*cell);
    if (cell == _hoverCell || (gem && gem->disabled))
        return;
    _hoverCell = cell;
    _cross.clear();
    for (const CellModel* reached : behaviorPattern().getTargetCells())
        _cross.addRocking(fieldView(), *reached, ROCK_DELAY);
}

// A refused tap has three outcomes: beside the board it cancels unless a lesson runs, on a gem it
// cancels, and on a cell without a gem it does nothing and the skill stays aimed.
void CatDestroySkillCommand::applyToCell(CellModel* cell) {
    if (!behaviorPattern().canApplyToCell(cell)) {
        if (!cell)
            cancelOutsideLessons();
        else if (cell->gem())
            cancel();
        return;
    }
    // In a lesson a gem drawn half transparent is not to be chosen: at alpha 0.6 the tap is
    // ignored.
    if (const auto gem = viewOf(*cell); gem && gem->alpha() < 1 && stage().isLessonRunning())
        return;
    _cross.clear();
    behaviorPattern().getTargetCells();
    behaviorPattern().apply();
    Log::warn("", this, "CAT DESTROY TRUE!");
    say(News::APPLIED);
    commandComplete();
    say(News::ACTS);
    say(News::DONE);
}

void CatDestroySkillCommand::destroyExt() {
    _cross.clear();
    AbstractHeroSkillCommand::destroyExt();
}

// The exchange

std::unique_ptr<BaseBoosterBehaviorPattern> CatUsefulSkillCommand::createPattern() {
    return std::make_unique<GemsSwapPattern>(session());
}

// The cell of the tap is not used, as the pattern's list already holds the choice: two places,
// null until filled. The first tap finds chosen[0] and stops at the flag; the next one passes it
// and needs chosen[1], or the skill is put back.
void CatUsefulSkillCommand::applyToCell(CellModel*) {
    const std::vector<CellModel*> chosen = behaviorPattern().getTargetCells();
    // The flag changes only when there is a first gem, because && skips the exchange otherwise.
    if (chosen[0] && !std::exchange(_hasFirstGem, true))
        return pick(*chosen[0]);
    if (!chosen[1])
        return cancelOutsideLessons();
    pick(*chosen[1]);
    stopAiming();
    say(News::ACTS);
    say(News::APPLIED);
    if (_animation)
        _animation->playBeamAnimations([this] { swap(); });
    else
        swap();
}

void CatUsefulSkillCommand::pick(const CellModel& cell) {
    BoardSound::play(AudioName::SKILL_CAT2);
    if (!fieldView())
        return;
    // Made at the first pick and kept, so that one animation has both places when the beams start.
    if (!_animation)
        _animation.emplace(stage().pictures(), *fieldView());
    _animation->playSelectGemAnimation(fieldView()->getCellCenterPoint(cell.position()));
}

// The models change places first. Each view is then looked up by its cell's new gem and put on
// that cell's centre, so board and picture agree before the pattern applies.
void CatUsefulSkillCommand::swap() {
    const std::vector<CellModel*> chosen = behaviorPattern().getTargetCells();
    CellModel::swapGems(*chosen[0], *chosen[1]);
    for (const CellModel* cell : chosen)
        if (const auto gem = viewOf(*cell)) {
            gem->stopAnimation();
            gem->setPosition(fieldView()->getCellCenterPoint(cell->position()));
        }
    behaviorPattern().apply();
    commandComplete();
    say(News::DONE);
}

void CatUsefulSkillCommand::destroyExt() {
    if (_animation)
        _animation->clearGemAnimations();
    AbstractHeroSkillCommand::destroyExt();
}
