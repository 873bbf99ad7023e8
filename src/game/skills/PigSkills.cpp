/*
 * One skill clears a chain of gems drawn by finger, the other freezes the counter for some
 * seconds. The chain goes through _stroke: the first touch on a gem puts it in the chain, lifting
 * the finger there makes the next stroke the drawing one, and lifting after that either clears the
 * chain or puts the skill back. The freeze hands its work to a pattern that calls back on each
 * tick and at the end, and the command passes the ticks to its animation.
 */
#include "game/skills/PigSkills.h"

#include "core/Log.h"
#include "match3/mechanics/patterns/ChainGemMechanicPattern.h"
#include "match3/mechanics/patterns/FreezeTimeOrStepsPattern.h"
#include "platform/motion/Tween.h"

#include <numbers>

// The chain

std::unique_ptr<BaseBoosterBehaviorPattern> PigsDestroySkillCommand::createPattern() {
    return std::make_unique<ChainGemMechanicPattern>(session());
}

void PigsDestroySkillCommand::executeExt() {
    AbstractHeroSkillCommand::executeExt();
    if (fieldView())
        _view.emplace(stage().pictures(), *fieldView());
}

void PigsDestroySkillCommand::destroyExt() {
    // _hasDimmed is set only after the first gem has joined, so dimOthers finds the front of the
    // chain that it reads.
    if (_hasDimmed)
        dimOthers(false);
    _view.reset();
    AbstractHeroSkillCommand::destroyExt();
}

// A finger that draws beyond the board's edge means the cell at that edge.
CellModel* PigsDestroySkillCommand::cellOfTouch(CellModel* cell, Point global) const {
    if (cell || !_isDrawing || !fieldView())
        return cell;
    // Dividing by the cell size gives column and row. On a board of 8 columns an x of 9.4 becomes
    // 9 and is held at 7; one of -0.5 becomes 0.
    const Point place = fieldView()->cellsGroundLayer().toLocal(global) * (1 / BoardArt::CELL);
    return fieldUtils().getCellAt(std::clamp(static_cast<int>(place.y), 0, fieldUtils().rowCount() - 1),
                                  std::clamp(static_cast<int>(place.x), 0, fieldUtils().columnCount() - 1));
}

// Hovering glows only before the first gem is chosen. During the first stroke movement does
// nothing, so a slipping finger can't draw a chain yet.
void PigsDestroySkillCommand::moveCursor(CellModel* cell, Point global) {
    cell = cellOfTouch(cell, global);
    if (!behaviorPattern().canApplyToCell(cell))
        return;
    if (_stroke == Stroke::SECOND)
        moveChain(*cell);
    else if (_stroke == Stroke::NONE && _view)
        _view->touchHover(cell);
}

// Onto a neighbour of the same colour, or back.
void PigsDestroySkillCommand::moveChain(CellModel& cell) {
    if (cell.gem()->type() != _chain.back()->gem()->type())
        return;
    // With A, B and C in the chain, going back to B drops C, while going to A does nothing, as it
    // is neither the last but one nor new. A new cell must touch the end of the chain.
    if (_chain.size() > 1 && &cell == _chain[_chain.size() - 2]) {
        dropLast();
    } else if (std::ranges::count(_chain, &cell) == 0 && cell.isNeighborCell(*_chain.back())) {
        join(cell);
    }
}

void PigsDestroySkillCommand::join(CellModel& cell) {
    _chain.push_back(&cell);
    if (_view)
        _view->applySelectEffect(cell);
}

// The view needs the last cell, so it is told before the cell leaves the chain. Callers keep at
// least one gem in it.
void PigsDestroySkillCommand::dropLast() {
    if (_view)
        _view->applyDeselectEffect(*_chain.back());
    _chain.pop_back();
}

// A chain that fails ends as a booster does, though nothing has changed and the charge stays.
void PigsDestroySkillCommand::applyToCell(CellModel* cell) {
    // Set before the check of the stroke, because the second stroke comes through here as well and
    // has nothing else to do. A touch beside the board gives false.
    _isDrawing = cell;
    if (_stroke != Stroke::NONE)
        return;
    if (!cell)
        return cancelInternal();
    if (!behaviorPattern().canApplyToCell(cell))
        return;
    _stroke = Stroke::FIRST;
    join(*cell);
    if (!stage().isLessonRunning())
        dimOthers(true);
    say(News::APPLIED);
}

void PigsDestroySkillCommand::released(CellModel* cell, Point global) {
    cell = cellOfTouch(cell, global);
    // A tap beside the board is no stroke: it puts the skill back, as the cross does that lies there.
    if (!std::exchange(_isDrawing, false)) {
        // The first touch beside the board has already cancelled in applyToCell, so only a skill
        // with a chosen gem is put back here.
        if (_stroke != Stroke::NONE && !stage().isLessonRunning())
            cancelInternal();
        return;
    }
    if (!cell)
        return;
    // Two gems are enough. Going back to lift the finger on the first gem is the way to give the
    // chain up: it skips this and cancels below, except in a lesson.
    if (_chain.size() > 1 && cell != _chain.front())
        return explode();
    const auto view = viewOf(*cell);
    const bool isOnGem =
        cell->gem() && GemTypes::isTrueColorType(cell->gem()->type()) && !(view && view->disabled);
    // The first stroke must end on a usable gem of a true colour to count; otherwise it cancels as
    // a fruitless second stroke does.
    if (_stroke == Stroke::SECOND || !isOnGem) {
        if (!stage().isLessonRunning())
            cancelInternal();
    } else if (_stroke == Stroke::FIRST) {
        _stroke = Stroke::SECOND;
    }
}

// The first gem stays chosen, and another stroke may draw the chain.
void PigsDestroySkillCommand::givenUp() {
    _isDrawing = false;
    while (_chain.size() > 1)
        dropLast();
    // A first stroke that is broken off counts as finished. Left at FIRST, the next stroke
    // couldn't draw, as moveCursor extends the chain only in SECOND.
    if (_stroke == Stroke::FIRST)
        _stroke = Stroke::SECOND;
}

void PigsDestroySkillCommand::explode() {
    Log::warn("", this, "PIG DESTROY TRUE!");
    stopAiming();
    // Rays and links go before the pattern is given the cells, in the order they were drawn.
    _view.reset();
    for (CellModel* cell : _chain)
        behaviorPattern().applyToCell(cell);
    say(News::ACTS);
    finish();
}

// The first gem keeps its alpha. Of the others, those that can match or are to be collected go to
// 0.6, and the rest are set to 1; undoing sets them all to 1.
void PigsDestroySkillCommand::dimOthers(bool isDim) {
    _hasDimmed = isDim;
    for (const CellModel* cell : board().cells())
        if (const auto gem = viewOf(*cell); gem && cell != _chain.front())
            gem->setAlpha(isDim && (cell->canMatch() || cell->gem()->isElementToCollect()) ? 0.6f : 1);
}

// The freeze

void PigsUsefulSkillCommand::run() {
    // The animation is made before the pattern starts, so that it is there for the first tick.
    if (view())
        _view.emplace(_stage);
    FreezeTimeOrStepsPattern::Settings settings{.seconds = _seconds,
                                                .timerBombBonus = ADD_TO_BOMBS_TIMER,
                                                .onTick =
                                                    [this](int left) {
                                                        if (_view)
                                                            _view->update(left);
                                                    },
                                                .onComplete = [this] { end(); }};
    // The pattern is kept in a member because its callbacks go on long after run() has returned.
    _freeze = std::make_unique<FreezeTimeOrStepsPattern>(session(), std::move(settings));
    commandComplete(); // the board waits for moves again while the counter is frozen
    _freeze->apply();
}

// Reached only when the freeze is over: ACTS and DONE are held back until then, though
// commandComplete was called at the start.
void PigsUsefulSkillCommand::end() {
    _view.reset();
    say(News::ACTS);
    say(News::DONE);
}
