/*
 * Hands each request from the thread of its connection to the game's thread, and the answer back.
 * A connection puts an Exchange into a shared list and sleeps; a step of the clock runs the
 * handler over that list and wakes the sleepers. An answer without a delay goes out at once, any
 * other through sendLate, while further steps count its delay down. One mutex guards the list, the
 * answers in it and the flag that ends all waiting.
 */
#include "backstage/server/HttpServer.h"

#include "platform/machine/Http.h"

#include <atomic>
#include <condition_variable>
#include <httplib.h>
#include <list>
#include <map>
#include <optional>
#include <sstream>

namespace backstage {

namespace {

constexpr const char* LOOPBACK = "127.0.0.1";
// 16 << 20 is 16,777,216 bytes. It bounds both what the library accepts and what readRequest
// gathers.
constexpr size_t LARGEST_REQUEST = 16 << 20;
// A request keeps its thread until its delay has passed, so at most this many wait together and
// further connections queue.
constexpr int THREADS = 16;

struct Exchange {
    WebRequest request;
    std::optional<WebAnswer> answer; // its delay counts down
};

// Of a value that comes twice the first one counts.
void readForm(const std::string& form, std::map<std::string, std::string>& values) {
    std::istringstream pairs(form);
    // The first "=" divides a pair: "a=1=2" gives a the value "1=2", a lone "b" gets an empty
    // value, and the gap in "a=1&&b" is skipped.
    for (std::string pair; std::getline(pairs, pair, '&');)
        if (const size_t mark = pair.find('='); !pair.empty())
            values.emplace(decodeUrl(pair.substr(0, mark)),
                           mark == std::string::npos ? "" : decodeUrl(pair.substr(mark + 1)));
}

// The library's own readers refuse forms of more than 8 KB, such as a save, and the parts of a ticket. So the
// body is read as it is, and a form in parts stays one value.
WebRequest readRequest(const httplib::Request& http, const httplib::ContentReader* reader) {
    // The values of the address go in first, and as emplace replaces nothing, they win over a form
    // value of the same name.
    WebRequest request{http.path, {http.params.begin(), http.params.end()}, http.get_header_value("Cookie")};
    // Asked before the header that tells it is erased.
    const bool isInParts = http.is_multipart_form_data();
    httplib::Headers& headers = const_cast<httplib::Request&>(http).headers;
    headers.erase("Content-Type");
    headers.erase("Accept-Encoding"); // packing an answer costs more than sending it to the same machine
    std::string body;
    // Returning false stops the reader as soon as the body has outgrown the limit.
    auto receive = [&](const char* bytes, size_t count) {
        return body.append(bytes, count).size() <= LARGEST_REQUEST;
    };
    // Without a body, or when reading it broke off, the request has just the values of its
    // address.
    if (!reader || !(*reader)(receive))
        return request;
    if (isInParts)
        request.values.emplace("parts", std::move(body));
    else
        readForm(body, request.values);
    return request;
}

}

struct HttpServer::Work : Animated {
    Handler handler;
    httplib::Server server;
    std::thread thread;
    std::atomic<int> port = 0;

    std::mutex mutex; // guards what follows
    std::condition_variable changed;
    std::list<std::shared_ptr<Exchange>> exchanges;
    bool isEnding = false;

    // On the game's thread.
    bool advance(double seconds) override {
        // The handler runs under this lock, so new requests can't enter the list while it works.
        std::lock_guard lock(mutex);
        for (const auto& exchange : exchanges) {
            // A delay starts to run at the step after the one that answered: 1 second at steps of
            // 0.5 has passed two steps later.
            if (exchange->answer)
                exchange->answer->delay -= seconds;
            else
                exchange->answer = handler(exchange->request);
        }
        if (!exchanges.empty())
            changed.notify_all();
        return true;
    }

    // On the thread of a connection.
    void serve(WebRequest request, httplib::Response& response) {
        // Shared, because the list and the callbacks below still need it when this method has
        // returned.
        auto exchange = std::make_shared<Exchange>(std::move(request));
        std::unique_lock lock(mutex);
        exchanges.push_back(exchange);
        changed.wait(lock, [&] { return exchange->answer || isEnding; });
        const WebAnswer answer = exchange->answer.value_or(WebAnswer{.breaksOff = true});
        response.status = answer.status;
        // A delayed exchange has to stay in the list, for advance counts down only what it finds
        // there.
        if (answer.delay <= 0 && !answer.breaksOff) {
            exchanges.remove(exchange);
            return response.set_content(answer.body, answer.type.c_str());
        }
        response.set_chunked_content_provider(
            answer.type.c_str(),
            [this, exchange](size_t, httplib::DataSink& sink) { return sendLate(*exchange, sink); },
            [this, exchange](bool) {
                // Called when the library is done with the response, also after a failure, so a
                // lost connection leaves no exchange behind.
                std::lock_guard lock(mutex);
                exchanges.remove(exchange);
            });
    }

    bool sendLate(const Exchange& exchange, httplib::DataSink& sink) {
        std::unique_lock lock(mutex);
        // The short wait lets a closed connection be noticed even while the clock makes no step.
        while (!isEnding && exchange.answer->delay > 0 && sink.is_writable())
            changed.wait_for(lock, std::chrono::milliseconds(10));
        if (isEnding || exchange.answer->delay > 0 || exchange.answer->breaksOff)
            return false;
        // Writing may block, and under the lock it would hold up the game's thread. The body no
        // longer changes once it is given.
        lock.unlock();
        sink.write(exchange.answer->body.data(), exchange.answer->body.size());
        sink.done();
        return true;
    }
};

HttpServer::HttpServer(Clock& clock, Handler handler) : _clock(clock), _work(std::make_shared<Work>()) {
    // A plain pointer, since the callbacks live inside the server that Work owns: a shared one
    // would keep Work alive for good.
    Work* work = _work.get();
    work->handler = std::move(handler);
    httplib::Server& server = work->server;
    server.new_task_queue = [] { return new httplib::ThreadPool(THREADS); };
    server.set_keep_alive_max_count(1); // an idle connection would keep a thread, and the game from ending
    server.set_payload_max_length(LARGEST_REQUEST);
    server.set_tcp_nodelay(true);
    // By itself the library would share a port that somebody else has.
    server.set_socket_options([](int socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    // A page from elsewhere may lead a browser here under a name of its own.
    server.set_pre_routing_handler([work](const httplib::Request& request, httplib::Response& response) {
        if (request.get_header_value("Host") == std::string(LOOPBACK) + ":" + std::to_string(work->port))
            return httplib::Server::HandlerResponse::Unhandled;
        constexpr int MISDIRECTED = 421;
        response.status = MISDIRECTED;
        return httplib::Server::HandlerResponse::Handled;
    });
    server.Get(".*", [work](const httplib::Request& request, httplib::Response& response) {
        work->serve(readRequest(request, nullptr), response);
    });
    server.Post(".*", [work](const httplib::Request& request, httplib::Response& response,
                             const httplib::ContentReader& reader) {
        work->serve(readRequest(request, &reader), response);
    });
    // Comes after the handler is set, because a step of the clock calls it.
    _clock.add(_work);
}

// First the clock lets go, so no request is answered any more. Then the flag wakes the waiting
// threads, without which the join would wait for them.
HttpServer::~HttpServer() {
    _clock.remove(_work.get());
    {
        std::lock_guard lock(_work->mutex);
        _work->isEnding = true;
    }
    _work->changed.notify_all();
    _work->server.stop();
    if (_work->thread.joinable())
        _work->thread.join();
}

// To be called once: assigning to a std::thread that still runs ends the program.
int HttpServer::listen(int wishedPort) {
    constexpr int FIRST_PORT = 1024, LAST_PORT = 65535;
    httplib::Server& server = _work->server;
    // A wish such as 80 or 70000 is not even tried, and a port that is taken leads to a free one
    // too.
    const bool isWishMet =
        wishedPort >= FIRST_PORT && wishedPort <= LAST_PORT && server.bind_to_port(LOOPBACK, wishedPort);
    const int port = isWishMet ? wishedPort : server.bind_to_any_port(LOOPBACK);
    if (port <= 0)
        return 0;
    // Set before the first request can come, since the check of the Host header compares with it.
    _work->port = port;
    _work->thread = std::thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) // before that it could not be stopped
        std::this_thread::yield();
    return port;
}

int HttpServer::heldRequests() const {
    std::lock_guard lock(_work->mutex);
    return static_cast<int>(std::ranges::count_if(_work->exchanges, [](const auto& exchange) {
        return exchange->answer && exchange->answer->delay > 0;
    }));
}

}
