/*
 * Archive paths pile up while the check is on, and a load hands them all over, starting the
 * inherited load once unpacking calls back.
 */
#include "attic/foundations/ZippedPack.h"

void ZippedPack::addZipFilePath(const std::string& path) {
    Log::info(LOG, toString(), "(addZipFilePath)", path);
    if (isCheckZip)
        _zipPaths.push_back(path);
}

void ZippedPack::load(Done onComplete, Progress onProgress) {
    _unzipper.checkZipArrayUnpacked(std::exchange(_zipPaths, {}), [this, onComplete, onProgress](bool) {
        AssetManagerExt::load(onComplete, onProgress);
    });
}
