// Lets developers follow a device's log in a browser: every few seconds the new lines go to their web page.
#pragma once

#include "platform/basics/Event.h"
#include "platform/machine/Http.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <string>
#include <vector>

class LiveLog {
public:
    static constexpr const char* LOG = "livelog";
    static constexpr double INTERVAL = 3;

    explicit LiveLog(std::string address); // of a folder, with its last slash
    LiveLog(const LiveLog&) = delete;
    ~LiveLog();

    const std::string& name() const { return _name; } // of this run, on the page

private:
    void send();
    void sent(bool isReceived);

    std::string _address, _name;
    std::function<void(const std::string& line)> _otherTrace;
    std::vector<std::string> _waiting, _underWay;
    HttpTransfer _transfer;
    CallId _timer;
};
