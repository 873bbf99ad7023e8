// Reeds spread: one reed into a cell beside it, and one generator puts a new reed beside itself.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class ReedGeneratorCommand : public BaseGameCommand {
public:
    // Whether a reed may cover the cell. False where there is no cell.
    static bool isSpecialElement(const CellModel* cell);

protected:
    // Completes with whether any reed is new.
    void executeExt() override;

private:
    struct Growth {
        CellModel* from = nullptr;
        CellModel* to = nullptr;
    };

    // One that has room beside it, drawn from `sources`.
    Growth chooseGrowth(std::vector<CellModel*> sources);
    bool createReed(const Growth& growth);
};
