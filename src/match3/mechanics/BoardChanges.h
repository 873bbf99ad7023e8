// What guns, bosses and the player's helpers do to single cells.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

#include <span>

namespace BoardChanges {

// Gems that count what is matched beside them. Guns are left out, because boosters and skills charge them
// in a step of their own, and one gem is one charge.
inline constexpr int COUNTERS[] = {GemTypes::BASKET, GemTypes::PIZZA, GemTypes::DOOR_BUTTON_TYPE,
                                   GemTypes::DOOR_MULTI_BUTTON_TYPE};

// Tells of a match only those neighbours whose gem is of such a type and free.
void sayNeighborsMatch(CellModel& cell, std::span<const int> types);

// A new gem in place of the old one; nothing happens where the record makes none.
void replaceGem(GameSession& session, CellModel& cell, const GemRecord& record);
// A stone, or new layers for the one that lies there.
void putStone(GameSession& session, CellModel& cell, int layers);
void putGrid(GameSession& session, CellModel& cell, int layers);
// The reed is seen to grow out of `from`, which may be the cell itself.
void putReed(GameSession& session, CellModel& cell, CellModel& from);

}
