// Tells the game's makers of errors in players' games: each once in a run, and never many at a time.
// Every room reaches it through `Log::errorReport`.
#pragma once

#include "core/Log.h"

#include <set>

class BugReporter : public Log::Reporter {
public:
    static constexpr const char* LOG = "bugreporter";
    static constexpr int REPORT_MIN_INTERVAL_MSEC = 6000, MAX_REPORT_COUNT_IN_INTERVAL = 2;

    bool isAttachLog = true; // until the first report has gone
    bool isAttachScreenShot = false;

    // `tag` names the place. Whatever goes wrong in here, the caller goes on.
    void errorReport(const std::string& tag, const std::string& error) override;
    void errorReport(const std::string& tag, const std::exception& error) override;

    // For a `catch (...)` around what nobody else guards: reports whatever was caught.
    static void uncaughtErrorHandler();
    // Once the configuration is there: reports the fatal signal that ended the last run, if one did, with
    // that run's player and log. The report stays on the disk until it has arrived.
    void reportLastCrash();

private:
    struct Error {
        std::string id; // empty where it has no number
        std::string message, stack;
        std::string briefText; // two errors with the same one count as one
    };

    void report(const std::string& tag, const Error& error);
    bool checkReportEnabled();
    void send(const std::string& tag, const Error& error);

    std::set<std::string> _reported;
    double _lastReportTime = -100000000; // in milliseconds; so long ago that the first report passes
    int _countInInterval = 0;
};
