// A booster in the player's hand. It follows the finger over the board until it is put to use.
#pragma once

#include "match3/turn/BaseBoosterCommand.h"
#include "resource/AssetManagerExt.h"

#include <optional>

class BoosterPuppet;
class GemView;
class TQGameFieldView;

// What boosters need of the screen around the board.
struct BoosterStage {
    Pack pack; // with their puppets
    // Whether a touch is meant for the buttons that a booster is used or put back with.
    std::function<bool(Point global)> isOnBar;
    std::function<std::optional<Point>(const std::string& id)> buttonCentre; // on the stage
};

class AbstractBoosterCommand : public BaseBoosterCommand {
public:
    // The puppet, and what it does.
    struct Look {
        const char *puppet, *emerging, *hover, *out, *use;
        float scale = 1;
    };

    AbstractBoosterCommand(std::string id, const BoosterStage& stage, const Look& look);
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
    const BoosterStage& stage() const { return _stage; }
    const std::string& id() const { return _id; }

private:
    bool forceTouchHandler() const override { return true; }
    bool isTouchOnBooster(Point global) const override;
    void touchBegan(CellModel*, Point) override {}
    void touchEnd(CellModel* cell, Point global) override;
    void moveCursor(CellModel* cell, Point global) override;
    void updateHoverState(CellModel* cell) override { aim(cell); }
    void aim(CellModel* cell);
    void stopGlow();

    std::string _id;
    const BoosterStage& _stage;
    Look _look;
    std::unique_ptr<BoosterPuppet> _puppet;
    CellModel* _target = nullptr;
    std::vector<std::shared_ptr<GemView>> _glowing; // what a use would reach
    bool _isLocked = false;
};
