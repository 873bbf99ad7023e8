// Which channels of the log are written, from which priority up, and into which file, for as long as this
// stands.
#pragma once

#include "platform/basics/Event.h"

class BugReporter;
class Stage;

class LogSetUp {
public:
    explicit LogSetUp(Stage& stage);
    LogSetUp(const LogSetUp&) = delete;
    ~LogSetUp();

    BugReporter& bugReporter() const { return *_bugReporter; }

private:
    std::shared_ptr<BugReporter> _bugReporter;
    Listener _activated, _deactivated;
};
