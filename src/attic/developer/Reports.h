// Short ways to report what should hold, and to read the log that a phone sends live.
#pragma once

#include "core/Log.h"
#include "platform/machine/Machine.h"
#include "support/DebugMobileUtils.h"

inline void assertReport(bool condition, const std::string& tag) {
    if (!condition)
        Log::errorReport(tag);
}

inline void openLogURLInVrowser(const DebugMobileUtils& log) {
    Machine::current().phone.openAddress(log.getAutoLoggerUrl());
}
