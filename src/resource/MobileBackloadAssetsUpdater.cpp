/*
 * Fetches the rest of the content in the background while the game runs on the first lands, and
 * puts it to use once all of it has arrived and passed its trial. initializeAndStart() arms the
 * loader, and mapUpdated() or a forced call starts it. goOn() is the hub: it waits for a
 * connection that is allowed, then asks for the list or fetches the front of _files. Failures come
 * back to it after a pause until there are too many, and the last file leads through finish() to
 * takeAll().
 */
#include "resource/MobileBackloadAssetsUpdater.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"
#include "resource/AssetFile.h"
#include "resource/AssetRepair.h"
#include "resource/LoadingInfo.h"
#include "resource/RefusedFiles.h"

#include <nlohmann/json.hpp>

MobileBackloadAssetsUpdater& MobileBackloadAssetsUpdater::getInstance() {
    static PerRun<MobileBackloadAssetsUpdater> instance;
    return *instance;
}

static bool isOnWifi() {
    return Machine::current().network.type() == NetworkType::WIFI;
}

static std::string internetInfo() {
    return "Internet info: enabled - [" + LogValue(InternetChecker::isInternetAvailable()).text +
           "] . IsWi-fi - [" + LogValue(isOnWifi()).text + "]";
}

bool MobileBackloadAssetsUpdater::isBaseContentUsed() {
    return ObjectUtil::isTrue(loadingInfo().get("useBaseContent"));
}

bool MobileBackloadAssetsUpdater::isBaseContentKnown() {
    return loadingInfo().has("useBaseContent");
}

void MobileBackloadAssetsUpdater::setIsBaseContentUsed(bool isUsed) {
    loadingInfo().set("useBaseContent", isUsed);
    // Written out at once, because takeRest() counts on the setting being stored before the files
    // are exchanged.
    loadingInfo().flush();
}

// The setting comes first. A run that is killed before the exchange is complete repeats both; the other way
// round the next start would take the later lands for a mistake and remove them.
bool MobileBackloadAssetsUpdater::takeRest() {
    // Looks at the folder and not at this run's download, so it also completes what an earlier run
    // left there.
    PendingAssets pending(FOLDER);
    if (!pending.isComplete())
        return false;
    const bool wasBase = isBaseContentUsed();
    setIsBaseContentUsed(false);
    const bool isTaken = pending.finishSwap();
    // The later lands are not in place, so the game must go on as it did before.
    if (!isTaken)
        setIsBaseContentUsed(wasBase);
    return isTaken;
}

void MobileBackloadAssetsUpdater::initializeAndStart(bool forced) {
    Log::log(LOG, this, "[START-STEP- ~9.5] Init and start back assets loader");
    if (_state == State::IDLE)
        _state = State::ARMED;
    if (!forced)
        return;
    // Set before the check below, so that a loader waiting for Wi-Fi now goes on over mobile data.
    _isForced = true;
    if (_state == State::ARMED)
        start();
    else
        checkConnection();
}

void MobileBackloadAssetsUpdater::mapUpdated() {
    if (_state == State::ARMED)
        start();
}

void MobileBackloadAssetsUpdater::start() {
    _hasGivenUp = false;
    _failures = 0;
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] { checkConnection(); });
    Log::log(LOG, this, "MAssetsUpdater::onMobileReadyToLoad_handler -", internetInfo());
    goOn();
}

bool MobileBackloadAssetsUpdater::canLoad() const {
    return InternetChecker::isInternetAvailable() && !_hasGivenUp && !URLConfig::versionURL().empty();
}

bool MobileBackloadAssetsUpdater::isAllowed() const {
    return InternetChecker::isInternetAvailable() && (_isForced || isOnWifi());
}

void MobileBackloadAssetsUpdater::checkConnection() {
    Log::log(LOG, this, internetInfo());
    // Only a waiting loader is moved on from here. While it loads or pauses, another callback will
    // do that, and a second goOn() would fetch the same file twice.
    if (_state != State::WAITING || !isAllowed())
        return Log::log(LOG, this, "MAssetsUpdater::internetAvailable_handler - update internet info");
    Log::log(LOG, this, "MAssetsUpdater::internetAvailable_handler -",
             _files.empty() ? "prepareLoading" : "startSilentLoading");
    goOn();
}

void MobileBackloadAssetsUpdater::goOn() {
    constexpr double POLL_SECONDS = 5; // nobody tells when mobile data gives way to Wi-Fi
    if (!isAllowed()) {
        _state = State::WAITING;
        // Zero means that no timer runs; a second one would be lost track of and never cancelled.
        if (_poll == 0)
            _poll =
                Machine::current().clock.repeat(POLL_SECONDS, _alive.guard([this] { checkConnection(); }));
        return;
    }
    Machine::current().clock.cancel(std::exchange(_poll, 0));
    _state = State::LOADING;
    // An empty queue means that the list has yet to be compared. giveUp() empties it, so each new
    // start asks for a fresh list.
    if (_files.empty())
        loadList();
    else
        loadFile();
}

void MobileBackloadAssetsUpdater::loadList() {
    _versionLoader.checkUpdates(URLConfig::versionURL(), [this](auto record, auto missing) {
        if (_versionLoader.hasAnswer())
            compare(std::move(*record), std::move(missing));
        else
            tryAgainOrGiveUp();
    });
}

void MobileBackloadAssetsUpdater::compare(VersionRecord record, std::vector<VersionLoader::Missing> missing) {
    // Once the later lands are in use, only damaged files may be fetched here. With nothing
    // missing at all, the test passes too.
    const auto isDamaged = [](const VersionLoader::Missing& file) {
        return AssetRepair::isLeftToUpdate(file.folder, file.entry.file);
    };
    if (!isBaseContentUsed() && !std::ranges::all_of(missing, isDamaged))
        return giveUp(State::IDLE); // there is a new version, which the next start fetches
    _record = std::move(record);
    // With this off, AssetTrial looks packs up in the record instead of taking each for published.
    _record.isBase = false;
    _download.begin(_record, URLConfig::versionURL());
    // Asked after begin(), which tells the waiting folder what to expect. What an earlier run
    // brought is dropped from the queue.
    std::erase_if(missing, [this](const auto& file) { return _download.isReady(file); });
    _files.assign(missing.begin(), missing.end());
    AppConfig::setLoadType("CONTENT");
    // Leaves before _failures is reset. Otherwise an exchange that keeps failing in takeAll()
    // would come round here without end.
    if (_files.empty())
        return finish();
    _failures = 0;
    // The last file is left out, as it leads to finish() and not to the counting in fileDone().
    // Five files thus count from 0 to 4.
    _count = {static_cast<int>(_files.size()) - 1, 0};
    // Guarded before the dispatch, because a listener may do away with this loader; then nothing
    // more happens.
    auto next = _alive.guard([this] { goOn(); });
    dispatch(LOAD_STEP, "START");
    next();
}

void MobileBackloadAssetsUpdater::loadFile() {
    // A copy, since the callbacks run later and need the file whatever becomes of the queue.
    const AssetsDownload::Files file{_files.front()};
    if (!_download.hasRoom(file))
        return giveUp(State::IDLE); // nobody wants to be told of it after every level
    _download.download(file, [this, file](bool success) {
        if (!success)
            return fileDone(false);
        const std::string& name = file.front().entry.file;
        Log::log(LOG, this, "Silent loading complete for - [" + name + "] . Start save this");
        Log::log(LOG, this, "Save in storage completed - [" + name + "] . Start unzip this");
        _download.unpack(file, [this](bool isUnpacked) { fileDone(isUnpacked); });
    });
}

void MobileBackloadAssetsUpdater::fileDone(bool success) {
    // Refers into the queue, so it must not be used once the queue has been rotated or popped.
    const VersionEntry& entry = _files.front().entry;
    if (!success) {
        Log::error(LOG, this, "a part of the content could not be fetched:", entry.file);
        // Asking again would bring the same refused file.
        if (RefusedFiles::contains(entry))
            return giveUpForNow();
        // The others get their turn first: A, B, C becomes B, C, A.
        std::rotate(_files.begin(), _files.begin() + 1, _files.end());
        return tryAgainOrGiveUp();
    }
    Log::log(LOG, this, "Unzip completed - [" + entry.file + "] . Start loading new file");
    // So only failures in a row count towards the limit.
    _failures = 0;
    _files.pop_front();
    if (_files.empty())
        return finish();
    _count.loadedAssets++;
    auto next = _alive.guard([this] { goOn(); });
    dispatch(LOADING_COMPLETE, _count);
    next();
}

void MobileBackloadAssetsUpdater::tryAgainOrGiveUp() {
    constexpr int MOST_FAILURES = 3;
    constexpr double PAUSE_SECONDS = 3;
    // The first and second failure each lead to a pause, the third gives up.
    if (++_failures < MOST_FAILURES) {
        _state = State::PAUSED;
        Machine::current().clock.call(PAUSE_SECONDS, _alive.guard([this] { goOn(); }));
        return;
    }
    giveUpForNow();
}

// Where the later lands are still missing, the next level won starts it again.
void MobileBackloadAssetsUpdater::giveUpForNow() {
    // From ARMED, mapUpdated() can start it again. From IDLE it takes a new call of
    // initializeAndStart() or fetchDamaged().
    giveUp(isBaseContentUsed() ? State::ARMED : State::IDLE);
}

void MobileBackloadAssetsUpdater::giveUp(State next) {
    // All is settled before the dispatch, so that a listener finds the loader at rest and may
    // start it again.
    _state = next;
    _hasGivenUp = true;
    _isForced = false;
    _files.clear();
    stopWatching();
    dispatch(LOADING_FAILED);
}

void MobileBackloadAssetsUpdater::stopWatching() {
    _internetListener.stop();
    Machine::current().clock.cancel(std::exchange(_poll, 0));
}

void MobileBackloadAssetsUpdater::finish() {
    Log::log(LOG, this, "MAssetsUpdater::checkFinalizeAndLoadTrying - END LOADING");
    _download.tryOut(_record, [this](bool isUsable) {
        if (isUsable)
            takeAll();
        else
            giveUpForNow();
    });
}

void MobileBackloadAssetsUpdater::takeAll() {
    // The folder must be marked complete first, or takeRest() does nothing. After a failure the
    // queue is empty, so the next attempt asks for the list again and skips the files that are
    // still ready.
    if (!_download.pending.complete(_record) || !takeRest())
        return tryAgainOrGiveUp();
    _state = State::COMPLETE;
    stopWatching();

    // Read only now, after the exchange has put the new files in place.
    AssetFile locations(URLConfig::mobileAssetPathUrl() + URLConfig::platformDir() + "locations.json");
    locations.read();
    // Made before CONTENT_COMPLETE is sent, as its listeners may end this loader; the last two
    // events are then left out.
    auto tellRest = _alive.guard([this] {
        dispatch(LOAD_STEP, "FINISHED");
        dispatch(LOADING_COMPLETE, _count);
    });
    dispatch(CONTENT_COMPLETE, locations.object ? *locations.object : Json());
    tellRest();
}

void MobileBackloadAssetsUpdater::stopLoading() {
    // Stops no transfer. The file under way is finished, and goOn() then waits unless there is
    // Wi-Fi.
    _isForced = false;
    Log::log(LOG, this, "MAssetsUpdater::stopLoading - _stopLoadingAndWaitInternetAgain =", !isAllowed());
}

bool MobileBackloadAssetsUpdater::fetchDamaged() {
    const bool isUnderWay = _state == State::WAITING || loadingStarted();
    if (isBaseContentUsed() || URLConfig::versionURL().empty() || !InternetChecker::isInternetAvailable())
        return false;
    if (!isUnderWay) {
        _isForced = true; // the player is waiting for it
        start();
    }
    // True means that a fetch is under way, not that it worked; the outcome comes by the events.
    return true;
}
