// A second log, only in memory, into which the video providers write. It shares nothing with `Log`. A
// developer's `LogWindow` shows it.
#pragma once

#include "core/Log.h"
#include "platform/basics/Event.h"
#include "platform/basics/Geometry.h"

#include <deque>

class ScreenLog : public EventDispatcher {
public:
    static constexpr Event<> LINE_ADDED{"lineAdded"};
    static constexpr size_t MOST_LINES = 2000; // the latest

    struct Line {
        Color color = 0;
        std::string text;
    };

    static ScreenLog& getInstance();

    template <class... Values> void info(const Values&... values) { join(0xffffff, {values...}); }
    template <class... Values> void warn(const Values&... values) { join(0xffaa00, {values...}); }
    template <class... Values> void error(const Values&... values) { join(0xff0000, {values...}); }
    template <class... Values> void notice(const Values&... values) { join(0x00ff00, {values...}); }
    void addLine(Color color, const std::string& text); // behind the time

    const std::deque<Line>& lines() const { return _lines; }
    std::string markedUpText() const; // each line in a font element of its colour
    static std::string stack();       // the calls that led here, each on a line

private:
    void join(Color color, const std::vector<LogValue>& values);

    std::deque<Line> _lines;
};
