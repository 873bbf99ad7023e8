// The server's time: the device's own, corrected by what the last answer said. Every countdown lives by it,
// so a wrong clock on the device doesn't matter.
#pragma once

#include <cstdint>

class Timestamp {
public:
    static int64_t time(); // seconds since 1970
    static void setServerTime(int64_t seconds);
};
