// A game that a fatal signal ends can't send a report any more. It leaves a note of where it stood, writes
// out its log, and the next run reports the note.
#pragma once

#include "support/CallStack.h"

#include <optional>

class Folder;

struct CrashNote {
    static constexpr const char* FILE_NAME = "data/log/crash.txt";

    // From now on, for the whole process.
    static void leaveOnFatalSignals(const Folder& storage);
    // Who plays now, for the note.
    static void setPlayer(const std::string& network, const std::string& id);
    static std::optional<CrashNote> read(const Folder& storage); // that of the last run

    int signal;
    std::string network, userID; // empty where nobody played yet
    CallStack stack;
};
