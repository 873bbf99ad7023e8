/*
 * Reads the device's clocks and writes moments and durations as text. Moments pass through format,
 * which turns seconds since 1970 into local time; durations are split by plain division and know
 * no time zone. The present is read through now, so replacing that one function also changes
 * unixTime and the texts of the current time and date.
 */
#include "core/utils/DateUtil.h"

#include "core/utils/StringUtil.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace DateUtil {

namespace {

constexpr int DAY = 86400;

std::string format(const char* form, int64_t seconds) {
    auto time = static_cast<std::time_t>(seconds);
    std::tm local{};
    localtime_r(&time, &local);
    char text[64];
    // strftime returns 0 where the text doesn't fit, which gives an empty string.
    return {text, std::strftime(text, sizeof text, form, &local)};
}

std::string joined(const char* first, const char* second, const char* third, std::string_view separator,
                   int64_t seconds = unixTime()) {
    // All three parts use the same second, so a minute that ends between the calls can't mix two
    // times. The separators stay out of strftime, to which a % would mean something.
    std::string text = format(first, seconds);
    text.append(separator).append(format(second, seconds));
    return text.append(separator).append(format(third, seconds));
}

}

std::function<int64_t()> now = [] {
    using namespace std::chrono;
    return int64_t{duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()};
};

std::function<int64_t()> uptime = [] {
#ifdef CLOCK_BOOTTIME
    constexpr clockid_t CLOCK = CLOCK_BOOTTIME;
#else
    constexpr clockid_t CLOCK = CLOCK_MONOTONIC; // it counts the sleep where there is no other
#endif
    timespec time{};
    clock_gettime(CLOCK, &time);
    return int64_t{time.tv_sec} * 1000 + time.tv_nsec / 1'000'000;
};

int64_t unixTime() {
    return now() / 1000;
}

std::string getCurrentTimeString(std::string_view separator) {
    return joined("%H", "%M", "%S", separator);
}

std::string getCurrentFullTimeString(std::string_view separator, std::string_view millisecondSeparator) {
    // The clock is read once, so that seconds and milliseconds belong together. A rest of 42
    // becomes "042".
    int64_t moment = now();
    return joined("%H", "%M", "%S", separator, moment / 1000).append(millisecondSeparator) +
           FormatUtil::fitMinLengthWithZeros(moment % 1000, 3);
}

std::string getCurrentDateString(std::string_view separator) {
    return joined("%Y", "%m", "%d", separator);
}

std::string getDateStringFromUnix(int64_t seconds) {
    return format("%d.%m.%Y", seconds);
}

std::string convertSecondsToTimeString(int seconds, TimeParts parts, std::string_view separator) {
    std::string text;
    auto add = [&](bool wanted, const std::string& part) {
        if (wanted)
            text.append(text.empty() ? "" : separator).append(part);
    };
    // Rounds up: 1 and 86400 seconds are both 1 day, 86401 are 2. In 64 bits the sum can't
    // overflow near the largest int.
    add(parts.days, std::to_string((static_cast<int64_t>(seconds) + DAY - 1) / DAY));
    // Wraps at 24 even where no days are shown: 90000 seconds are 25 hours and give "01".
    add(parts.hours, FormatUtil::fitMinLengthWithZeros(seconds / 3600 % 24, 2));
    add(parts.minutes, FormatUtil::fitMinLengthWithZeros(seconds / 60 % 60, 2));
    add(parts.seconds, FormatUtil::fitMinLengthWithZeros(seconds % 60, 2));
    return text;
}

std::string getShortDateTimeString(int64_t seconds) {
    // The dash leaves out leading zeros. It is an extension of the C library, not standard C.
    return format("%Y-%-m-%-d %-H:%-M:%-S", seconds);
}

std::string convertSecondsToMinSecString(int seconds) {
    // Minutes don't wrap here: 3725 seconds are "62:05", while convertSecondsToTimeString with
    // minutes and seconds gives "02:05".
    return FormatUtil::fitMinLengthWithZeros(seconds / 60, 2) + ":" +
           FormatUtil::fitMinLengthWithZeros(seconds % 60, 2);
}

}
