#include "resource/AssetsUpdater.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/AssetRepair.h"
#include "resource/LoadingInfo.h"
#include "resource/MobileBackloadAssetsUpdater.h"

#include <nlohmann/json.hpp>

using Backload = MobileBackloadAssetsUpdater;

// The version of which some file did not come at the last start.
static constexpr const char* STUCK = "stuckUpdate";

// Whether the later lands are there is known best to the list that came with the assets. The setting may have
// been lost, or restored to what it was before they came.
static void recallContent() {
    Folder& storage = Machine::current().storage;
    const auto& stored = VersionRecord::stored();
    if (!stored && storage.exists(VersionRecord::storedPath()))
        storage.remove(VersionRecord::storedPath()); // nobody else has to find out that it is damaged
    auto isBase = stored ? stored->isBase : std::nullopt;
    if (!isBase && (!Backload::isBaseContentKnown() || !storage.exists(URLConfig::mobileAssetPathUrl())))
        if (const auto& shipped = VersionRecord::shipped())
            isBase = shipped->isBase;
    if (isBase)
        Backload::setIsBaseContentUsed(*isBase);
}

void AssetsUpdater::updateAssets(const std::string& versionURL, Done done,
                                 std::function<void(double)> progress) {
    if (_done)
        return;
    _versionURL = versionURL;
    _done = std::move(done);
    _progress = std::move(progress);

    // A run that was killed while it exchanged old assets for new ones has left that half done.
    _download.pending.finishSwap();
    const bool wasBase = Backload::isBaseContentUsed();
    Backload::takeRest();
    recallContent();

    const bool mustCopy = MobileIncludeAssetsHelper::isNeeded();
    if (Backload::isBaseContentUsed()) {
        _versionURL = URLConfig::versionURLForBaseContent();
        Backload::getInstance().initializeAndStart();
    } else {
        if (wasBase)
            _versionURL = URLConfig::versionURL(); // the list of the first lands would drop the others
        PendingAssets(Backload::FOLDER).clear();
    }
    if (!mustCopy)
        return mendCopies();
    Log::log(LOG, this, "[START-STEP- ~9] Load Included Assets");
    _included.loadIncludedAssets([this] { mendCopies(); });
}

// This and the check of the version each look at every file, so each gets a frame of its own.
void AssetsUpdater::mendCopies() {
    AssetRepair::mendDamagedCopies();
    Machine::current().clock.call(0, _alive.guard([this] { checkVersion(); }));
}

void AssetsUpdater::checkVersion() {
    Log::log(LOG, this, "[START-STEP-9] Load Version");
    dispatch(LOADING_STEP, "START-STEP-9/Load Version");
    setProgress(0, 0);
    _versionLoader.checkUpdates(_versionURL, [this](auto record, auto missing) {
        versionChecked(std::move(record), std::move(missing));
    });
}

void AssetsUpdater::versionChecked(std::optional<VersionRecord> record,
                                   std::vector<VersionLoader::Missing> missing) {
    _record = std::move(record);
    _missing = std::move(missing);
    constexpr const char* STEP = "START-STEP-10/Update assets (load zips&files from web to local storage)";
    Log::log(LOG, this, "[START-STEP-10] (MOBILE) Update assets (load zips&files from web to local storage)");
    dispatch(LOADING_STEP, STEP);
    if (_missing.empty())
        return unzip();
    if (_versionURL.empty()) {
        Log::warn(LOG, this, "files are missing, and there is no server to ask for them:", _missing.size());
        return finish(false);
    }
    // A file that never comes would hold each start anew, so from the second one on it is asked for once.
    const Json label = _record->version ? *_record->version : Json("none");
    _download.setTries(loadingInfo().get(STUCK) == label ? 1 : TRIES);
    _download.begin(*_record, _versionURL);
    if (!_download.hasRoom(_missing))
        return finish(false);
    _download.download(
        _missing,
        [this, label](bool success) {
            loadingInfo().set(STUCK, success ? Json() : label);
            success ? unzip() : finish(false);
        },
        [this](double ratio) { setProgress(ratio, 0); });
}

void AssetsUpdater::unzip() {
    Log::log(LOG, this, "[START-STEP-11] (MOBILE) Unzip loaded assets");
    dispatch(LOADING_STEP, "START-STEP-11/(MOBILE) Unzip loaded assets");
    if (std::ranges::any_of(_missing, [](const auto& file) { return file.entry.isArchive(); })) {
        if (!isUnzipOnLoad)
            return finish(false);
        FileUtil::tryTraceAppStoreFiles();
    }
    _download.unpack(
        _missing, [this](bool success) { success ? tryOut() : finish(false); },
        [this](double ratio) { setProgress(1, ratio); });
}

void AssetsUpdater::tryOut() {
    if (_missing.empty())
        return finish(true);
    _record->isBase = Backload::isBaseContentUsed();
    _download.tryOut(*_record, [this](bool success) { finish(success); });
}

void AssetsUpdater::finish(bool success) {
    const auto& before = VersionRecord::inUse();
    if (_record)
        _record->isBase = Backload::isBaseContentUsed();
    const bool isNew = success && _record && (!_missing.empty() || !before || !before->isSameAs(*_record));
    const bool isStored = isNew && _download.pending.swapIn(*_record);
    if (isNew && !isStored)
        FileUtil::diskIsFull();
    if (success && !isNew && _versionLoader.hasAnswer())
        _download.pending.clear(); // of an update that was withdrawn
    else if (!isStored)
        _record = before;
    if (_record)
        _record->listResources();
    setProgress(1, 1);
    _missing.clear();
    _progress = nullptr;
    auto done = std::exchange(_done, nullptr);
    done(std::exchange(_record, std::nullopt));
}

void AssetsUpdater::setProgress(double downloaded, double unpacked) {
    if (_progress)
        _progress(0.5 * downloaded + 0.5 * unpacked);
}
