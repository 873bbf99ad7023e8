// Downloads many files into the storage, a few at a time.
#pragma once

#include "resource/URLUpdater.h"

#include <memory>
#include <vector>

class URLUpdaterMultiThread {
public:
    struct File {
        std::string url;
        std::string filePath;
        uint64_t size = 0; // 0 for any
    };
    using Results = std::vector<URLUpdater::Result>; // in the order of the files
    using Done = std::function<void(const Results& results)>;

    explicit URLUpdaterMultiThread(int limit = 6) : _limit(limit) {}

    bool isAllOrNothing = false; // ends with the first file that can't be had
    bool isParseJSON = false;    // the results hold what the files say; else the files are only stored
    int tries = 3;               // for each file, as is the next
    double longestSilence = 15;

    // At once where there are no files. Progress is the part of the files that are finished.
    void loadAndUpdateArray(std::vector<File> files, Done done,
                            std::function<void(double ratio)> progress = nullptr);
    void dispose();

private:
    void startNext();
    void finished(size_t index, URLUpdater::Result result);

    int _limit;
    std::vector<File> _files;
    std::vector<std::unique_ptr<URLUpdater>> _updaters; // of the files begun so far
    Results _results;
    size_t _finished = 0;
    Done _done;
    std::function<void(double)> _progress;
    Alive _alive;
};
