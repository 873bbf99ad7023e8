// What benchmarks of pictures share.
#pragma once

#include <cstdint>
#include <epoxy/gl.h>

extern int64_t allocations; // since the start

// The graphics driver draws in software here, which would hide what is ours. Without it only the buffers are
// filled.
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
