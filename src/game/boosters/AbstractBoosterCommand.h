// A booster in the player's hand. It follows the finger over the board until it is put to use.
#pragma once

#include "game/PlayStage.h"
#include "game/TargetGlow.h"
#include "match3/turn/BaseBoosterCommand.h"

class BoosterPuppet;

class AbstractBoosterCommand : public BaseBoosterCommand {
public:
    // The puppet, and what it does.
    struct Look {
        const char *puppet, *emerging, *hover, *out, *use;
        float scale = 1;
    };

    AbstractBoosterCommand(std::string id, const PlayStage& stage, const Look& look);
    ~AbstractBoosterCommand() override;

    // The player has taken it. One that needs no target says so here.
    virtual void readyToUse() {}
    virtual bool hasTarget() const { return _target; }
    // From now on the target stays as it is: the player is paying.
    void lockMovingBooster() { _isLocked = true; }
    // It is paid for. It ends by itself.
    void confirmMobileBoosterUse();

protected:
    void executeExt() override;
    void destroyExt() override;
    void beginAnimation() override;
    void hoverOnAnimation() override;
    void hoverOffAnimation() override;
    void useAnimation() override;
    void endAnimation() override;

    virtual void use() = 0;

    CellModel* target() const { return _target; }
    TQGameFieldView* fieldView() const; // none where nobody looks on
    std::shared_ptr<GemView> viewOf(const CellModel& cell) const;
    BoosterPuppet* puppet() const { return _puppet.get(); }
    const PlayStage& stage() const { return _stage; }
    const std::string& id() const { return _id; }

private:
    bool forceTouchHandler() const override { return true; }
    bool isTouchOnBooster(Point global) const override;
    void touchBegan(CellModel*, Point) override {}
    void touchEnd(CellModel* cell, Point global) override;
    void moveCursor(CellModel* cell, Point global) override;
    void updateHoverState(CellModel* cell) override { aim(cell); }
    void aim(CellModel* cell);

    std::string _id;
    const PlayStage& _stage;
    Look _look;
    std::unique_ptr<BoosterPuppet> _puppet;
    CellModel* _target = nullptr;
    TargetGlow _glow;
    bool _isLocked = false;
};
