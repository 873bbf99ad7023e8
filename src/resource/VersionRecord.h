// What a version file says: every file of the game's assets, with what tells its content apart from others.
#pragma once

#include "platform/basics/Json.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Folder;

struct VersionEntry {
    std::string file;       // in its folder: "ru.json", "sound/lobby.mp3", "CommonElements.zip"
    std::string ver;        // the SHA-1 of its content; "" where the list doesn't say
    uint64_t size = 0;      // bytes; 0 where the list doesn't say
    std::string versionDir; // "v12/", where the file came from a list of its own

    bool isArchive() const { return file.ends_with(".zip"); }
    // Where its content lies: an archive becomes the folder of its name.
    std::string place() const { return isArchive() ? file.substr(0, file.size() - 4) : file; }
};

// For each platform ("AND_HD") the files of each pack, as paths beneath the root of all assets.
using ResourceMap = std::map<std::string, std::map<std::string, std::vector<std::string>>>;

struct VersionRecord {
    std::shared_ptr<const Json> version;                      // a label; none where the file has none
    std::map<std::string, std::vector<VersionEntry>> content; // by folder, "AND_HD"
    // What lay directly in the folder of each pack after it was unpacked.
    std::map<std::string, std::vector<std::string>> filesList;

    std::optional<bool> isBase; // the later lands are still to be fetched; unknown in a server's list
    std::vector<VersionEntry> versionList; // further version files that belong to this one
    // Which files describe packs, and packs that are folders of loose files. Not kept in the file.
    std::vector<std::string> resourceJsonURLArray;
    ResourceMap defaultResourceJSON;

    // None, with the reason in `problem`, for what is no version file.
    static std::optional<VersionRecord> read(const Json& json, std::string_view fileName,
                                             std::string& problem);
    std::string toText() const;
    // None where there is no such file; one that is broken is told in the log.
    static std::optional<VersionRecord> load(const Folder& place, const std::string& path);
    static const std::optional<VersionRecord>& stored();  // of the assets in the storage
    static const std::optional<VersionRecord>& shipped(); // of those that came with the game
    static const std::optional<VersionRecord>& inUse();   // the first of both that there is
    static std::string storedPath();
    static void storedHasChanged(); // by whoever has written or removed that file
    void listResources();           // finds the descriptions and the folders

    bool isSameAs(const VersionRecord& other) const; // the same files under the same label
    const VersionEntry* find(std::string_view folder, std::string_view file) const;
    bool hasFilesIn(const std::string& folder, const std::string& pack) const; // "sound/lobby.mp3" in "sound"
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
