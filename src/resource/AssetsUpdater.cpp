#include "resource/AssetsUpdater.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/AssetRepair.h"
#include "resource/MobileBackloadAssetsUpdater.h"

#include <nlohmann/json.hpp>

using Backload = MobileBackloadAssetsUpdater;

// Whether the later lands are there is known best to the list that came with the assets. The setting may have
// been lost, or restored to what it was before they came.
static void recallContent() {
    Folder& storage = Machine::current().storage;
    const std::string assets = URLConfig::mobileAssetPathUrl(), list = assets + "version.json";
    const auto stored = VersionRecord::load(storage, list);
    if (!stored && storage.exists(list))
        storage.remove(list); // nobody else has to find out that it is damaged
    auto isBase = stored ? stored->isBase : std::nullopt;
    if (!isBase && (!Backload::isBaseContentKnown() || !storage.exists(assets)))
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
    Folder& storage = Machine::current().storage;
    if (storage.exists("app-storage:")) // older versions made this folder by mistake
        storage.remove("app-storage:");

    // A run that was killed while it exchanged old assets for new ones has left that half done.
    _pending.finishSwap();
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

    // There must be room for the archives, and for the new packs beside the old ones.
    uint64_t size = 0;
    for (const VersionLoader::Missing& file : _missing)
        size += file.entry.size;
    if (Machine::current().storage.freeSpace() / (1 + UnzipHelper::MAX_ZIP_FACTOR) > size)
        return download();
    Log::error(LOG, this, "there is no room for an update of bytes:", size);
    finish(false);
}

void AssetsUpdater::download() {
    const std::string root = URLUtil::getDirectoryPath(_versionURL);
    if (root.empty()) {
        Log::warn(LOG, this, "files are missing, and there is no server to ask for them:", _missing.size());
        return finish(false);
    }
    _pending.expect(*_record);
    std::vector<URLUpdaterMultiThread::File> files;
    for (const VersionLoader::Missing& file : _missing)
        if (!_pending.hasArrived(file.filePath()))
            files.push_back({root + file.url(), _pending.path(file.filePath()), file.entry.size});
    _downloader.isAllOrNothing = true;
    auto downloaded = [this](const URLUpdaterMultiThread::Results& results) {
        if (std::ranges::all_of(results, &URLUpdater::Result::isStored))
            unzip();
        else
            finish(false);
    };
    _downloader.loadAndUpdateArray(std::move(files), downloaded,
                                   [this](double ratio) { setProgress(ratio, 0); });
}

void AssetsUpdater::unzip() {
    Log::log(LOG, this, "[START-STEP-11] (MOBILE) Unzip loaded assets");
    dispatch(LOADING_STEP, "START-STEP-11/(MOBILE) Unzip loaded assets");
    std::vector<std::string> archives;
    for (const VersionLoader::Missing& file : _missing)
        if (file.entry.isArchive() && !_pending.isUnpacked(file.filePath()))
            archives.push_back(_pending.path(file.filePath()));
    if (!archives.empty() && !isUnzipOnLoad)
        return finish(false);
    if (!archives.empty())
        FileUtil::tryTraceAppStoreFiles();
    _unzipper.checkZipArrayUnpacked(
        std::move(archives), [this](bool success) { finish(success); },
        [this](double ratio) { setProgress(1, ratio); });
}

void AssetsUpdater::finish(bool success) {
    const auto before = VersionRecord::stored();
    if (_record)
        _record->isBase = Backload::isBaseContentUsed();
    if (success && _record && (!_missing.empty() || !before || !before->isSameAs(*_record)))
        _pending.swapIn(*_record);
    else if (success && _versionLoader.hasAnswer())
        _pending.clear(); // of an update that was withdrawn
    else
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
