/*
 * Fetches the missing files of a version into the waiting folder and unpacks the archives there.
 * begin() must come before download(), as it sets the address to fetch from and notes whether the
 * folder expects this record. What has arrived or been unpacked is skipped, so the steps can be
 * repeated after a break.
 */
#include "resource/AssetsDownload.h"

#include "core/net/URLUtil.h"
#include "core/utils/FileUtil.h"

AssetsDownload::AssetsDownload(std::string folder, int tries, double longestSilence)
    : pending(std::move(folder)) {
    _downloader.isAllOrNothing = true;
    _downloader.tries = tries;
    _downloader.longestSilence = longestSilence;
}

void AssetsDownload::begin(const VersionRecord& record, const std::string& versionURL) {
    _root = URLUtil::getDirectoryPath(versionURL);
    _isExpected = pending.expect(record);
}

bool AssetsDownload::isReady(const VersionLoader::Missing& file) const {
    return file.entry.isArchive() ? pending.isUnpacked(file.filePath()) : pending.hasArrived(file.filePath());
}

// There must be room for the archives, and for the new packs beside the old ones.
bool AssetsDownload::hasRoom(const Files& files) const {
    uint64_t size = 0;
    for (const VersionLoader::Missing& file : files)
        if (!pending.hasArrived(file.filePath()))
            size += file.entry.size;
    // If the factor were 3, 10 MB still to fetch would ask for 40 MB: 10 for the archives and 30
    // for what comes out of them.
    return FileUtil::hasRoom(size * (1 + UnzipHelper::MAX_ZIP_FACTOR));
}

void AssetsDownload::download(const Files& files, Done done, Progress progress) {
    // Then the callback runs before download() returns.
    if (!_isExpected)
        return done(false);
    std::vector<URLUpdaterMultiThread::File> wanted;
    for (const VersionLoader::Missing& file : files)
        if (!pending.hasArrived(file.filePath()))
            wanted.push_back({_root + file.url(), pending.path(file.filePath()), file.entry.size});
    _downloader.loadAndUpdateArray(
        std::move(wanted),
        [done = std::move(done)](const URLUpdaterMultiThread::Results& results) {
            done(std::ranges::all_of(results, &URLUpdater::Result::isStored));
        },
        std::move(progress));
}

void AssetsDownload::unpack(const Files& files, Done done, Progress progress) {
    std::vector<std::string> archives;
    // Relies on all files having arrived: plain ones are then ready and drop out, which leaves
    // just the archives still packed.
    for (const VersionLoader::Missing& file : files)
        if (!isReady(file))
            archives.push_back(pending.path(file.filePath()));
    _unzipper.checkZipArrayUnpacked(std::move(archives), std::move(done), std::move(progress));
}
