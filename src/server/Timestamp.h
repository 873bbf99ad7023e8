// The server's time: the device's own, corrected by what the last answer said. Every countdown lives by it,
// so a wrong clock on the device doesn't matter.
#pragma once

#include <cstdint>

class Timestamp {
public:
    static int64_t time(); // seconds since 1970
    // 0 when the moment has passed. Whatever ends at a time keeps that moment, for a counter stands still
    // while the phone sleeps.
    static int secondsUntil(int64_t moment);
    static void setServerTime(int64_t seconds);
};
