// Asks the server which assets there are now, and finds out what of them the game lacks.
#pragma once

#include "core/net/URLRequester.h"
#include "resource/VersionRecord.h"

#include <functional>

class VersionLoader {
public:
    static constexpr const char* LOG = "framework.resource.version";

    struct Missing {
        std::string folder; // "AND_HD"
        VersionEntry entry;

        std::string filePath() const { return folder + "/" + entry.file; }
        std::string url() const; // beneath the root of all assets
    };
    // Without an answer, `record` is that of the assets in use; none where there are no assets either.
    using Done = std::function<void(std::optional<VersionRecord> record, std::vector<Missing> missing)>;

    // Calls back once, unless the loader ends before. Offline nobody is asked.
    void checkUpdates(const std::string& versionURL, Done done);

    // Whether the last record came from the server.
    bool hasAnswer() const { return _hasAnswer; }

    // What of `record` is neither in the storage nor came with the game.
    static std::vector<Missing> findMissing(const VersionRecord& record);

private:
    void request();
    void received(const HttpAnswer& answer);
    void merge(const std::string& versionDir, std::optional<VersionRecord> listed);
    void process(VersionRecord record);
    void finish(std::optional<VersionRecord> record);

    std::string _versionURL;
    Done _done;
    std::optional<URLRequesterQueue> _requests;
    std::optional<VersionRecord> _merged; // of several files; none once one of them has failed
    int _outstanding = 0, _tries = 0;
    bool _hasAnswer = false;
    CallId _timer = 0; // then the game starts with what it has
    Alive _alive;
};
