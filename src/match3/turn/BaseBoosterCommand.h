// A booster or a hero's skill in use: the player aims at the board, then applies or cancels it.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"
#include "match3/mechanics/queue/InteractiveGameCommand.h"

#include <memory>

class BaseBoosterCommand : public InteractiveGameCommand {
public:
    // Whether the player chooses a target.
    virtual bool targetable() const { return true; }
    virtual void apply() { dispatch(BoosterEvent::APPLY); }
    // The board stays as it is, and no cascade follows. One that has acted can't be taken back.
    void cancel();
    bool isCanceled() const { return _isCanceled; }

protected:
    // A command that overrides these two calls them as well.
    void executeExt() override;
    void destroyExt() override;

    // What it does to the board. The plain one only knows what was touched.
    virtual std::unique_ptr<BaseBoosterBehaviorPattern> createPattern();
    BaseBoosterBehaviorPattern& behaviorPattern() const { return *_behaviorPattern; }

    // Whether a touch is none of the board's, such as one on the booster's own button.
    virtual bool isTouchOnBooster(Point) const { return true; }
    virtual void moveCursor(CellModel*, Point) {}
    virtual void updateHoverState(CellModel*) {}
    void touchHover(CellModel* cell, Point global) final;
    void touchMoved(CellModel* cell, Point global) final { touchHover(cell, global); }
    void touchBegan(CellModel* cell, Point) override { behaviorPattern().select(cell); }
    void touchEnd(CellModel* cell, Point) override { behaviorPattern().select(cell); }

    // What the player sees of it changes with each state.
    enum class State { NONE, BEGAN, HOVER_ON, HOVER_OFF, USE, END, CANCEL };
    void changeStateAnimation(State state);
    State currentViewState() const { return _state; }
    virtual void beginAnimation() {}
    virtual void hoverOnAnimation() {}
    virtual void hoverOffAnimation() {}
    virtual void useAnimation() {}
    virtual void endAnimation() {}
    virtual void cancelAnimation() {}

    void targetLost() { dispatch(BoosterEvent::TARGET_IS_LOST); }
    // The end of a cancel, now or later.
    virtual void cancelInternal() { commandComplete(); }

    // Ends with the command, and whatever moves or waits on it.
    const std::shared_ptr<Clock> _juggler = std::make_shared<Clock>();

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> _behaviorPattern; // what it does may end the level
    State _state = State::NONE;
    bool _isCanceled = false;
};
