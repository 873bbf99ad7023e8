// HTTP: many transfers at once, on the game's one thread.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using HttpValues = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string url;
    bool post = false;
    HttpValues form;             // encoded into the address of a GET or the body of a POST
    Bytes body;                  // sent as it is with a POST that has no form
    HttpValues headers;          // such as {"Content-Type", "application/json"}
    double idleTimeout = 15;     // seconds in which nothing comes, or a few bytes; 0 waits forever
    double timeout = 0;          // seconds in all; 0 waits forever
    uint64_t largest = 64 << 20; // bytes of the answer, once it is unpacked
};

enum class HttpFailure {
    NONE,
    NETWORK,  // no connection, a refused one, or one that broke off
    TIMEOUT,  // nothing came for too long
    SECURITY, // the server is not who it should be, or the address leads where the game never goes
    STATUS,   // the server answered with a status of 400 or more; its body is there
};

struct HttpAnswer {
    HttpFailure failure = HttpFailure::NONE;
    std::string problem; // one line for the log, empty when all went well
    int status = 0;
    HttpValues headers;
    Bytes body;

    bool ok() const { return failure == HttpFailure::NONE; }
    // What a broken or busy server says is none, and refuses nothing.
    bool isDecision() const;
    std::string_view text() const { return ByteView(body).text(); }
    std::string_view header(std::string_view name) const; // case ignored; empty without it
};

struct HttpProgress {
    uint64_t loaded = 0;
    uint64_t total = 0; // 0 while the server has not said
};

// A transfer under way. It is cancelled when this handle is destroyed, cancelled or assigned anew; then
// nothing is called any more.
class HttpTransfer {
public:
    HttpTransfer() = default;
    HttpTransfer(HttpTransfer&&) noexcept = default;
    HttpTransfer& operator=(HttpTransfer&& other) noexcept;
    ~HttpTransfer() { cancel(); }

    void cancel();
    void release(); // goes on without an owner
    bool running() const;

private:
    friend class Http;
    struct State;
    std::shared_ptr<State> _state;
};

// Sends requests and calls back from the clock's step, exactly once for each.
class Http {
public:
    using Done = std::function<void(HttpAnswer)>;
    using Progress = std::function<void(const HttpProgress&)>;

    explicit Http(Clock& clock);
    ~Http(); // cancels what is under way

    [[nodiscard]] HttpTransfer send(HttpRequest request, Done done, Progress progress = nullptr);
    int running() const;

    // Sleeps until something arrives, at most so long. For tests and runs without a screen, whose clock is
    // turned by hand: while (http.running()) { http.wait(0.1); clock.advance(0); }
    void wait(double seconds);

private:
    friend class HttpTransfer;
    struct Engine;
    std::shared_ptr<Engine> _engine;
};

// "a=1&b=two%20words"
std::string encodeForm(const HttpValues& values);
std::string encodeUrl(std::string_view text);
std::string decodeUrl(std::string_view text);
