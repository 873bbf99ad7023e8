/*
 * Keeps a bounded list of coloured, time-stamped lines in memory and tells listeners about each
 * new one. The values of a message are joined into one text, stamped, stored and announced; the
 * list can then be read out as marked-up text.
 */
#include "core/ScreenLog.h"

#include "core/utils/DateUtil.h"

#include <ctime>
#include <sstream>

static std::string withoutMarkUp(const std::string& text) {
    std::string safe;
    // Going sign by sign keeps the "&" of an entity just written from being escaped again: "<&"
    // becomes "&lt;&amp;".
    for (const char sign : text)
        safe += sign == '<' ? "&lt;" : sign == '>' ? "&gt;" : sign == '&' ? "&amp;" : std::string(1, sign);
    return safe;
}

ScreenLog& ScreenLog::getInstance() {
    static ScreenLog log;
    return log;
}

void ScreenLog::join(Color color, const std::vector<LogValue>& values) {
    std::string text;
    for (const LogValue& value : values)
        text.append(text.empty() ? "" : " ").append(value.text);
    addLine(color, text);
}

void ScreenLog::addLine(Color color, const std::string& text) {
    const int64_t now = DateUtil::now();
    // `now` counts milliseconds: 61500 gives 61 seconds for the calendar, and the remainder 500 is
    // printed after the point.
    const std::time_t seconds = now / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    _lines.push_back({color, std::to_string(local.tm_min) + ":" + std::to_string(local.tm_sec) + "." +
                                 std::to_string(now % 1000) + "\t" + text});
    // One line comes in per call, so dropping one holds the limit. It happens before the event, so
    // listeners see the trimmed list.
    if (_lines.size() > MOST_LINES)
        _lines.pop_front();
    dispatch(LINE_ADDED);
}

std::string ScreenLog::markedUpText() const {
    std::ostringstream text;
    for (const Line& line : _lines)
        text << "<font color=\"#" << std::hex << line.color << "\">" << withoutMarkUp(line.text)
             << "</font>\n";
    return text.str();
}

std::string ScreenLog::stack() {
    constexpr std::string_view ARROW = " <- ";
    std::string calls = Log::getStack();
    for (size_t at; (at = calls.find(ARROW)) != std::string::npos;)
        calls.replace(at, ARROW.size(), "\n");
    // Drops the first line. Without a line break, `npos + 1` wraps to 0 and the whole text stays.
    return calls.substr(calls.find('\n') + 1);
}
