// Requests to the game server, one after the other in their order. One whose connection broke is sent once
// more, with the same number, by which the server knows it again. What fails after that puts the game
// offline. An answer that took too long counts as lost: it may drip for ever, or have waited in a phone that
// slept, and what it says was true then.
//
// Payments, a guest's save and what is asked for the device and its adverts may have servers of their own.
// These requests leave in their turn, with the key of a login before them, and then go aside: no deed waits
// for their answers, and silence there doesn't mean that the game is offline. Payments pass the others there.
#pragma once

#include "core/net/URLRequester.h"
#include "platform/basics/Json.h"
#include "platform/motion/Clock.h"

#include <list>

class GameServerQueue : public EventDispatcher {
public:
    static constexpr const char* LOG = "GameServerQueue";
    // A request takes long, or has ended after that. Both carry its method.
    static constexpr Event<std::string> LONG_WAIT{"longWait"}, LONG_WAIT_END{"longWaitEnd"};
    static constexpr Event<> ANSWERED{"answered"}; // whoever had asked has heard it

    // The server's answer, an object; none when it gave none that can be understood. Exactly once.
    using Done = std::function<void(const Json* answer)>;

    explicit GameServerQueue(double timeout, bool isAside = false);
    ~GameServerQueue() override;

    // `form` is asked once, when the request's turn has come. Without one there is nothing to send any more.
    using Form = std::function<std::optional<HttpValues>()>;
    void send(std::string method, std::string url, Form form, Done done);
    bool isBusy() const { return !_requests.empty(); }
    std::vector<std::string> methods() const; // of the request that is under way, and of those behind it
    // How long the request took whose answer is being told, in milliseconds.
    int64_t answerTook() const { return _answerTook; }

private:
    struct Request {
        std::string method, url;
        Form form;
        Done done;
        HttpValues sent = {}; // the same when it is sent again
        bool isRepeated = false;
        int64_t begunAt = 0; // by the clock that also counts the phone's sleep
    };

    void begin();
    void sendAside(Request request);
    void post();
    void received(const HttpAnswer& answer);
    double longest() const { return _timeout * 3; } // seconds for a request and its repetition
    void finish(const Json* answer);

    double _timeout;
    std::unique_ptr<GameServerQueue> _aside; // none in that one itself
    Listener _asideListener;
    std::list<Request> _requests; // the first one is under way
    URLRequester _requester;
    CallId _timer = 0, _waitTimer = 0, _endTimer = 0;
    bool _isLongWait = false;
    int64_t _answerTook = 0;
    Alive _alive;
};
