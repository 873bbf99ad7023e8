// Which channels of the log are written, from which priority up, and into which file, for as long as this
// stands.
#pragma once

#include "platform/basics/Event.h"

class Stage;

class LogSetUp {
public:
    explicit LogSetUp(Stage& stage);
    LogSetUp(const LogSetUp&) = delete;
    ~LogSetUp();

private:
    Listener _activated, _deactivated;
};
