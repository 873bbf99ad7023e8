/*
 * Passes each line to the function set last, or to stderr while none is set.
 */
#include "platform/basics/Report.h"

#include <cstdio>

// Built on first use, so a report during static initialisation finds it ready.
static std::function<void(const std::string&)>& reporter() {
    static std::function<void(const std::string&)> instance;
    return instance;
}

void setReporter(std::function<void(const std::string& line)> next) {
    reporter() = std::move(next);
}

void report(const std::string& line) {
    if (reporter())
        reporter()(line);
    else
        std::fprintf(stderr, "%s\n", line.c_str());
}
