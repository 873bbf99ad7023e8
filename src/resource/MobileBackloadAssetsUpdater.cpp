#include "resource/MobileBackloadAssetsUpdater.h"

#include "core/AppConfig.h"
#include "core/FileUtil.h"
#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/URLConfig.h"
#include "core/URLUtil.h"
#include "platform/machine/Machine.h"
#include "resource/AssetFile.h"
#include "resource/UnzipHelper.h"

#include <nlohmann/json.hpp>

static std::unique_ptr<MobileBackloadAssetsUpdater> instance;

MobileBackloadAssetsUpdater& MobileBackloadAssetsUpdater::getInstance() {
    if (!instance)
        instance = std::make_unique<MobileBackloadAssetsUpdater>();
    return *instance;
}

void MobileBackloadAssetsUpdater::reset() {
    instance.reset();
}

static ValueGroup& loadingInfo() {
    return Machine::current().store.group("loadingInfo");
}

bool MobileBackloadAssetsUpdater::isBaseContentUsed() {
    return ObjectUtil::isTrue(loadingInfo().get("useBaseContent"));
}

void MobileBackloadAssetsUpdater::setIsBaseContentUsed(bool isUsed) {
    loadingInfo().set("useBaseContent", isUsed);
}

void MobileBackloadAssetsUpdater::initializeAndStart(bool forced) {
    Log::log(LOG, "[START-STEP- ~9.5] Init and start back assets loader");
    _isWaiting = false;
    _isArmed = true;
    _failures = 0;
    if (!forced)
        return;
    _isForced = true;
    startCheck(false);
}

void MobileBackloadAssetsUpdater::mapUpdated(int level) {
    constexpr int LAST_LEVEL = 30; // there the player is asked first
    if (_isArmed)
        startCheck(level == LAST_LEVEL);
}

void MobileBackloadAssetsUpdater::startCheck(bool isHeldBack) {
    constexpr double POLL_SECONDS = 5;
    _isArmed = false;
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] { checkConnection(); });
    Machine& machine = Machine::current();
    if (machine.network.type() != NetworkType::WIFI && _poll == 0)
        _poll = machine.clock.repeat(POLL_SECONDS, _alive.guard([this] { checkConnection(); }));
    if (isAllowed() && !isHeldBack && !_isStarted)
        prepare();
}

bool MobileBackloadAssetsUpdater::isAllowed() const {
    return InternetChecker::isInternetAvailable() &&
           (_isForced || Machine::current().network.type() == NetworkType::WIFI);
}

void MobileBackloadAssetsUpdater::checkConnection() {
    if (isAllowed() && !_isStarted) {
        _isWaiting = false;
        _isStarted = _isFetching; // what was begun before goes on
        Machine::current().clock.cancel(std::exchange(_poll, 0));
        prepare();
    } else if (isAllowed() && std::exchange(_isWaiting, false)) {
        startSilentLoading();
    } else {
        _isWaiting = !InternetChecker::isInternetAvailable();
    }
}

void MobileBackloadAssetsUpdater::prepare() {
    if (_isFetching || _requester.busy())
        return;
    const std::string url = URLConfig::versionURL();
    _requester.load({.http = {.url = url}, .done = [this, url](const HttpAnswer& answer) {
                         std::string problem = answer.problem;
                         auto json = answer.ok() ? parseJson(answer.text(), url, &problem) : std::nullopt;
                         auto record = json ? VersionRecord::read(*json, url, problem) : std::nullopt;
                         if (record)
                             compare(std::move(*record));
                         else
                             Log::error(LOG, "the rest of the content is not known:", problem);
                     }});
}

void MobileBackloadAssetsUpdater::compare(VersionRecord record) {
    _record = std::move(record);
    _pending.expect(_record);
    _files.clear();
    for (VersionLoader::Missing& file : VersionLoader::findMissing(_record))
        if (!_pending.hasArrived(file.filePath()) ||
            (file.entry.isArchive() && !_pending.isUnpacked(file.filePath())))
            _files.push_back(std::move(file));
    // The locations come last: they name everything else.
    std::stable_partition(_files.begin(), _files.end(), [](const VersionLoader::Missing& file) {
        return file.entry.file != "locations.json";
    });
    _isStarted = true;
    if (_files.empty())
        return finish();
    _count = {static_cast<int>(_files.size()) - 1, 0};
    AppConfig::setLoadType("CONTENT");
    auto start = _alive.guard([this] { startSilentLoading(); });
    dispatch(LOAD_STEP, "START");
    start();
}

void MobileBackloadAssetsUpdater::startSilentLoading() {
    constexpr double SILENCE = 3;
    if (_isWaiting || _files.empty() || std::exchange(_isFetching, true))
        return;
    const std::string url = URLUtil::getDirectoryPath(URLConfig::versionURL()) + _files.front().url();
    _requester.load({.http = {.url = url, .idleTimeout = SILENCE},
                     .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void MobileBackloadAssetsUpdater::received(const HttpAnswer& answer) {
    const VersionEntry& entry = _files.front().entry;
    const bool isNetworkError =
        answer.failure == HttpFailure::NETWORK || answer.failure == HttpFailure::TIMEOUT;
    if (isNetworkError) { // the game is offline now, and hears when it is not
        _isFetching = false;
        std::rotate(_files.begin(), _files.begin() + 1, _files.end());
        return;
    }
    if (!answer.ok() || (entry.size > 0 && answer.body.size() != entry.size))
        return fileDone(false);
    Log::log(LOG, "Silent loading complete for - [" + entry.file + "] . Start save this");
    FileUtil::write(_pending.path(_files.front().filePath()), answer.body,
                    _alive.guard([this](bool success) { stored(success); }));
}

void MobileBackloadAssetsUpdater::stored(bool success) {
    const VersionLoader::Missing& file = _files.front();
    if (!success || !file.entry.isArchive())
        return fileDone(success);
    Log::log(LOG, "Save in storage completed - [" + file.entry.file + "] . Start unzip this");
    UnzipHelper::checkZipUnpacked(_pending.path(file.filePath()),
                                  _alive.guard([this](bool success) { fileDone(success); }));
}

void MobileBackloadAssetsUpdater::fileDone(bool success) {
    constexpr int MOST_FAILURES = 5; // then the next start tries again
    _isFetching = false;
    if (!success) {
        Log::error(LOG, "a part of the content could not be fetched:", _files.front().entry.file);
        std::rotate(_files.begin(), _files.begin() + 1, _files.end());
        if (++_failures < MOST_FAILURES)
            startSilentLoading();
        return;
    }
    _files.pop_front();
    if (_files.empty())
        return finish();
    _count.loadedAssets++;
    auto next = _alive.guard([this] { startSilentLoading(); });
    dispatch(LOADING_COMPLETE, _count);
    next();
}

void MobileBackloadAssetsUpdater::finish() {
    Log::log(LOG, "MAssetsUpdater::checkFinalizeAndLoadTrying - END LOADING");
    _pending.swapIn(_record);
    setIsBaseContentUsed(false);
    _internetListener.stop();
    Machine::current().clock.cancel(std::exchange(_poll, 0));

    AssetFile locations(URLConfig::mobileAssetPathUrl() + URLConfig::platformDir() + "locations.json");
    locations.read();
    auto tellRest = _alive.guard([this] {
        dispatch(LOAD_STEP, "FINISHED");
        dispatch(LOADING_COMPLETE, _count);
    });
    dispatch(CONTENT_COMPLETE, locations.object ? *locations.object : Json());
    tellRest();
}

void MobileBackloadAssetsUpdater::stopLoading() {
    if (!_isStarted)
        return;
    const bool isOnWifi = Machine::current().network.type() == NetworkType::WIFI;
    _isWaiting = _isWaiting || !isOnWifi;
    _isStarted = isOnWifi;
    Log::log(LOG, "MAssetsUpdater::stopLoading - _stopLoadingAndWaitInternetAgain =", _isWaiting);
}
