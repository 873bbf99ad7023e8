// Finds the host that serves the configuration: asks a few known addresses, one after another, until one
// names it.
#pragma once

#include "core/net/URLRequester.h"

#include <string>
#include <vector>

class ConfigEnterPointLoader {
public:
    static constexpr const char* LOG = "framework.preloader";
    static inline int timeoutDurationMSeconds = 5000; // for each address; 0 waits for the request's own end

    explicit ConfigEnterPointLoader(std::vector<std::string> enterPoints)
        : _enterPoints(std::move(enterPoints)) {}
    ~ConfigEnterPointLoader();

    // Calls back once, with the host found or without.
    void load(std::function<void()> callback);
    // A host without "http://"; "" when none was found.
    const std::string& configURL() const { return _configURL; }

private:
    void tryNext();
    void received(const std::string& url, const URLRequester::Answer& answer);
    void unavailable(const std::string& url);
    void finish();

    std::vector<std::string> _enterPoints;
    size_t _next = 0;
    URLRequester _requester;
    std::function<void()> _callback;
    std::string _configURL;
    CallId _timeout = 0;
};
