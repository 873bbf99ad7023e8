// Flies the platforms that are due, hop by hop and all together, until none can go on.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class FlyingCellSettingModel;

class FlyingCellsCommand : public BaseGameCommand {
protected:
    // Completes with whether any platform moved.
    void executeExt() override;
    void destroyExt() override;

private:
    void fly();
    void land();
    void updateBoard();

    std::vector<FlyingCellSettingModel*> _flying; // those with a hop left
    bool _moved = false;
    bool _isInAir = false; // the board's links are those from before the flight
};
