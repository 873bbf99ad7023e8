// Asks a server one thing at a time. What fails on the network puts the game offline; the request then ends
// with a local answer, waits for the network to come back, or ends with the failure. It calls back once, and
// not at all when it is cleared or destroyed before.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"
#include "platform/machine/Http.h"

#include <deque>
#include <optional>

class URLRequester {
public:
    static constexpr const char* LOG = "framework.net.requester";

    struct Answer : HttpAnswer {
        std::shared_ptr<const Json> json; // with `isParseJSON`, where the body is JSON
    };

    struct Request {
        HttpRequest http; // an address may also name a file in the storage
        std::function<void(const Answer&)> done = nullptr;
        Http::Progress progress = nullptr;
        bool retryOnInternetProblems = false; // waits for the network and sends again
    };

    URLRequester() = default;
    URLRequester(const URLRequester&) = delete;
    virtual ~URLRequester() = default;

    static inline bool enabled = true; // else requests are never sent, and their requesters stay busy

    // For every request of this requester:
    bool isParseJSON = false;
    bool retryOnInternetProblems = false;
    bool doNotGoOfflineOnNetwrorkError = false;
    std::optional<std::string> localContent; // the answer when the server gives none

    // False when the one before is still under way; then this one is dropped.
    virtual bool load(Request request);
    virtual void clear();
    bool busy() const { return _busy; }
    const std::string& url() const { return _request.http.url; }

protected:
    virtual void becameFree() {}

private:
    void send();
    void received(const HttpAnswer& answer);
    void waitForInternet();
    void finish(const HttpAnswer& answer);
    Answer prepared(const HttpAnswer& received, const std::string& url) const;

    Request _request;
    HttpTransfer _transfer;
    Listener _internetListener;
    double _sentAt = 0;
    bool _busy = false;
    Alive _alive;
};

// Keeps the requests that come while one is under way, and sends them in their order.
class URLRequesterQueue : public URLRequester {
public:
    bool load(Request request) override;
    void clear() override; // the one under way; the next is sent

private:
    void becameFree() override;

    std::deque<Request> _waiting;
};
