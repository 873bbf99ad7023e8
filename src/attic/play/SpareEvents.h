// Events of a level and of its boosters that nothing in the game says.
#pragma once

#include "platform/basics/Event.h"

namespace SpareGameEvents {

inline constexpr Event<> PAUSE_GAME{"[GameControllerEvent]::pauseGame"};
inline constexpr Event<> RESUME_GAME{"[GameControllerEvent]::resumeGame"};
inline constexpr Event<> GAME_ADDMOVES{"[GameControllerEvent]::movesAdd"};
inline constexpr Event<> TOP_LIST_SHOWED{"[GameControllerEvent]::topListShowed"};
inline constexpr Event<> TOP_LIST_HIDED{"[GameControllerEvent]::topListHided"};

}

namespace SpareBoosterEvents {

inline constexpr Event<> BOOSTER_BUTTON_SHOW{"boosterShow"};
inline constexpr Event<> SWAP_COMPLETE{"swapComplete"};

}
