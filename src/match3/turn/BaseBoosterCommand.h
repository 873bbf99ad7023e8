// A booster or a hero's skill in use: the player aims, then applies or cancels it.
#pragma once

#include "match3/mechanics/InteractiveGameCommand.h"

class BaseBoosterCommand : public InteractiveGameCommand {
public:
    // Whether the player chooses a target.
    virtual bool targetable() const { return true; }
    virtual void apply() { dispatch(BoosterEvent::APPLY); }
    // The board stays as it is.
    void cancel();
    bool isCanceled() const { return _isCanceled; }

protected:
    enum class State { NONE, BEGAN, HOVER_ON, HOVER_OFF, USE, END, CANCEL };
    void changeStateAnimation(State state);
    State currentViewState() const { return _state; }
    // What the player sees change with each state.
    virtual void beginAnimation() {}
    virtual void hoverOnAnimation() {}
    virtual void hoverOffAnimation() {}
    virtual void useAnimation() {}
    virtual void endAnimation() {}
    virtual void cancelAnimation() {}

    void targetLost() { dispatch(BoosterEvent::TARGET_IS_LOST); }
    // The end of a cancel, now or later.
    virtual void cancelInternal() { commandComplete(); }

private:
    State _state = State::NONE;
    bool _isCanceled = false;
};
