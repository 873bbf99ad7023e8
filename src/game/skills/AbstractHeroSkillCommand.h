// A hero's skill that the player aims with a finger. A touch that can't be meant for it gives it up, and its
// charge stays.
#pragma once

#include "game/boosters/AimedCommand.h"
#include "heroes/ISkillCommand.h"

class SkillsController;
class TQSwapGamePlayController;

class AbstractHeroSkillCommand : public AimedCommand<ISkillCommand> {
public:
    using AimedCommand::AimedCommand;

    void run() override;

protected:
    void destroyExt() override;
    void cancelInternal() override;
    void updateHoverState(CellModel* cell) override; // the gem under the finger is lit

    // A finger came down, on a cell or beside the board.
    virtual void applyToCell(CellModel* cell) = 0;
    virtual void released(CellModel*, Point) {} // it may have slipped, so it chooses nothing
    virtual void givenUp() { updateHoverState(nullptr); }

    // The player has chosen, and from now on no touch counts.
    void stopAiming();
    // The board has changed; a cascade follows, and the charge is spent.
    void finish();
    // A lesson never lets the skill that it teaches be given up.
    void cancelOutsideLessons();

private:
    bool isTouchOnBooster(Point) const override { return !_isAiming; }
    void touchBegan(CellModel* cell, Point global) override;
    void touchEnd(CellModel* cell, Point global) override;
    void touchCancelled(Point global) override;
    void lightGem(std::shared_ptr<GemView> gem);

    std::shared_ptr<GemView> _lastHoveredGemView;
    bool _isAiming = true;
};

// Makes all six known to the turns by their names.
void addSkillCommands(TQSwapGamePlayController& play, const SkillsController& skills,
                      const PlayStage::Finder& stage);
