// The time of day and the calendar, and how times are written. All texts are in the device's own time zone.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace DateUtil {

// The device's two clocks, in milliseconds; a test puts its own here. The time of day counts from 1970, and
// whoever owns the device may set it anew at any moment. The other one only runs forward, also while the
// device sleeps, so whatever lasts for a while is counted by it.
extern std::function<int64_t()> now, uptime;
int64_t unixTime(); // seconds since 1970

std::string getCurrentTimeString(std::string_view separator = ":"); // 09:05:03
std::string getCurrentFullTimeString(std::string_view separator = ":",
                                     std::string_view millisecondSeparator = "."); // 09:05:03.042
std::string getCurrentDateString(std::string_view separator = ".");                // 2015.03.07

// 07.03.2015. Notifications store this form and compare it later.
std::string getDateStringFromUnix(int64_t seconds = unixTime());

// The parts of a duration to show. Days round up, all others show the rest within the next larger part.
struct TimeParts {
    bool days = false, hours = false, minutes = false, seconds = false;
};
std::string convertSecondsToTimeString(int seconds, TimeParts parts, std::string_view separator = ":");
std::string convertSecondsToMinSecString(int seconds); // 100:00
std::string getShortDateTimeString(int64_t seconds);   // 2015-3-7 9:5:3

}
