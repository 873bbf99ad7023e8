// The player's settings and saves as one text for the log, so that a report tells how the run began.
#pragma once

#include "platform/basics/Json.h"

class OfflineGameModel;

namespace ServerJSONResponceTracer {

// Shortens long lists and tables in place to their first two entries, their length and their last entry.
void simplify(Json& data, const std::string& label = "...");

}

// Keys, tokens and ids are masked.
std::string getSODump(OfflineGameModel& saves);
