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
    _stored.assign(_files.size(), false);
    _done = std::move(done);
    _progress = std::move(progress);
    if (_progress)
        _progress(0);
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
    updater.keepsContent = false;
    updater.loadAndUpdate(
        _files[index].url, _files[index].filePath,
        _alive.guard([this, index](const URLUpdater::Result& result) { finished(index, result.isStored); }));
}

void URLUpdaterMultiThread::finished(size_t index, bool isStored) {
    _stored[index] = isStored;
    _finished++;
    if (!isStored && isAllOrNothing) {
        for (auto& updater : _updaters)
            updater->clear();
        _finished = _files.size();
    }
    auto next = _alive.guard([this] {
        if (_finished < _files.size())
            return startNext();
        auto done = std::exchange(_done, nullptr);
        auto stored = std::exchange(_stored, {});
        if (done)
            done(std::move(stored));
    });
    if (_progress)
        _progress(static_cast<double>(_finished) / static_cast<double>(_files.size()));
    next();
}

void URLUpdaterMultiThread::dispose() {
    _alive.reset();
    _updaters.clear();
    _files.clear();
    _stored.clear();
    _finished = 0;
    _done = nullptr;
    _progress = nullptr;
}
