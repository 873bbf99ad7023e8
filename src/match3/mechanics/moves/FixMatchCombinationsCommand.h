// Recolours the matches of a freshly filled board, so that the level does not play itself.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class FixMatchCombinationsCommand : public BaseGameCommand {
protected:
    // Completes with whether no match is left.
    void executeExt() override;

private:
    bool canRecolor(const CellModel& cell) const;
    int drawColor(const CellModel& cell) const;
};
