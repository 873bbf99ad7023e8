// The real content as a store would hand it out: the game comes with its first part, a server has the rest.
#pragma once

#include "resource/VersionRecord.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

inline void installSmallPackage(const std::filesystem::path& install) {
    namespace fs = std::filesystem;
    const fs::path content = fs::absolute("build/content"),
                   list = content / "server/mobile_version_base.json";
    fs::create_directories(install / "assets/AND_HD/sound");
    fs::create_symlink(content / "install/embedded", install / "embedded");
    fs::copy_file(list, install / "assets/version.json");
    std::string problem;
    VersionRecord record =
        VersionRecord::read(Json::parse(std::ifstream(list)), list.string(), problem).value();
    for (const VersionEntry& file : record.content["AND_HD"])
        fs::create_symlink(content / "install/assets/AND_HD" / file.place(),
                           install / "assets/AND_HD" / file.place());
}
