/*
 * Unpacks archives from the storage into folders beside them, a slice at a time, and several of
 * them in turn. checkZipUnpacked() reads the archive, open() checks room and format, and
 * writeNext() hands entries to write() until none is left or something breaks. _writing counts the
 * writes under way plus one for the reading, and whoever brings it to 0 calls finish(). The
 * callbacks hold the helper, which keeps it alive until then.
 */
#include "resource/UnzipHelper.h"

#include "core/Log.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/RefusedFiles.h"

#include <chrono>

void UnzipHelper::checkZipUnpacked(const std::string& path, Done done, bool isShortPath) {
    std::shared_ptr<UnzipHelper> helper(new UnzipHelper(path, std::move(done), isShortPath));
    Machine::current().storage.readLater(
        path, [helper](std::optional<Bytes> content) { helper->open(std::move(content)); });
}

UnzipHelper::UnzipHelper(std::string path, Done done, bool isShortPath)
    : _path(std::move(path)),
      _place(URLUtil::getDirectoryPath(_path)),
      _folder(_path.substr(0, _path.rfind('.'))),
      _isShortPath(isShortPath),
      _done(std::move(done)) {}

void UnzipHelper::open(std::optional<Bytes> content) {
    constexpr uint64_t LARGEST_PACK = 256 << 20; // it is unpacked in memory
    Folder& storage = Machine::current().storage;
    if (!content)
        return finish("there is no such archive");
    const uint64_t space = storage.freeSpace();
    // A 10 MB archive needs more than 20 MB free; exactly 20 is refused.
    if (space <= content->size() * MAX_ZIP_FACTOR) {
        Log::error(LOG, this, "free space:", space, "archive:", content->size(),
                   "needed:", content->size() * MAX_ZIP_FACTOR);
        return finish("Error at constructor! UnzipHelper error! Not enough disk space!");
    }
    std::string problem;
    _archive = ZipArchive::open(std::move(*content), _path, &problem, std::min(space, LARGEST_PACK));
    if (!_archive) {
        // With more room than LARGEST_PACK the free space was not the limit, so the archive itself
        // is to blame and finish() puts it among the refused ones.
        _isDamaged = space > LARGEST_PACK; // else it may only lack room
        return finish(problem);
    }
    // Files of an earlier unpacking that the new archive lacks would otherwise stay in the folder.
    storage.remove(_folder);
    _writing = 1; // until all entries were read
    writeNext();
}

// Only a few entries are unpacked in each frame, so that the game keeps moving.
void UnzipHelper::writeNext() {
    using Time = std::chrono::steady_clock;
    constexpr auto PORTION = std::chrono::milliseconds(8);
    const Time::time_point start = Time::now();
    // The time is looked at between entries, so one large entry can still take longer than the 8
    // ms.
    for (; !_isBroken && _next < _archive->count() && Time::now() - start < PORTION; _next++) {
        const ZipArchive::Entry& entry = _archive->entry(_next);
        if (entry.folder || entry.name.find('.') == std::string::npos)
            continue;
        if (!(_place + entry.name).starts_with(_folder + "/")) { // it would pass for a part of another pack
            Log::error(LOG, this, _path, "holds a file that is none of its own:", entry.name);
            continue;
        }
        std::string problem;
        if (auto content = _archive->read(_next, &problem))
            write(entry.name, std::move(*content));
        else
            _isBroken = _isDamaged = true;
    }
    auto self = shared_from_this();
    // Once reading ends, its own share of _writing goes; if writes are still open then, the last
    // of them calls finish() instead.
    if (!_isBroken && _next < _archive->count())
        Machine::current().clock.call(0, [self] { self->writeNext(); });
    else if (--_writing == 0)
        finish();
}

void UnzipHelper::write(const std::string& name, Bytes content) {
    const size_t firstSlash = name.find('/');
    const std::string shortPath =
        firstSlash == std::string::npos ? name : name.substr(0, firstSlash) + name.substr(name.rfind('/'));
    // Counted as written, or an archive whose files are all there already would pass for an empty
    // one.
    if (_isShortPath && FileUtil::checkExists(shortPath)) {
        _written++;
        return;
    }
    _writing++;
    FileUtil::write(_isShortPath ? shortPath : _place + name, std::move(content),
                    [self = shared_from_this()](bool success) {
                        // A failed write also stops writeNext() from reading further, but finish()
                        // still waits for the writes under way. It is no sign of damage, so the
                        // archive is not refused for it.
                        self->_isBroken |= !success;
                        self->_written++;
                        if (--self->_writing == 0)
                            self->finish();
                    });
}

void UnzipHelper::finish(const std::string& problem) {
    const bool success = problem.empty() && !_isBroken && _written > 0;
    const bool isEmpty = problem.empty() && !_isBroken && _written == 0;
    Folder& storage = Machine::current().storage;
    // Must come before the archive is removed below, as the hash is taken from its content.
    if (const auto useless = _isDamaged || isEmpty ? storage.read(_path) : std::nullopt)
        RefusedFiles::add(sha1(*useless));
    if (!success) {
        Log::error(LOG, this, _path,
                   problem.empty() ? "it is broken, empty, or could not be written" : problem);
        storage.remove(_folder);
    }
    storage.remove(_path);
    if (_done)
        _done(success);
}

void UnzipQueueHelper::checkZipArrayUnpacked(std::vector<std::string> paths, UnzipHelper::Done done,
                                             std::function<void(double)> progress) {
    // Cuts off the answer of an archive from an earlier call, which would otherwise count towards
    // the new list.
    _alive.reset();
    _paths = std::move(paths);
    _unpacked = 0;
    _success = true;
    _done = std::move(done);
    _progress = std::move(progress);
    next();
}

void UnzipQueueHelper::next() {
    if (_unpacked == _paths.size()) {
        if (auto done = std::exchange(_done, nullptr))
            done(_success);
        return;
    }
    UnzipHelper::checkZipUnpacked(_paths[_unpacked], _alive.guard([this](bool success) {
        // One failure does not stop the queue; the rest is still unpacked and the end reports
        // false.
        _success &= success;
        _unpacked++;
        auto go = _alive.guard([this] { next(); });
        if (_progress)
            _progress(static_cast<double>(_unpacked) / static_cast<double>(_paths.size()));
        go();
    }));
}
