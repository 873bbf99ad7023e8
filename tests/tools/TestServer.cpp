/*
 * Runs a real HTTP server on the loopback address, in a thread of its own, with answers that a
 * test sets for each path. A request is written down first, then its answer is looked up, held
 * back as long as the answer asks, and sent whole, in drops or broken off. Test and server threads
 * share the answers and requests under one mutex, and `changed` wakes those who wait for more
 * guests or for the end. RudeServer works below HTTP, with plain sockets, for bytes that no proper
 * server would send.
 */
#include "tools/TestServer.h"

#include <arpa/inet.h>
#include <condition_variable>
#include <httplib.h>
#include <mutex>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

static const std::string HOST = "http://127.0.0.1:";

// A listening socket on any free port.
static int listenSomewhere(int& port) {
    int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 16);
    // The address was bound with port 0, which lets the system choose, so the real port has to be
    // asked for.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    return listener;
}

// Sends its bytes to whoever connects.
struct RudeServer {
    // Declared before `listener`, whose initializer fills it in; the other way round, the 0 would
    // be written over the port.
    int port = 0;
    int listener;
    std::thread thread;

    RudeServer(std::string bytes, bool hangsUp) : listener(listenSomewhere(port)) {
        thread = std::thread([=, this] {
            // Guests that are kept open here get their bytes and then wait for an end that doesn't
            // come.
            std::vector<int> silent;
            for (int guest; (guest = accept(listener, nullptr, nullptr)) >= 0;) {
                char request[4096];
                (void)!recv(guest, request, sizeof request, 0);
                // Without the flag, a guest that has already gone would end the whole test program
                // with SIGPIPE.
                send(guest, bytes.data(), bytes.size(), MSG_NOSIGNAL);
                if (hangsUp)
                    close(guest);
                else
                    silent.push_back(guest);
            }
            for (int guest : silent)
                close(guest);
        });
    }

    ~RudeServer() {
        // Makes the waiting accept() fail, which ends the thread's loop. The listener is closed
        // only after the join, while nobody uses its number any more.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
};

struct TestServer::Work {
    httplib::Server server;
    int port = 0;
    std::thread thread;
    std::vector<std::unique_ptr<RudeServer>> rude;

    std::mutex mutex; // guards what follows
    std::condition_variable changed;
    bool isEnding = false;
    std::map<std::string, std::function<TestAnswer(const TestRequest&)>> answers;
    std::vector<TestRequest> requests;

    // False when the server ends meanwhile.
    bool pause(double seconds) {
        std::unique_lock lock(mutex);
        // wait_for() returns whether the end has come, so a full pause gives true.
        return !changed.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return isEnding; });
    }

    void handle(const httplib::Request& request, httplib::Response& response) {
        TestRequest seen{request.path, request.method == "POST", request.body, {}, {}};
        seen.values.insert(request.params.begin(), request.params.end());
        for (const auto& [name, part] : request.files) { // of a form with files
            seen.values[name] = part.content;
            seen.values[name + " filename"] = part.filename;
            if (part.filename.empty())
                seen.body += part.content + "\n"; // for parts whose name this library can't read
        }
        seen.headers.insert(request.headers.begin(), request.headers.end());

        // Stays as it is for a path without an answer.
        TestAnswer answer{.status = 404, .type = "text/plain"};
        {
            std::unique_lock lock(mutex);
            requests.push_back(seen);
            changed.notify_all();
            // Called with the mutex held, so an answer's function must not call requests() or
            // answer() of this server.
            if (auto found = answers.find(request.path); found != answers.end())
                answer = found->second(seen);
            // Counts the requests for all paths since the start. With `guests` at 2, the first
            // request waits here until a second arrives.
            changed.wait(lock, [&] { return isEnding || requests.size() >= answer.guests; });
        }
        // Outside the block above, because pause() takes the same mutex.
        pause(answer.delay);
        response.status = answer.status;
        for (auto& [name, value] : answer.headers)
            response.set_header(name.c_str(), value);
        // Promises one byte more than the body has, so that even an empty one is missing
        // something, and then gives up before sending any of it.
        if (answer.breaksOff)
            response.set_content_provider(answer.body.size() + 1, answer.type.c_str(),
                                          [](size_t, size_t, httplib::DataSink&) { return false; });
        else if (answer.length <= 0)
            response.set_content(answer.body, answer.type.c_str());
        else
            drip(response, answer);
    }

    void drip(httplib::Response& response, const TestAnswer& answer) {
        constexpr size_t DROPS = 10;
        // Keeps a copy of the answer, since the library calls this after handle() has returned.
        auto provide = [this, answer](size_t offset, size_t length, httplib::DataSink& sink) {
            // A body of 95 bytes goes out in nine drops of 10 and one of 5. The 1 keeps a body of
            // fewer than ten bytes from standing still.
            size_t size = std::min(length, answer.body.size() / DROPS + 1);
            return pause(answer.length / DROPS) && sink.write(answer.body.data() + offset, size);
        };
        response.set_content_provider(answer.body.size(), answer.type.c_str(), provide);
    }
};

TestServer::TestServer() : _work(std::make_unique<Work>()) {
    auto handle = [this](const httplib::Request& request, httplib::Response& response) {
        _work->handle(request, response);
    };
    _work->server.Get(".*", handle);
    _work->server.Post(".*", handle);
    _work->server.set_keep_alive_max_count(1); // an open connection would hold up the end of a test
    _work->port = _work->server.bind_to_any_port("127.0.0.1");
    _work->thread = std::thread([this] { _work->server.listen_after_bind(); });
    // Waits for the start, so that stop() can't come before it.
    while (!_work->server.is_running())
        std::this_thread::yield();
}

TestServer::~TestServer() {
    {
        std::lock_guard lock(_work->mutex);
        // Set under the mutex, or a handler that has just looked at it could fall asleep and miss
        // the call.
        _work->isEnding = true;
    }
    _work->changed.notify_all();
    _work->server.stop();
    _work->thread.join();
}

std::string TestServer::address(std::string_view path) const {
    return (HOST + std::to_string(_work->port)).append(path);
}

void TestServer::answer(const std::string& path, TestAnswer answer) {
    this->answer(path, [answer = std::move(answer)](const TestRequest&) { return answer; });
}

void TestServer::answer(const std::string& path, std::function<TestAnswer(const TestRequest&)> answer) {
    std::lock_guard lock(_work->mutex);
    _work->answers[path] = std::move(answer);
}

std::vector<TestRequest> TestServer::requests() const {
    std::lock_guard lock(_work->mutex);
    return _work->requests;
}

std::string TestServer::rude(std::string bytes, bool hangsUp) {
    // Lives as long as this server. The pointer keeps its place in memory when the list grows,
    // since its thread uses it.
    _work->rude.push_back(std::make_unique<RudeServer>(std::move(bytes), hangsUp));
    return HOST + std::to_string(_work->rude.back()->port) + "/";
}

std::string TestServer::closedAddress() {
    int port = 0;
    // The port was free a moment ago and nobody listens there now, so a connection is refused.
    close(listenSomewhere(port));
    return HOST + std::to_string(port) + "/";
}
