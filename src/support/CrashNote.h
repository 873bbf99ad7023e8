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
    // The note of the last run, which is gone afterwards.
    static std::optional<CrashNote> take(Folder& storage);

    int signal;
    CallStack stack;
};
