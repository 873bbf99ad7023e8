/*
 * Keeps up to _limit downloads going until a whole list is through. loadAndUpdateArray() calls
 * startNext() that many times, and each finished() begins one more, so of eight files with a limit
 * of 6 the seventh starts when the first ends. Results are placed by index, whatever the order of
 * arrival.
 */
#include "resource/URLUpdaterMultiThread.h"

void URLUpdaterMultiThread::loadAndUpdateArray(std::vector<File> files, Done done,
                                               std::function<void(double)> progress) {
    dispose();
    if (files.empty()) {
        if (done)
            done({});
        return;
    }
    _files = std::move(files);
    _results.resize(_files.size());
    _done = std::move(done);
    _progress = std::move(progress);
    if (_progress)
        _progress(0);
    // A download can end within this very loop, and its callback may dispose() of the run; the
    // guard then stops the remaining starts.
    auto start = _alive.guard([this] { startNext(); });
    for (int i = 0; i < _limit; i++)
        start();
}

void URLUpdaterMultiThread::startNext() {
    const size_t index = _updaters.size();
    if (index >= _files.size())
        return;
    URLUpdater& updater = *_updaters.emplace_back(std::make_unique<URLUpdater>());
    updater.fileSize = _files[index].size;
    updater.keepsContent = updater.isParseJSON = isParseJSON;
    updater.tries = tries;
    updater.longestSilence = longestSilence;
    updater.loadAndUpdate(
        _files[index].url, _files[index].filePath,
        _alive.guard([this, index](const URLUpdater::Result& result) { finished(index, result); }));
}

void URLUpdaterMultiThread::finished(size_t index, URLUpdater::Result result) {
    _results[index] = std::move(result);
    _finished++;
    if (!_results[index].isStored && isAllOrNothing) {
        for (auto& updater : _updaters)
            updater->clear();
        // Counts the stopped files as finished, so that progress shows 1 and next() reports the
        // end.
        _finished = _files.size();
    }
    // Guarded before _progress is called, since that may dispose() of everything here.
    auto next = _alive.guard([this] {
        if (_finished < _files.size())
            return startNext();
        auto done = std::exchange(_done, nullptr);
        const Results results = std::exchange(_results, {});
        if (done)
            done(results);
    });
    if (_progress)
        _progress(static_cast<double>(_finished) / static_cast<double>(_files.size()));
    next();
}

void URLUpdaterMultiThread::dispose() {
    _alive.reset();
    _updaters.clear();
    _files.clear();
    _results.clear();
    _finished = 0;
    _done = nullptr;
    _progress = nullptr;
}
