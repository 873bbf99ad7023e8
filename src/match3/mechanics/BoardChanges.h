// What guns, bosses and the player's helpers do to single cells.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

namespace BoardChanges {

// A new gem in place of the old one; nothing happens where the record makes none.
void replaceGem(GameSession& session, CellModel& cell, const GemRecord& record);
// A stone, or new layers for the one that lies there.
void putStone(GameSession& session, CellModel& cell, int layers);
void putGrid(GameSession& session, CellModel& cell, int layers);
// The reed is seen to grow out of `from`, which may be the cell itself.
void putReed(GameSession& session, CellModel& cell, CellModel& from);

}
