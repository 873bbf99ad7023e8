#include "resource/MobileBackloadAssetsUpdater.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"
#include "resource/AssetFile.h"
#include "resource/LoadingInfo.h"
#include "resource/UnzipHelper.h"

#include <nlohmann/json.hpp>

MobileBackloadAssetsUpdater& MobileBackloadAssetsUpdater::getInstance() {
    static PerRun<MobileBackloadAssetsUpdater> instance;
    return *instance;
}

static bool isOnWifi() {
    return Machine::current().network.type() == NetworkType::WIFI;
}

static bool isNetworkFailure(const HttpAnswer& answer) {
    return answer.failure == HttpFailure::NETWORK || answer.failure == HttpFailure::TIMEOUT;
}

static std::string internetInfo() {
    return "Internet info: enabled - [" + LogValue(InternetChecker::isInternetAvailable()).text +
           "] . IsWi-fi - [" + LogValue(isOnWifi()).text + "]";
}

bool MobileBackloadAssetsUpdater::isBaseContentUsed() {
    return ObjectUtil::isTrue(loadingInfo().get("useBaseContent"));
}

void MobileBackloadAssetsUpdater::setIsBaseContentUsed(bool isUsed) {
    loadingInfo().set("useBaseContent", isUsed);
}

void MobileBackloadAssetsUpdater::initializeAndStart(bool forced) {
    Log::log(LOG, this, "[START-STEP- ~9.5] Init and start back assets loader");
    if (_state == State::IDLE)
        _state = State::ARMED;
    if (!forced)
        return;
    _isForced = true;
    if (_state == State::ARMED)
        startCheck(false);
    else
        checkConnection();
}

void MobileBackloadAssetsUpdater::mapUpdated(int level) {
    constexpr int LAST_LEVEL = 30; // after it a dialog asks the player, so nothing starts by itself
    if (_state == State::ARMED)
        startCheck(level == LAST_LEVEL);
}

void MobileBackloadAssetsUpdater::startCheck(bool isHeldBack) {
    constexpr double POLL_SECONDS = 5;
    _state = State::WAITING;
    _failures = 0;
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] { checkConnection(); });
    if (!isOnWifi() && _poll == 0)
        _poll = Machine::current().clock.repeat(POLL_SECONDS, _alive.guard([this] { checkConnection(); }));
    Log::log(LOG, this, "MAssetsUpdater::onMobileReadyToLoad_handler -", internetInfo());
    if (isAllowed() && !isHeldBack && _state == State::WAITING)
        prepare();
}

bool MobileBackloadAssetsUpdater::isAllowed() const {
    return InternetChecker::isInternetAvailable() && (_isForced || isOnWifi());
}

void MobileBackloadAssetsUpdater::checkConnection() {
    Log::log(LOG, this, internetInfo());
    const bool mayLoad = isAllowed();
    if (mayLoad && _state == State::WAITING) {
        Log::log(LOG, this, "MAssetsUpdater::internetAvailable_handler - prepareLoading");
        Machine::current().clock.cancel(std::exchange(_poll, 0));
        prepare();
    } else if (mayLoad && _state == State::INTERRUPTED) {
        Log::log(LOG, this, "MAssetsUpdater::internetAvailable_handler - startSilentLoading");
        startSilentLoading();
    } else if (mayLoad && _state == State::STOPPING) {
        _state = State::FETCHING;
    } else {
        Log::log(LOG, this, "MAssetsUpdater::internetAvailable_handler - update internet info");
    }
}

void MobileBackloadAssetsUpdater::prepare() {
    _state = State::COMPARING;
    _requester.load({.http = {.url = URLConfig::versionURL()},
                     .done = [this](const HttpAnswer& answer) { listReceived(answer); }});
}

void MobileBackloadAssetsUpdater::listReceived(const HttpAnswer& answer) {
    const std::string url = URLConfig::versionURL();
    std::string problem = answer.problem;
    auto json = answer.ok() ? parseJson(answer.text(), url, &problem) : std::nullopt;
    if (auto record = json ? VersionRecord::read(*json, url, problem) : std::nullopt)
        return compare(std::move(*record));
    Log::error(LOG, this, " (urlLoader_ioErrorHandler) Request FAIL url =", url, problem);
    if (isNetworkFailure(answer)) // the game is offline now, and hears when it is back
        _state = State::WAITING;
    else
        tryAgainOrGiveUp([this] { prepare(); });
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
    _state = State::FETCHING;
    _failures = 0;
    AppConfig::setLoadType("CONTENT");
    if (_files.empty())
        return finish();
    _count = {static_cast<int>(_files.size()) - 1, 0};
    auto start = _alive.guard([this] { startSilentLoading(); });
    dispatch(LOAD_STEP, "START");
    start();
}

void MobileBackloadAssetsUpdater::startSilentLoading() {
    constexpr double SILENCE = 3;
    const bool isOnline = InternetChecker::isInternetAvailable();
    _state = _state == State::STOPPING ? State::WAITING : isOnline ? State::FETCHING : State::INTERRUPTED;
    if (_state != State::FETCHING)
        return;
    const std::string url = URLUtil::getDirectoryPath(URLConfig::versionURL()) + _files.front().filePath();
    _requester.load({.http = {.url = url, .idleTimeout = SILENCE},
                     .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void MobileBackloadAssetsUpdater::received(const HttpAnswer& answer) {
    const VersionEntry& entry = _files.front().entry;
    if (!answer.ok())
        Log::error(LOG, this, " (urlLoader_ioErrorHandler) Request FAIL url =", _files.front().filePath());
    if (isNetworkFailure(answer)) {
        _state = _state == State::STOPPING ? State::WAITING : State::INTERRUPTED;
        std::rotate(_files.begin(), _files.begin() + 1, _files.end());
        return;
    }
    if (!answer.ok() || (entry.size > 0 && answer.body.size() != entry.size))
        return fileDone(false);
    Log::log(LOG, this, "Silent loading complete for - [" + entry.file + "] . Start save this");
    FileUtil::write(_pending.path(_files.front().filePath()), answer.body,
                    _alive.guard([this](bool success) { stored(success); }));
}

void MobileBackloadAssetsUpdater::stored(bool success) {
    const VersionLoader::Missing& file = _files.front();
    if (!success || !file.entry.isArchive())
        return fileDone(success);
    Log::log(LOG, this, "Save in storage completed - [" + file.entry.file + "] . Start unzip this");
    UnzipHelper::checkZipUnpacked(_pending.path(file.filePath()),
                                  _alive.guard([this](bool success) { fileDone(success); }));
}

void MobileBackloadAssetsUpdater::fileDone(bool success) {
    const VersionEntry& entry = _files.front().entry;
    if (!success) {
        Log::error(LOG, this, "a part of the content could not be fetched:", entry.file);
        std::rotate(_files.begin(), _files.begin() + 1, _files.end());
        return tryAgainOrGiveUp([this] { startSilentLoading(); });
    }
    if (entry.isArchive())
        Log::log(LOG, this, "Unzip completed - [" + entry.file + "] . Start loading new file");
    _failures = 0;
    _files.pop_front();
    if (_files.empty())
        return finish();
    _count.loadedAssets++;
    auto next = _alive.guard([this] { startSilentLoading(); });
    dispatch(LOADING_COMPLETE, _count);
    next();
}

void MobileBackloadAssetsUpdater::tryAgainOrGiveUp(std::function<void()> again) {
    constexpr int MOST_FAILURES = 5;
    constexpr double PAUSE_SECONDS = 3;
    if (++_failures < MOST_FAILURES) {
        Machine::current().clock.call(PAUSE_SECONDS, _alive.guard(std::move(again)));
        return;
    }
    _state = State::ARMED;
    stopWatching();
    dispatch(LOADING_FAILED);
}

void MobileBackloadAssetsUpdater::stopWatching() {
    _internetListener.stop();
    Machine::current().clock.cancel(std::exchange(_poll, 0));
}

void MobileBackloadAssetsUpdater::finish() {
    Log::log(LOG, this, "MAssetsUpdater::checkFinalizeAndLoadTrying - END LOADING");
    _pending.swapIn(_record);
    setIsBaseContentUsed(false);
    _state = State::COMPLETE;
    stopWatching();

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
    if (!loadingStarted())
        return;
    if (!isOnWifi())
        _state = _state == State::FETCHING ? State::STOPPING : State::WAITING;
    Log::log(LOG, this,
             "MAssetsUpdater::stopLoading - _stopLoadingAndWaitInternetAgain =", _state != State::FETCHING);
}
