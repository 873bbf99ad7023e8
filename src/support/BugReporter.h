// Tells the game's makers of errors in players' games: each once in a run, and never many at a time.
// Every room reaches it through `Log::errorReport`.
#pragma once

#include "core/Log.h"
#include "core/URLRequester.h"

#include <set>

class BugReporter : public Log::Reporter {
public:
    static constexpr const char* LOG = "bugreporter";
    static constexpr double REPORT_MIN_INTERVAL = 6; // seconds
    static constexpr int MAX_REPORT_COUNT_IN_INTERVAL = 2;

    BugReporter() { _requests.doNotGoOfflineOnNetwrorkError = true; }

    // `tag` names the place. Whatever goes wrong in here, the caller goes on.
    void errorReport(const std::string& tag, const std::string& error) override;
    void errorReport(const std::string& tag, const std::exception& error) override {
        errorReport(tag, error.what());
    }

private:
    bool checkReportEnabled();
    void send(const std::string& tag, const std::string& error);

    URLRequesterQueue _requests;
    std::set<std::string> _reported;
    std::optional<double> _lastReport; // when it was
    int _countInInterval = 0;
    bool _isAttachLog = true; // with the first report
};
