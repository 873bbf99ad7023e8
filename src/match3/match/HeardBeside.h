// What happens in a cell is heard by gems in the cells beside it. An ordinary match is heard by every gem;
// these lists say who hears what else.
#pragma once

#include "match3/board/cells/CellModel.h"

#include <algorithm>
#include <span>

namespace HeardBeside {

using namespace GemTypes;

// A bomb's blast, and a gun's shot.
inline constexpr int BLAST[] = {GUN, BASKET, PIZZA, DOOR_BUTTON_TYPE, DOOR_MULTI_BUTTON_TYPE};
// Boosters and skills that destroy single cells. They charge guns in a step of their own, and one gem is one
// charge.
inline constexpr int HELPER[] = {BASKET, PIZZA, DOOR_BUTTON_TYPE, DOOR_MULTI_BUTTON_TYPE};
inline constexpr int MIRROR[] = {BASKET, PIZZA, COCOON, DOOR_BUTTON_TYPE, DOOR_MULTI_BUTTON_TYPE};
inline constexpr int PIGS_CHAIN[] = {BASKET, PIZZA, COCOON};

inline bool hears(std::span<const int> types, const BaseGemModel& gem) {
    return std::ranges::find(types, gem.type()) != types.end();
}

// Tells those neighbours whose gem is of such a type and not held by a reed or a grid.
inline void tell(CellModel& cell, std::span<const int> types) {
    cell.sayNeighborsMatchByCondition([&](const CellModel& neighbor) {
        return neighbor.gem() && !neighbor.hasBlockGemFeature() && hears(types, *neighbor.gem());
    });
}

}
