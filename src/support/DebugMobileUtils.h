// Lets developers follow a device's log in a browser: every few seconds the new lines go to their web page.
// Only a developer's build starts that, but every letter to support names the page.
#pragma once

#include "platform/machine/Http.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <string>
#include <vector>

class DebugMobileUtils {
public:
    static constexpr const char* LOG = "debugmobileutils";
    static constexpr double INTERVAL = 3;

    // The address of a folder, with its last slash. Without one nothing is ever sent.
    explicit DebugMobileUtils(std::string debugAutologerURL) : _address(std::move(debugAutologerURL)) {}
    DebugMobileUtils(const DebugMobileUtils&) = delete;
    ~DebugMobileUtils();

    void startLiveLog();                  // once
    void liveLogSeverMoveToSafeDir();     // asks the page to keep the log of this run
    std::string getAutoLoggerUrl() const; // where the log can be read; empty without an address

private:
    void sendBatch();
    void batchEnded(bool isReceived);

    std::string _address;
    std::string _name = "null"; // of this run on the page, once the live log has started
    std::function<void(const std::string& line)> _otherTrace;
    std::vector<std::string> _pending, _inFlight;
    HttpTransfer _batch;
    CallId _timer = 0;
};
