// The server's time. Every countdown lives by it. It is what the server has told last, and runs on by a clock
// that nobody can set, so a wrong time of day on the device doesn't matter. Each network has its own: until
// its server tells the time, the device's clock counts, less what it was ahead of that server the last time.
#pragma once

#include <cstdint>
#include <string>

class Timestamp {
public:
    static int64_t time(); // seconds since 1970, for whatever the player sees
    // The same moment as the save of this network's player counts it.
    static int64_t timeOf(const std::string& network);
    // 0 when the moment has passed. Whatever ends at a time keeps that moment, for a counter stands still
    // while the phone sleeps.
    static int secondsUntil(int64_t moment);

    // From now on the player sees what belongs to an account of this network.
    static void follow(const std::string& network);
    // A save of this network has counted up to this time in an earlier run, so it is later by now.
    static void beginAfter(const std::string& network, int64_t seconds);
    // The network's server has told this time, `onTheWay` milliseconds ago at most. Gives the seconds by
    // which its time has moved.
    static int64_t setServerTime(int64_t seconds, const std::string& network, int64_t onTheWay = 0);
    static bool isTold(const std::string& network); // by its server, in this run
};
