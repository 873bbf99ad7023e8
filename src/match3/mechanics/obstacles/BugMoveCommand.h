// Every bug climbs one cell, whatever the gravity. One that gets over the top takes all remaining moves
// along.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class BugMoveCommand : public BaseGameCommand {
protected:
    // Completes with whether any bug moved.
    void executeExt() override;
    void destroyExt() override;

private:
    bool isTop(const CellModel& cell) const;
    static CellModel* getNextCell(const CellModel& cell);
    void fly(CellModel& cell);
    void climb(CellModel& cell, CellModel& target);
    void completeOne();

    int _flying = 0;
    int _running = 0; // moves to wait for
    bool _moved = false;
};
