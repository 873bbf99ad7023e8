/*
 * Leads a booster from aiming to its end. Touches select cells in the behaviour pattern made at
 * the start, and each new state calls one animation hook.
 */
#include "match3/turn/BaseBoosterCommand.h"

void BaseBoosterCommand::executeExt() {
    _behaviorPattern = createPattern();
    session().clock.add(_juggler);
}

void BaseBoosterCommand::destroyExt() {
    session().clock.remove(_juggler.get());
    _juggler->purge();
}

std::unique_ptr<BaseBoosterBehaviorPattern> BaseBoosterCommand::createPattern() {
    return std::make_unique<BaseBoosterBehaviorPattern>(session());
}

void BaseBoosterCommand::touchHover(CellModel* cell, Point global) {
    // Kept even for a touch on the booster itself, which selects nothing and leaves the cursor
    // alone.
    behaviorPattern().touchMove = global;
    if (isTouchOnBooster(global))
        return;
    behaviorPattern().select(cell, true);
    moveCursor(cell, global);
    updateHoverState(cell);
}

void BaseBoosterCommand::cancel() {
    if (_isCanceled || !isRunning())
        return;
    _isCanceled = true;
    // Dropped first, so the completion that `cancelInternal` brings does not reach whoever waits
    // for a result.
    dropCallback();
    dispatch(BoosterEvent::CANCEL);
    changeStateAnimation(State::CANCEL);
    cancelInternal();
}

void BaseBoosterCommand::changeStateAnimation(State state) {
    // Set before the hook runs, so that the hook reads the new state from `currentViewState`.
    _state = state;
    switch (state) {
    case State::NONE:
        break;
    case State::BEGAN:
        beginAnimation();
        break;
    case State::HOVER_ON:
        hoverOnAnimation();
        break;
    case State::HOVER_OFF:
        hoverOffAnimation();
        break;
    case State::USE:
        useAnimation();
        break;
    case State::END:
        endAnimation();
        break;
    case State::CANCEL:
        cancelAnimation();
        break;
    }
}
