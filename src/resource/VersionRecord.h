// What a version file says: every file of the game's assets, with what tells its content apart from others.
#pragma once

#include "platform/Json.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct VersionEntry {
    std::string file;       // in its folder: "ru.json", "sound/lobby.mp3", "CommonElements.zip"
    std::string ver;        // the SHA-1 of its content; "" where the list doesn't say
    uint64_t size = 0;      // bytes; 0 where the list doesn't say
    std::string versionDir; // "v12/", where the file came from a list of its own
};

// For each platform ("AND_HD") the files of each pack, as paths beneath the root of all assets.
using ResourceMap = std::map<std::string, std::map<std::string, std::vector<std::string>>>;

struct VersionRecord {
    std::shared_ptr<const Json> version;                      // a label; none where the file has none
    std::map<std::string, std::vector<VersionEntry>> content; // by folder, "AND_HD"
    // What lay directly in the folder of each pack after it was unpacked.
    std::map<std::string, std::vector<std::string>> filesList;

    // Which files describe packs, and packs that are folders of loose files. Not kept in the file.
    std::vector<std::string> resourceJsonURLArray;
    ResourceMap defaultResourceJSON;

    // None, with the reason in `problem`, for what is no version file.
    static std::optional<VersionRecord> read(const Json& json, std::string_view fileName,
                                             std::string& problem);
    std::string toText() const;
    // That of the assets which the game has now.
    static std::optional<VersionRecord> stored();
    void listResources(); // finds the descriptions and the folders

    const VersionEntry* find(std::string_view folder, std::string_view file) const;
};

// Where a listed file lies. Without a folder it is looked for in the device's own and in all shared ones.
namespace VersionUtil {

bool isSkippedFolder(const std::string& folder); // it belongs to another kind of device

struct Found {
    const VersionEntry* entry = nullptr;
    std::string dir; // the folder that lists it
};
Found getFileVersionObjectByFilePath(const VersionRecord* record, std::string_view path,
                                     std::string_view folder = {});
std::string getFileVersionHash(const VersionRecord* record, std::string_view path,
                               std::string_view folder = {});
std::string getLocalRootFilePath(const VersionRecord* record, std::string_view path,
                                 std::string_view folder = {}); // "AND_HD/ru.json"
std::string getRemoteRootFilePath(const VersionRecord* record, std::string_view path,
                                  std::string_view folder = {}); // "v12/AND_HD/ru.json?ver=..."
std::string generateFullAssetURL(const VersionRecord* record, std::string_view rootUrl, std::string_view path,
                                 std::string_view folder = {});

}
