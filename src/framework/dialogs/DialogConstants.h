// What dialogs, screens and their managers tell of a showing.
#pragma once

#include "platform/basics/Event.h"

class Dialog;

namespace DialogConstants {

inline constexpr Event<Dialog*> LOAD_START{"loadStart"}, LOAD_COMPLETE{"loadComplete"};
inline constexpr Event<Dialog*> SHOW_START{"showStart"};       // it can be seen and begins to move in
inline constexpr Event<Dialog*> SHOW_COMPLETE{"showComplete"}; // it stands and can be touched
inline constexpr Event<Dialog*> HIDE_START{"hideStart"};       // not where it goes at once
inline constexpr Event<Dialog*> HIDE_COMPLETE{"hideComplete"};

// Only the dialog manager's. The first dialog opened while there was none; true when the game behind it may
// go on.
inline constexpr Event<bool> DIALOGS_START{"stackStart"};
inline constexpr Event<> DIALOGS_COMPLETE{"stackComplete"};              // the last one has gone
inline constexpr Event<> DIALOGS_QUEUE_COMPLETE{"dialogsQueueComplete"}; // and none waits
inline constexpr Event<> DIALOGS_ADDED_TO_QUEUE{"dialogsAddedToQueue"};

}
