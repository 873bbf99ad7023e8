#include "platform/machine/Http.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>

static bool sameName(std::string_view one, std::string_view other) {
    return one.size() == other.size() && strncasecmp(one.data(), other.data(), one.size()) == 0;
}

std::string_view HttpAnswer::header(std::string_view name) const {
    for (auto& [key, value] : headers)
        if (sameName(key, name))
            return value;
    return {};
}

std::string encodeUrl(std::string_view text) {
    std::string encoded;
    for (unsigned char letter : text) {
        if (std::isalnum(letter) || std::string_view("-_.~").find(letter) != std::string_view::npos) {
            encoded += static_cast<char>(letter);
        } else {
            encoded += '%';
            encoded += "0123456789ABCDEF"[letter >> 4];
            encoded += "0123456789ABCDEF"[letter & 15];
        }
    }
    return encoded;
}

std::string decodeUrl(std::string_view text) {
    std::string decoded;
    for (size_t index = 0; index < text.size(); ++index) {
        char letter = text[index] == '+' ? ' ' : text[index];
        if (letter == '%' && index + 2 < text.size() &&
            std::isxdigit(static_cast<uint8_t>(text[index + 1])) &&
            std::isxdigit(static_cast<uint8_t>(text[index + 2]))) {
            letter = static_cast<char>(std::stoi(std::string(text.substr(index + 1, 2)), nullptr, 16));
            index += 2;
        }
        decoded += letter;
    }
    return decoded;
}

std::string encodeForm(const HttpValues& values) {
    std::string form;
    for (auto& [key, value] : values)
        form += (form.empty() ? "" : "&") + encodeUrl(key) + "=" + encodeUrl(value);
    return form;
}

// "page?a=1" and {b, 2} are "page?a=1&b=2".
static std::string addressOf(const HttpRequest& request) {
    std::string address = request.url.substr(0, request.url.find('#'));
    if (!request.post && !request.form.empty()) {
        if (size_t query = address.find('?'); query == std::string::npos)
            address += '?';
        else if (query + 1 != address.size() && address.back() != '&')
            address += '&';
        address += encodeForm(request.form);
    }
    for (size_t blank = 0; (blank = address.find(' ', blank)) != std::string::npos;)
        address.replace(blank, 1, "%20");
    return address;
}

bool HttpAnswer::isDecision() const {
    constexpr int TIMEOUT = 408, TOO_EARLY = 425, TOO_MANY_REQUESTS = 429, FIRST_SERVER_ERROR = 500;
    return status < FIRST_SERVER_ERROR && status != TIMEOUT && status != TOO_EARLY &&
           status != TOO_MANY_REQUESTS;
}

static bool isOnThisMachine(std::string_view url) {
    const size_t scheme = url.find("://");
    const std::string_view rest = scheme == url.npos ? "" : url.substr(scheme + 3);
    const std::string_view host = rest.substr(0, rest.find_first_of(":/?#"));
    return host == "127.0.0.1" || sameName(host, "localhost") || rest.starts_with("[::1]");
}

// ---- One transfer

struct HttpTransfer::State {
    explicit State(HttpRequest what) : request(std::move(what)) {}
    ~State();
    void prepare();
    void conclude(CURLcode result);
    bool goesOn();
    bool takesTooLong(double now) const;
    HttpFailure kindOf(CURLcode result) const;
    static size_t takeBody(char* data, size_t, size_t size, void* state);
    static int takeProgress(void* state, curl_off_t total, curl_off_t loaded, curl_off_t, curl_off_t sent);

    HttpRequest request;
    Http::Done done;
    Http::Progress progress;
    std::weak_ptr<Http::Engine> engine;

    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::string sentBody; // curl reads it from here
    char problem[CURL_ERROR_SIZE] = "";

    HttpAnswer answer;
    HttpProgress received;
    curl_off_t sent = 0;
    bool moved = false; // something came or went since the last step
    bool over = false;
    double startedAt = 0, lastMove = 0;
    uint64_t loadedThen = 0; // at the last move
};

static size_t takeHeader(char* data, size_t, size_t size, void* user) {
    auto& headers = static_cast<HttpAnswer*>(user)->headers;
    std::string_view line(data, size);
    line = line.substr(0, line.find_last_not_of(" \t\r\n") + 1);
    size_t colon = line.find(':');
    // Each answer in a chain of redirections begins anew.
    if (line.starts_with("HTTP/"))
        headers.clear();
    else if (colon != std::string_view::npos)
        headers.emplace_back(line.substr(0, colon),
                             line.substr(std::min(line.find_first_not_of(" \t", colon + 1), line.size())));
    return size;
}

size_t HttpTransfer::State::takeBody(char* data, size_t, size_t size, void* user) {
    auto& state = *static_cast<State*>(user);
    Bytes& body = state.answer.body;
    if (body.size() + size > state.request.largest)
        return 0;
    body.insert(body.end(), data, data + size);
    return size;
}

int HttpTransfer::State::takeProgress(void* user, curl_off_t total, curl_off_t loaded, curl_off_t,
                                      curl_off_t sent) {
    auto& state = *static_cast<State*>(user);
    HttpProgress now{static_cast<uint64_t>(loaded), static_cast<uint64_t>(total)};
    state.moved |= now.loaded != state.received.loaded || sent != state.sent;
    state.received = now;
    state.sent = sent;
    return 0;
}

HttpTransfer::State::~State() {
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
}

void HttpTransfer::State::prepare() {
    handle = curl_easy_init();
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, problem);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // a cancelled transfer doesn't wait for a slow name server
    set(CURLOPT_URL, addressOf(request).c_str());
    if (isOnThisMachine(request.url)) // no proxy of the network can reach it
        set(CURLOPT_PROXY, "");
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    // A server that has moved gets what was meant for it. After 303 there is only an answer to fetch.
    set(CURLOPT_POSTREDIR, long(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
    set(CURLOPT_ACCEPT_ENCODING, "");

    if (request.post) {
        sentBody = request.form.empty() ? ByteView(request.body).text() : encodeForm(request.form);
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(sentBody.size()));
        set(CURLOPT_POSTFIELDS, sentBody.c_str());
    }
    headers = curl_slist_append(headers, "Expect:"); // a body goes at once, without asking whether it may
    for (auto& [name, value] : request.headers) {
        std::string line = name + ": " + value;
        std::erase_if(line, [](char letter) { return letter == '\r' || letter == '\n'; });
        headers = curl_slist_append(headers, line.c_str());
    }
    set(CURLOPT_HTTPHEADER, headers);

    set(CURLOPT_HEADERFUNCTION, takeHeader);
    set(CURLOPT_HEADERDATA, &answer);
    set(CURLOPT_WRITEFUNCTION, takeBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_XFERINFOFUNCTION, takeProgress);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
}

HttpFailure HttpTransfer::State::kindOf(CURLcode result) const {
    switch (result) {
    case CURLE_OK:
        return answer.status >= 400 ? HttpFailure::STATUS : HttpFailure::NONE;
    case CURLE_OPERATION_TIMEDOUT:
        return HttpFailure::TIMEOUT;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_INVALIDCERTSTATUS:
        return HttpFailure::SECURITY;
    case CURLE_UNSUPPORTED_PROTOCOL:
        // Either the address, a redirection's too, is no web address, or what came back is no HTTP.
        return answer.status != 0 || !sameName(request.url.substr(0, 4), "http") ? HttpFailure::SECURITY
                                                                                 : HttpFailure::NETWORK;
    default:
        return HttpFailure::NETWORK;
    }
}

void HttpTransfer::State::conclude(CURLcode result) {
    over = true;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    answer.failure = kindOf(result);
    if (answer.failure == HttpFailure::STATUS)
        answer.problem = "the server answered with status " + std::to_string(status);
    else if (answer.failure != HttpFailure::NONE)
        answer.problem = *problem ? problem : curl_easy_strerror(result);
}

// A server that lets an answer drip is as good as silent.
bool HttpTransfer::State::goesOn() {
    constexpr uint64_t DRIPS = 500;
    const bool drips = loadedThen > 0 && received.loaded > loadedThen && received.loaded < loadedThen + DRIPS;
    if (!moved || drips)
        return false;
    loadedThen = received.loaded;
    return true;
}

bool HttpTransfer::State::takesTooLong(double now) const {
    return (request.idleTimeout > 0 && now - lastMove >= request.idleTimeout) ||
           (request.timeout > 0 && now - startedAt >= request.timeout);
}

// ---- All of them

struct Http::Engine : Animated, std::enable_shared_from_this<Http::Engine> {
    using Transfer = std::shared_ptr<HttpTransfer::State>;

    explicit Engine(Clock& clock) : clock(clock) {
        static const CURLcode READY = curl_global_init(CURL_GLOBAL_DEFAULT);
        (void)READY;
        multi = curl_multi_init();
    }

    ~Engine() override {
        end();
        curl_multi_cleanup(multi);
    }

    void start(Transfer transfer) {
        transfer->engine = weak_from_this();
        transfer->startedAt = transfer->lastMove = time;
        transfer->prepare();
        curl_multi_add_handle(multi, transfer->handle);
        running.push_back(std::move(transfer));
        clock.add(shared_from_this());
    }

    // True when it was still running.
    bool stop(const Transfer& transfer) {
        auto found = std::find(running.begin(), running.end(), transfer);
        if (found == running.end())
            return false;
        curl_multi_remove_handle(multi, transfer->handle);
        running.erase(found);
        return true;
    }

    void end() {
        while (!running.empty())
            stop(Transfer(running.back()));
    }

    bool advance(double seconds) override {
        time += seconds;
        int count = 0;
        curl_multi_perform(multi, &count);

        while (CURLMsg* message = curl_multi_info_read(multi, &count)) {
            HttpTransfer::State* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->conclude(message->data.result);
        }

        // The callbacks may start, cancel and end anything, so what has news is gathered first.
        std::vector<Transfer> news;
        for (const Transfer& transfer : running) {
            if (transfer->goesOn())
                transfer->lastMove = time;
            if (!transfer->over && transfer->takesTooLong(time))
                transfer->conclude(CURLE_OPERATION_TIMEDOUT);
            if (transfer->moved || transfer->over)
                news.push_back(transfer);
        }
        for (const Transfer& transfer : news) {
            if (std::exchange(transfer->moved, false) && transfer->progress && isRunning(transfer))
                transfer->progress(transfer->received);
            if (!transfer->over || !stop(transfer))
                continue;
            if (auto done = std::move(transfer->done))
                done(std::move(transfer->answer));
        }
        return !running.empty();
    }

    bool isRunning(const Transfer& transfer) const {
        return std::find(running.begin(), running.end(), transfer) != running.end();
    }

    Clock& clock;
    CURLM* multi;
    std::vector<Transfer> running;
    double time = 0;
};

Http::Http(Clock& clock) : _engine(std::make_shared<Engine>(clock)) {}

Http::~Http() {
    _engine->end();
    _engine->clock.remove(_engine.get());
}

HttpTransfer Http::send(HttpRequest request, Done done, Progress progress) {
    HttpTransfer transfer;
    transfer._state = std::make_shared<HttpTransfer::State>(std::move(request));
    transfer._state->done = std::move(done);
    transfer._state->progress = std::move(progress);
    _engine->start(transfer._state);
    return transfer;
}

int Http::running() const {
    return static_cast<int>(_engine->running.size());
}

void Http::wait(double seconds) {
    curl_multi_poll(_engine->multi, nullptr, 0, static_cast<int>(seconds * 1000), nullptr);
}

// ---- The handle

HttpTransfer& HttpTransfer::operator=(HttpTransfer&& other) noexcept {
    if (this != &other) {
        cancel();
        _state = std::move(other._state);
    }
    return *this;
}

void HttpTransfer::cancel() {
    auto state = std::exchange(_state, nullptr);
    if (auto engine = state ? state->engine.lock() : nullptr)
        engine->stop(state);
}

void HttpTransfer::release() {
    _state = nullptr;
}

bool HttpTransfer::running() const {
    auto engine = _state ? _state->engine.lock() : nullptr;
    return engine && engine->isRunning(_state);
}
