// A chain of other rules than this game's: it pulses, hints at a colour that it could begin with, passes no
// other chain gem, and makes round bombs of all its gems.
#pragma once

#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"

class PlainChainCommand : public ChainInteractiveEntityCommand {
public:
    // For a lesson about chains.
    bool hasTutorial = false;
    int tutorialChainLength = 0;

    bool canInteractWithCell(const CellModel& cell) const override;

protected:
    void executeExt() override;
    void destroyExt() override;
    void show() const override;

private:
    void clearColor(DimmerCommand& dimmer, int type) const override;
    std::vector<GemPtr> drawHint() const;
    void collect() override { apply(); }
    int newSubtype() const override { return GemSubType::AROUND_BOMB; }
};
