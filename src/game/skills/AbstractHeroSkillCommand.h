// A hero's skill that the player aims with a finger. A touch that can't be meant for it gives it up, and its
// charge stays.
#pragma once

#include "game/PlayStage.h"
#include "game/TargetGlow.h"
#include "game/skills/SkillEffect.h"
#include "heroes/HeroesController.h"

class AbstractHeroSkillCommand : public ISkillCommand {
public:
    AbstractHeroSkillCommand(HeroesController& heroes, const PlayStage& stage)
        : _heroes(heroes),
          _stage(stage) {}

protected:
    void destroyExt() override;
    void cancelInternal() override;

    // A finger came down, on a cell or beside the board.
    virtual void touched(CellModel* cell) = 0;
    virtual void released(CellModel*) {}
    // The gems that shine under the finger.
    virtual std::vector<CellModel*> reachedFrom(CellModel& cell) { return {&cell}; }

    // The player has chosen: from now on no touch counts, and the hero acts.
    void act();
    bool isActing() const { return _isActing; }
    // The board has changed; a cascade follows.
    void finish();

    const PlayStage& stage() const { return _stage; }
    TQGameFieldView* fieldView() const { return dynamic_cast<TQGameFieldView*>(view()); }
    // Above the gems, in the middle of the cell. None where nobody looks on.
    std::shared_ptr<SkillEffect> addEffect(const CellModel& cell, const char* skeleton,
                                           const char* atlas) const;

private:
    bool forceTouchHandler() const override { return true; }
    bool isTouchOnBooster(Point global) const override;
    void updateHoverState(CellModel* cell) override;
    void touchBegan(CellModel* cell, Point global) override;
    void touchEnd(CellModel* cell, Point global) override;

    HeroesController& _heroes;
    const PlayStage& _stage;
    TargetGlow _glow;
    const CellModel* _hovered = nullptr;
    bool _isActing = false;
};
