// Where the log goes for as long as this stands: into its file, and errors to the bug reporter.
#pragma once

#include "platform/basics/Event.h"

class BugReporter;
class Stage;

class LogOutlets {
public:
    explicit LogOutlets(Stage& stage);
    LogOutlets(const LogOutlets&) = delete;
    ~LogOutlets();

    BugReporter& bugReporter() const { return *_bugReporter; }

private:
    std::shared_ptr<BugReporter> _bugReporter;
    Listener _activated, _deactivated;
};
