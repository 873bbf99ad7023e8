// Brings the player and support together: uploads the log of this run and of the one before, and then opens
// a letter to support that says where they lie. The player writes the question and sends it.
#pragma once

#include "core/Log.h"
#include "core/net/URLRequester.h"

class DebugMobileUtils;
class SystemManager;

class LogSender : public Log::Sender {
public:
    static constexpr const char* LOG = "logsender";
    static constexpr int MAX_NUM_TRY_TO_UPLOAD = 3; // after the first one

    LogSender(SystemManager& systemManager, DebugMobileUtils& debugMobileUtils);

    // The lines that are kept of a longer log. With none of either it goes whole, as in a developer's build.
    size_t cutKeepLinesFromStart = 200, cutKeepLinesFromEnd = 200;

    bool isLogSent() const override { return _isLogSent; }
    // Calls back once the server has answered, whatever it says, and not when it can't be reached.
    void sendLog(const Log::Texts& logs, std::function<void()> callback) override;

private:
    std::string cut(std::string_view log) const;
    void send();
    void received(const HttpAnswer& answer);
    void openLetter(const std::string& logAddress);
    std::string mailBody(const std::string& logAddress) const;
    void tellPlayer(const char* textKey, const std::string& address = {});

    SystemManager& _systemManager;
    DebugMobileUtils& _debugMobileUtils;
    URLRequester _requester;
    HttpRequest _request;
    std::function<void()> _callback;
    int _failures = 0;
    bool _isLogSent = true;
};
