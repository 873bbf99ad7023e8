// Flies the platforms that are due, hop by hop and all together, until none can go on.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class FlyingCellsCommand : public BaseGameCommand {
protected:
    // Completes with whether any platform moved.
    void executeExt() override;

private:
    void fly();
    void land();

    bool _moved = false;
};
