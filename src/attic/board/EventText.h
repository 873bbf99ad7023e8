// The board's events as a line for the log.
#pragma once

#include "match3/board/BoardEvents.h"

#include <string>

// `family` is the event's namespace, such as "GemEvent". These events never bubble, cannot be cancelled, and
// are heard only at their sender, which is phase 2.
template <class Payload> std::string eventToString(const std::string& family, Event<Payload> event) {
    return "[" + family + " type=\"" + event.name + "\" bubbles=false cancelable=false eventPhase=2]";
}
