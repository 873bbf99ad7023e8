// A pack whose archives are unpacked before it is loaded. The game unpacks its assets when they arrive, so it
// has no such packs.
#pragma once

#include "resource/AssetManagerExt.h"
#include "resource/UnzipHelper.h"

class ZippedPack : public AssetManagerExt {
public:
    using AssetManagerExt::AssetManagerExt;

    static inline bool isCheckZip = false; // with this off, archives are passed over
    void addZipFilePath(const std::string& path);
    void load(Done onComplete = nullptr, Progress onProgress = nullptr);

private:
    std::vector<std::string> _zipPaths;
    UnzipQueueHelper _unzipper;
};
