// Downloads one file into the storage. Where that fails the stored copy serves, or else what came with the
// game. It always comes to an end, and calls back once.
#pragma once

#include "core/net/URLRequester.h"
#include "platform/basics/Json.h"

class URLUpdater {
public:
    static constexpr const char* LOG = "framework.net.updater";

    struct Result {
        std::optional<Bytes> content;     // none where there was nothing to be had
        bool isStored = false;            // downloaded as it should be, and written
        bool isEmbedded = false;          // it came with the game
        std::shared_ptr<const Json> json; // with `isParseJSON`
    };
    using Done = std::function<void(Result result)>;

    URLUpdater() = default;
    URLUpdater(const URLUpdater&) = delete;
    ~URLUpdater() { clear(); }

    uint64_t fileSize = 0; // what it should be; 0 for any
    int tries = 3;
    double longestSilence = 15; // seconds without a single byte
    bool keepsContent = true;   // the result holds what was downloaded; large files are only stored
    bool isAsyncWrite = true;   // else the file is written before the frame goes on
    bool isParseJSON = false;   // an answer that is no JSON object, such as a login page, counts as none
    std::function<bool(ByteView)> checkFileCallback; // whether what came is what was asked for

    // With a stored copy, a server that says nothing for `localTimeout` seconds is not waited for. Ignored
    // while a download is under way.
    void loadAndUpdate(std::string url, std::string filePath, Done done,
                       std::optional<std::string> embedded = std::nullopt, double localTimeout = 0);
    void clear(); // nobody is called any more

    // The stored copy of a file, or else what came with the game for the current download.
    std::optional<Bytes> loadFromFileSystem(const std::string& filePath) const;

    const std::string& url() const { return _url; }
    const std::string& filePath() const { return _filePath; }

private:
    void start();
    void received(const HttpAnswer& answer);
    void takeStored();
    void tryAgainLater();
    void complete(Result result);

    URLRequester _requester;
    std::string _url, _filePath;
    Done _done;
    std::optional<std::string> _embedded;
    double _localTimeout = 0;
    CallId _timer = 0;
    uint64_t _loaded = 0;
    int _wrongSizes = 0, _failures = 0;
    Alive _alive;
};
