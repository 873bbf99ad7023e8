// Fetches new assets, a few files at a time, and unpacks them, all in the folder where they wait for each
// other. What has arrived is never fetched again, so the game may end at any moment.
#pragma once

#include "resource/AssetTrial.h"
#include "resource/PendingAssets.h"
#include "resource/URLUpdaterMultiThread.h"
#include "resource/UnzipHelper.h"
#include "resource/VersionLoader.h"

class AssetsDownload {
public:
    using Files = std::vector<VersionLoader::Missing>;
    using Done = std::function<void(bool success)>; // whether it is true of all files
    using Progress = std::function<void(double ratio)>;

    // `folder` in the storage: "update/". For `tries` and `longestSilence` see URLUpdater.
    AssetsDownload(std::string folder, int tries, double longestSilence);
    void setTries(int tries) { _downloader.tries = tries; }

    // `versionURL` is the address of the list that `record` was read from. The files lie beside it.
    void begin(const VersionRecord& record, const std::string& versionURL);
    bool isReady(const VersionLoader::Missing& file) const; // and unpacked

    // For what has not arrived yet. Where the phone is too full, the player is told.
    bool hasRoom(const Files& files) const;
    // The first that can't be had ends the download. The room was looked for before.
    void download(const Files& files, Done done, Progress progress = nullptr);
    void unpack(const Files& files, Done done, Progress progress = nullptr);
    // When everything has arrived: whether the game can use it. Else this version is not fetched again.
    void tryOut(const VersionRecord& record, Done done) { _trial.begin(pending, record, std::move(done)); }

    PendingAssets pending;

private:
    std::string _root;
    bool _isExpected = false;
    URLUpdaterMultiThread _downloader;
    UnzipQueueHelper _unzipper;
    AssetTrial _trial;
};
