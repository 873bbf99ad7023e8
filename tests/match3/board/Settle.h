// Lets everything fall until nothing moves, without new gems.
#pragma once

#include "match3/board/level/TextBoard.h"

// Falls are repeated in whole passes, because a gem that drops frees its cell for another. The
// limit of 1000 ends the loop on a board that never comes to rest.
inline void settle(GameFieldModel& board) {
    for (CellModel* cell : board.cells())
        if (cell->gem())
            cell->gem()->endFall();
    bool moved = true;
    for (int step = 0; moved && step < 1000; ++step) {
        moved = false;
        for (CellModel* cell : board.cellsListByPriority())
            if (!cell->isInClosedByDoorsArea() && board.fallingStep().fallGemFrom(*cell))
                moved = true;
    }
}
