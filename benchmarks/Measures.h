// What the benchmarks measure with.
#pragma once

#include <cstdint>
#include <ctime>
#include <epoxy/gl.h>

extern int64_t allocations; // calls of `new` since the start

// The processor's time, so that a busy machine doesn't count: of this thread, or of the whole process.
double processorSeconds(clockid_t whose = CLOCK_THREAD_CPUTIME_ID);

// Switches the graphics driver's drawing off while it lives. A driver that draws in software takes so long
// that it would hide the game's own work.
class DriverIdle {
public:
    explicit DriverIdle(bool idle) {
        if (!idle)
            return;
        epoxy_glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
        epoxy_glClear = [](GLbitfield) {};
        epoxy_glFlush = [] {};
    }
    ~DriverIdle() {
        epoxy_glDrawElements = _draw;
        epoxy_glClear = _clear;
        epoxy_glFlush = _flush;
    }

private:
    decltype(epoxy_glDrawElements) _draw = epoxy_glDrawElements;
    decltype(epoxy_glClear) _clear = epoxy_glClear;
    decltype(epoxy_glFlush) _flush = epoxy_glFlush;
};
