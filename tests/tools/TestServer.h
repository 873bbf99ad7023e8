// A web server on this machine that can be well-behaved, slow, rude and silent.
//
//     TestServer server;
//     server.answer("/config.json", {.body = R"({"level": 3})"});
//     request.url = server.address("/config.json");
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct TestRequest {
    std::string path;
    bool post = false;
    std::string body;
    std::map<std::string, std::string> values; // of the address and of a form
    std::map<std::string, std::string> headers;
};

struct TestAnswer {
    std::string body;
    int status = 200;
    std::string type = "application/json";
    std::map<std::string, std::string> headers;
    double delay = 0;       // seconds before anything is sent
    size_t guests = 0;      // nothing is sent before so many requests have come
    double length = 0;      // seconds over which the body drips
    bool breaksOff = false; // the connection ends before the body does
};

class TestServer {
public:
    TestServer();
    ~TestServer();

    std::string address(std::string_view path = "/") const;
    // What is answered to a path from now on; 404 to all others.
    void answer(const std::string& path, TestAnswer answer);
    // On the server's thread, one request at a time: touch only what the test leaves alone meanwhile.
    void answer(const std::string& path, std::function<TestAnswer(const TestRequest&)> answer);
    std::vector<TestRequest> requests() const; // so far, in the order in which they came

    // The address of somebody who sends just these bytes to whoever comes, and then hangs up or stays silent.
    std::string rude(std::string bytes, bool hangsUp = true);
    // Where nobody listens.
    static std::string closedAddress();

private:
    struct Work;
    std::unique_ptr<Work> _work;
};
