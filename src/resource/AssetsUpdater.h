// Brings the assets up to date before any pack is loaded. The player waits for it, so it always ends: what
// can't be had now is tried again at the next start, and the game goes on with the assets it has.
#pragma once

#include "resource/AssetsDownload.h"
#include "resource/MobileIncludeAssetsHelper.h"

class AssetsUpdater : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.resource.updater";
    static constexpr Event<std::string> LOADING_STEP{"framework.resource.updater.step"};

    // The record of the assets in use; none where there are none.
    using Done = std::function<void(std::optional<VersionRecord> record)>;

    // With this off, downloaded archives wait aside until a start that unpacks them. The game leaves it on.
    bool isUnzipOnLoad = true;

    // Calls back once. Ignored while it runs.
    void updateAssets(const std::string& versionURL, Done done,
                      std::function<void(double ratio)> progress = nullptr);

private:
    static constexpr int TRIES = 3;

    void mendCopies();
    void checkVersion();
    void versionChecked(std::optional<VersionRecord> record, std::vector<VersionLoader::Missing> missing);
    void unzip();
    void tryOut();
    void finish(bool success);
    void setProgress(double downloaded, double unpacked);

    std::string _versionURL;
    Done _done;
    std::function<void(double)> _progress;
    std::optional<VersionRecord> _record;
    std::vector<VersionLoader::Missing> _missing;

    MobileIncludeAssetsHelper _included;
    VersionLoader _versionLoader;
    AssetsDownload _download{"update/", TRIES, 5};
    Alive _alive;
};
