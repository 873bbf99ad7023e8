// A booster in the player's hand. It follows the finger over the board until it is put to use.
#pragma once

#include "game/boosters/AimedCommand.h"
#include "game/boosters/BoosterViews.h"
#include "game/boosters/TargetGlow.h"

class AbstractBoosterCommand : public AimedCommand<BaseBoosterCommand> {
public:
    AbstractBoosterCommand(std::string id, PlayStage& stage) : AimedCommand(stage), _id(std::move(id)) {}

    // Called when the player has taken it. One that needs no aim reports its target at once.
    virtual void readyToUse() {}
    virtual bool hasTarget() const { return _target; }
    // From now on the target stays as it is, because the player is paying.
    void lockMovingBooster() { _isLocked = true; }
    // It is paid for, acts, and ends by itself.
    void confirmMobileBoosterUse();

    // Nothing in the game calls these two yet.
    void apply() override;   // ends it from outside, unless it is being paid for or acts
    void hideUnderDialogs(); // keeps its puppet out of sight while a dialog is shown

protected:
    void executeExt() override;
    void destroyExt() override;
    void cancelInternal() override;
    void endAnimation() override;
    void updateHoverState(CellModel* cell) override;
    void touchBegan(CellModel*, Point) override {}

    void finalize(); // it has acted, and the board may fall
    virtual void onTargetIsLost() { targetLost(); }
    virtual void onResize() {}

    CellModel* target() const { return _target; }
    bool isLocked() const { return _isLocked; }
    bool isPaid() const { return _isPaid; }
    Point middleOfBoard() const; // on the stage

    std::shared_ptr<BoosterAnimationView> _cursor; // none where nobody looks on
    TargetGlow _glow;

private:
    bool isTouchOnBooster(Point global) const override;
    void touchEnd(CellModel* cell, Point global) override;
    void touchCancelled(Point global) override;
    void moveCursor(CellModel* cell, Point global) override;

    std::string _id;
    CellModel* _target = nullptr;
    bool _isLocked = false, _isPaid = false;
    std::vector<Listener> _listeners;
};
