/*
 * Turns queued names into single files and takes each through one path: read, received if it comes
 * from the web, fileRead, the receiver, and last fileDone, which starts the next. A round ends
 * when _files is empty and nothing is being read; names queued meanwhile start another round,
 * otherwise the receiver gets queueRead. _reading counts the files on their way, including those
 * that wait for a second try or for the foreground, so each file has to pass fileDone exactly
 * once. The callbacks of reads are guarded by _alive, which clear resets, so that answers to a
 * dropped round don't count.
 */
#include "resource/AssetQueue.h"

#include "core/config/Device.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "platform/machine/Sound.h"
#include "resource/AssetFile.h"
#include "resource/AssetManagerExt.h"
#include "resource/AssetRepair.h"

void AssetQueue::enqueue(const std::string& file) {
    // An address of the web is loaded once; a file of the storage may have changed.
    bool isKnown = file.find("://") != std::string::npos && !_addresses.insert(file).second;
    if (!isKnown && !file.empty())
        _queue.push_back(file);
}

void AssetQueue::read() {
    _fileCount = _readCount = 0;
    if (pretendedSeconds)
        Machine::current().clock.call(pretendedSeconds(), _alive.guard([this] { start(); }));
    else
        start();
}

void AssetQueue::clear() {
    _alive.reset();
    _queue.clear();
    _addresses.clear();
    _files.clear();
    _undelivered.clear();
    // Answers still on their way no longer reach fileDone, so nothing else would free their
    // places.
    _reading = 0;
}

void AssetQueue::start() {
    for (const std::string& item : std::exchange(_queue, {})) {
        const AssetFile file(item);
        const Folder* place = file.isRemote ? nullptr : &AssetFile::placeOf(file.path);
        if (!place || !(file.path.ends_with('/') || place->isFolder(file.path))) {
            _files.push_back(file.path);
            continue;
        }
        const std::string folder = URLUtil::endWithSlash(file.path);
        // Comes before the listing, so that files brought back are listed too. The slash is cut
        // off because the call puts its own before each name.
        if (place == &Machine::current().storage)
            AssetRepair::bringBackLostFiles(folder.substr(0, folder.size() - 1));
        for (const std::string& name : place->listAll(folder))
            _files.push_back(folder + name);
    }
    // Files of earlier rounds stay in the sum: after 3 of 3, a round of 2 more makes 5, and its
    // first file gives 4 / 5.
    _fileCount = _readCount + static_cast<int>(_files.size());
    readNext();
}

void AssetQueue::readNext() {
    constexpr int AT_ONCE = 4; // decoded pictures are large
    // The name is popped and the place counted only after read returns, so an answer has to come
    // later and not within that call.
    for (; _reading < AT_ONCE && !_files.empty(); _reading++) {
        read(std::make_shared<AssetFile>(std::move(_files.front())));
        _files.pop_front();
    }
    if (_reading > 0)
        return;
    if (_queue.empty())
        _receiver.queueRead();
    else
        start();
}

void AssetQueue::read(std::shared_ptr<AssetFile> file, bool isAgain) {
    if (file->isSound())
        Sound::openLoudspeaker(); // a sound is decoded for it, on another thread
    if (file->isRemote)
        return Machine::current()
            .http
            .send({.url = file->path}, _alive.guard([this, file, isAgain](HttpAnswer answer) {
                received(file, std::move(answer), isAgain);
            }))
            .release();
    auto done = _alive.guard([this, file, isAgain](const std::optional<Bytes>& content) {
        fileRead(file, content ? file->problem : "there is no such file", isAgain);
    });
    // The lambda holds the file and not the queue; done relies on it having run, as it reads the
    // problem that take left.
    AssetFile::placeOf(file->path).readLater(file->path, std::move(done), [file](ByteView content) {
        file->take(content);
    });
}

void AssetQueue::received(const std::shared_ptr<AssetFile>& file, HttpAnswer answer, bool isAgain) {
    if (answer.failure == HttpFailure::SECURITY) {
        _receiver.logVerbose("security error: " + answer.problem);
        return fail(AssetManagerExt::SECURITY_ERROR, file->path);
    }
    std::string_view type = answer.header("Content-Type");
    // Both prefixes have six characters: in "image/png; q=1" the semicolon is at 9, and 9 - 6 = 3
    // leaves "png". Without a semicolon the length is huge and substr stops at the end.
    if (file->kind.empty() && (type.starts_with("audio/") || type.starts_with("image/")))
        file->kind = type.substr(6, type.find(';') - 6);
    if (answer.ok())
        file->take(answer.body);
    fileRead(file, answer.ok() ? file->problem : answer.problem, isAgain);
}

void AssetQueue::fileRead(const std::shared_ptr<AssetFile>& file, std::string problem, bool isAgain) {
    constexpr double SECONDS = 1;
    // Mending can change the outcome, so the problem is read again. A second try doesn't report
    // damage, or one file could be reported twice.
    if (file->isDamaged() && file->wasRead && !file->isRemote) {
        file->mend();
        problem = file->problem;
        if (file->isDamaged() && !isAgain)
            _receiver.damaged(file->path);
    }
    if (file->isBrokenJson)
        _receiver.logVerbose("Could not parse JSON: " + problem);
    // Broken JSON is not tried again: the file is handed over as it is, and the parse error
    // follows, which also ends in fileDone.
    if (problem.empty() || file->isBrokenJson)
        return whenActive([this, file] {
            _receiver.take(*file);
            file->isBrokenJson ? fail(AssetManagerExt::PARSE_ERROR, file->name) : fileDone();
        });
    logFailure(*file, problem);
    if (isAgain)
        return fail(AssetManagerExt::IO_ERROR, file->path);
    // The second try starts with a fresh AssetFile, and the file keeps its place in _reading
    // during the wait.
    Machine::current().clock.call(
        SECONDS, _alive.guard([this, path = file->path] { read(std::make_shared<AssetFile>(path), true); }));
}

void AssetQueue::logFailure(const AssetFile& file, const std::string& problem) {
    const auto facts = file.isRemote ? std::nullopt : AssetFile::placeOf(file.path).facts(file.path);
    _receiver.logVerbose(
        "IO error: " + problem + " (" + file.path + ") " +
        (facts ? "exists = true, size = " + std::to_string(facts->size) : "exists = false, size = -"));
    if (!file.isRemote && !std::exchange(_hasLoggedStorage, true))
        FileUtil::tryTraceAppStoreFiles();
}

// A phone allows no textures to be made in the background.
void AssetQueue::whenActive(std::function<void()> deliver) {
    Stage* stage = Stage::current();
    if (!stage || stage->active() || !Device::isMobile() || Machine::current().phone.facts.isWindow)
        return deliver();
    _undelivered.push_back(_alive.guard(std::move(deliver)));
    _activationListener = stage->on(Stage::ACTIVATED, [this] {
        // The list is emptied before the calls, since these start further reads and can add to it.
        // Waiting files still count in _reading, so at most four gather here.
        for (const auto& waiting : std::exchange(_undelivered, {}))
            waiting();
    });
}

void AssetQueue::fail(Event<std::string> event, const std::string& what) {
    // Made before the receiver is told: if that clears the queue, a late fileDone would bring
    // _reading to -1.
    auto next = _alive.guard([this] { fileDone(); });
    _receiver.fail(event, what);
    next();
}

void AssetQueue::fileDone() {
    _reading--;
    _readCount++;
    auto next = _alive.guard([this] { readNext(); });
    // The last file of a round reports no ratio, which keeps it below 1: four files give 0.25, 0.5
    // and 0.75.
    if (_readCount < _fileCount)
        _receiver.tellProgress(static_cast<double>(_readCount) / _fileCount);
    next();
}
