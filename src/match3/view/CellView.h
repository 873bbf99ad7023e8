// One cell of the board, with what is drawn on it; and the paper and wood under all of them.
#pragma once

#include "match3/board/CellModel.h"
#include "match3/effects/BoardArt.h"
#include "platform/Container.h"

class CellView : public Container {
public:
    CellView(CellModel& cell, std::shared_ptr<const BoardArt> art);

    void update();

private:
    CellModel& _cell;
    std::shared_ptr<const BoardArt> _art;
    std::vector<Listener> _listeners;
};
