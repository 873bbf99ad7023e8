// Everything that is logged while this stands, and a logger that starts afresh.
#pragma once

#include "core/Log.h"

struct LoggedLines {
    std::vector<std::string> lines;

    LoggedLines() {
        // Must run before the hook is set, because it clears onTrace.
        restoreSettings();
        Log::onTrace = [this](const std::string& line) { lines.push_back(line); };
    }
    // Takes the hook away, which would otherwise keep pointing at a destroyed object.
    ~LoggedLines() { restoreSettings(); }
    // The hook holds the address of this object, and a copy that ended would remove it from the
    // original.
    LoggedLines(const LoggedLines&) = delete;
    LoggedLines& operator=(const LoggedLines&) = delete;

    // Counts lines, not occurrences: a line with the text twice counts once.
    int count(std::string_view text) const {
        return static_cast<int>(std::count_if(lines.begin(), lines.end(), [&](const std::string& line) {
            return line.find(text) != std::string::npos;
        }));
    }
    bool has(std::string_view text) const { return count(text) > 0; }

private:
    static void restoreSettings() {
        Log::defaultPriority = Log::LOG_PRIORITY;
        Log::isShowChannel = true;
        Log::isOmitObjectAsSubChannel = Log::isVerboseAssetManager = false;
        Log::onTrace = nullptr;
        Log::priorityCounterCallback = nullptr;
        Log::console.reset();
        Log::mobileLogWriter.reset();
        Log::logSender.reset();
        Log::bugReporter.reset();
        // Counts per channel would otherwise carry over into the next test.
        Log::logCounter.clear();
    }
};
