// Flies the platforms that are due: hop by hop, all at once, until none can go on.
#pragma once

#include "match3/mechanics/BaseGameCommand.h"

class FlyingCellsCommand : public BaseGameCommand {
protected:
    void executeExt() override;

private:
    void fly();
    void land();
};
