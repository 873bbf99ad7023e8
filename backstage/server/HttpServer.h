// A web server on the loopback address. Its threads only carry bytes: requests are answered on the game's
// thread, from a step of the clock.
#pragma once

#include "platform/motion/Clock.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace backstage {

struct WebRequest {
    std::string path;
    std::map<std::string, std::string> values; // of the address and of a form
    std::string cookie;
};

struct WebAnswer {
    std::string body;
    std::string type = "application/json";
    int status = 200;
    double delay = 0;       // seconds of the clock before the body is sent
    bool breaksOff = false; // the connection ends instead
};

class HttpServer {
public:
    using Handler = std::function<WebAnswer(const WebRequest&)>;

    HttpServer(Clock& clock, Handler handler);
    ~HttpServer();

    // On this port, or else on any. The one that it got, 0 for none.
    int listen(int wishedPort);
    int heldRequests() const; // answered with a delay that has not passed, and still waited for

private:
    struct Work;

    Clock& _clock;
    std::shared_ptr<Work> _work;
};

}
