// Waits for the player's move. A swap that would match nothing swings back and the command waits on.
#pragma once

#include "match3/mechanics/InteractiveGameCommand.h"

class TQSwapWaitMatchCommand : public InteractiveGameCommand {
public:
    // Whether the two cells are neighbours whose gems may be exchanged at all.
    static bool canTrySwap(const CellModel& from, const CellModel& to);

    // Exchanges two neighbours' gems. True when that is a move; the command then completes, at once or when
    // the view has shown it.
    bool swap(CellModel& from, CellModel& to);
    // Starts the chain of a chain gem instead; false for any other gem.
    bool activate(CellModel& cell);
    // From an accepted swap on, nothing may take the command away.
    bool isSwapping() const { return _swapping; }

protected:
    void executeExt() override {}
    void destroyExt() override;

private:
    bool _swapping = false;
};
