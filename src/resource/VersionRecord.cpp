/*
 * Turns version files into records and back, keeps the records of the stored and the shipped
 * assets, and builds file paths from a record. load() reads and parses a text and hands it to
 * read(), which checks it. stored(), shipped() and inUse() share knownRecords; once the stored
 * file has been written or removed, storedHasChanged() must be called, else stored() goes on
 * giving the old record. The path functions in VersionUtil look a file up with
 * getFileVersionObjectByFilePath() and add what its entry tells.
 */
#include "resource/VersionRecord.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

static constexpr const char* LOG = "framework.resource.version";

namespace {

// Both lists are long, and read once.
struct KnownRecords {
    std::optional<VersionRecord> shipped =
        VersionRecord::load(Machine::current().install, "assets/version.json");
    std::optional<VersionRecord> stored;
    // Kept apart from `stored`, as an empty record may also mean that the file was looked for and
    // isn't there.
    bool isStoredKnown = false;
};
PerRun<KnownRecords> knownRecords;

}

std::optional<VersionRecord> VersionRecord::read(const Json& json, std::string_view fileName,
                                                 std::string& problem) {
    VersionRecord record;
    JsonReader file(json, fileName);
    // A file with nothing but "versionList" passes as well; its record then has an empty
    // `content`.
    if (!json.is_object() || !(file.has("content") || file.has("versionList"))) {
        problem = std::string(fileName) + ": expected an object with \"content\"";
        return std::nullopt;
    }
    if (file.has("version"))
        record.version = std::make_shared<Json>(json["version"]);
    // Left unset without the key, so that "unknown" stays different from false, here and in
    // toText().
    if (file.has("base"))
        record.isBase = file.flag("base", false);
    for (auto& [folder, entries] : file.object("content").members())
        for (const JsonReader& entry : entries.list()) {
            const std::string name = entry.text("file"), path = folder + "/" + name;
            // An entry whose path insideName() would alter is logged and left out, and the others
            // are still read. A negative size becomes 0 before the cast, since -1 would turn into
            // a huge unsigned number.
            if (insideName(path) == path)
                record.content[folder].push_back(
                    {name, entry.text("ver", ""),
                     static_cast<uint64_t>(std::max<int64_t>(entry.longInteger("size", 0), 0)),
                     entry.text("versionDir", "")});
            else
                Log::error(LOG, TypeKey::of<VersionRecord>(), fileName,
                           "lists a file that would lie outside of its folder:", path);
        }
    for (const JsonReader& entry : file.list("versionList"))
        record.versionList.push_back({entry.text("file"), entry.text("ver", "")});
    for (auto& [pack, names] : file.object("fileslist").members())
        for (const JsonReader& name : names.list())
            record.filesList[pack].push_back(name.text());
    // The reader is asked for its verdict once, at the end; if it isn't ok, the whole record is
    // dropped.
    problem = file.problem();
    return file.ok() ? std::optional(std::move(record)) : std::nullopt;
}

// Values that are unset, "" or 0 are left out, and read() fills in the same ones. "content" is
// written even when empty, because read() refuses an object that has neither it nor "versionList".
// `versionList` itself and what listResources() finds are not written.
std::string VersionRecord::toText() const {
    Json json = {{"content", Json::object()}};
    if (version)
        json["version"] = *version;
    if (isBase)
        json["base"] = *isBase;
    for (auto& [folder, entries] : content) {
        Json& list = json["content"][folder] = Json::array();
        for (const VersionEntry& entry : entries) {
            Json item = {{"file", entry.file}};
            if (!entry.ver.empty())
                item["ver"] = entry.ver;
            if (entry.size > 0)
                item["size"] = entry.size;
            if (!entry.versionDir.empty())
                item["versionDir"] = entry.versionDir;
            list.push_back(std::move(item));
        }
    }
    if (!filesList.empty())
        json["fileslist"] = filesList;
    return ::toText(json);
}

std::optional<VersionRecord> VersionRecord::load(const Folder& place, const std::string& path) {
    auto text = place.read(path);
    if (!text)
        return std::nullopt;
    std::string problem;
    auto json = parseJson(*text, path, &problem);
    auto record = json ? read(*json, path, problem) : std::nullopt;
    if (!record)
        Log::fatal(LOG, TypeKey::of<VersionRecord>(), "Error:", problem);
    return record;
}

const std::optional<VersionRecord>& VersionRecord::stored() {
    // The flag is set whatever load() brings, so a missing or broken file isn't tried again until
    // storedHasChanged().
    if (!std::exchange(knownRecords->isStoredKnown, true))
        knownRecords->stored = load(Machine::current().storage, storedPath());
    return knownRecords->stored;
}

const std::optional<VersionRecord>& VersionRecord::shipped() {
    return knownRecords->shipped;
}

const std::optional<VersionRecord>& VersionRecord::inUse() {
    return stored() ? stored() : shipped();
}

std::string VersionRecord::storedPath() {
    return URLConfig::mobileAssetPathUrl() + "version.json";
}

void VersionRecord::storedHasChanged() {
    // The old record stays in place until the next stored() overwrites it; a reference got earlier
    // shows the new content from then on.
    knownRecords->isStoredKnown = false;
}

// Works from `content` as it is now, so it has to run again after that changes. Clearing first
// keeps a second run from doubling the paths.
void VersionRecord::listResources() {
    resourceJsonURLArray.clear();
    defaultResourceJSON.clear();
    for (auto& [folder, entries] : content) {
        if (VersionUtil::isSkippedFolder(folder))
            continue;
        for (const VersionEntry& entry : entries) {
            std::string path = Device::isMobile()
                                   ? folder + "/" + entry.file
                                   : VersionUtil::getRemoteRootFilePath(this, entry.file, folder);
            // Both cases may apply: "sound/resource.json" counts as a description and as a file of
            // the pack "sound". A file without a slash, such as "ru.json", belongs to no pack
            // here.
            if (entry.file.find("resource.json") != std::string::npos)
                resourceJsonURLArray.push_back(path);
            if (size_t slash = entry.file.find('/'); slash != std::string::npos)
                defaultResourceJSON[folder][entry.file.substr(0, slash)].push_back(path);
        }
    }
}

bool VersionRecord::isSameAs(const VersionRecord& other) const {
    // Takes a copy, so clearing the list doesn't touch the record itself. What toText() leaves out
    // doesn't count either, but `isBase` does, and so does the order of the entries in a folder.
    auto text = [](VersionRecord record) {
        record.filesList.clear();
        return record.toText();
    };
    return text(*this) == text(other);
}

// The pointer leads into `content`, so it must not be used after that folder's list changes or the
// record goes. Of two entries with the same name the first is found.
const VersionEntry* VersionRecord::find(std::string_view folder, std::string_view file) const {
    auto entries = content.find(std::string(folder));
    if (entries == content.end())
        return nullptr;
    auto found = std::find_if(entries->second.begin(), entries->second.end(),
                              [&](const VersionEntry& entry) { return entry.file == file; });
    return found == entries->second.end() ? nullptr : &*found;
}

bool VersionRecord::hasFilesIn(const std::string& folder, const std::string& pack) const {
    auto entries = content.find(folder);
    // The slash keeps the pack "sound" from matching "sounds/a.mp3" or "sound.zip".
    return entries != content.end() &&
           std::any_of(entries->second.begin(), entries->second.end(),
                       [&](const VersionEntry& entry) { return entry.file.starts_with(pack + "/"); });
}

namespace VersionUtil {

namespace {

bool isOneOf(const std::vector<std::string>& codes, const std::string& folder) {
    return std::find(codes.begin(), codes.end(), folder) != codes.end();
}

// Not of one kind of device.
bool isShared(const std::string& folder) {
    return !isOneOf(URLConfig::platformCodeArray(), folder);
}

// `found.dir` is filled when the search itself had to find the folder. Otherwise the caller's
// folder is taken, and last the device's own, so an unlisted file still gets a path.
std::string folderOr(std::string_view folder, const Found& found) {
    if (!found.dir.empty())
        return found.dir;
    return folder.empty() ? URLConfig::platformCode() : std::string(folder);
}

std::string suffix(const Found& found) {
    return found.entry && !found.entry->ver.empty() ? "?ver=" + found.entry->ver : "";
}

}

bool isSkippedFolder(const std::string& folder) {
    return !isShared(folder) &&
           (Device::isMobile() ? folder != URLConfig::platformCode()
                               : !isOneOf(URLConfig::currentPlatformCodeArray(), folder));
}

Found getFileVersionObjectByFilePath(const VersionRecord* record, std::string_view path,
                                     std::string_view folder) {
    if (!record || path.empty())
        return {};
    // With a folder given, no other is searched, and `dir` stays empty because the caller knows
    // it.
    if (!folder.empty())
        return {record->find(folder, path), ""};
    // Folders come in the order of their names, and the first that lists the file wins.
    for (auto& [name, entries] : record->content)
        if (name == URLConfig::platformCode() || isShared(name))
            if (const VersionEntry* entry = record->find(name, path))
                return {entry, name};
    return {};
}

std::string getFileVersionHash(const VersionRecord* record, std::string_view path, std::string_view folder) {
    Found found = getFileVersionObjectByFilePath(record, path, folder);
    return found.entry ? found.entry->ver : "";
}

std::string getLocalRootFilePath(const VersionRecord* record, std::string_view path,
                                 std::string_view folder) {
    return folderOr(folder, getFileVersionObjectByFilePath(record, path, folder)).append("/").append(path);
}

std::string getRemoteRootFilePath(const VersionRecord* record, std::string_view path,
                                  std::string_view folder) {
    return generateFullAssetURL(record, "", path, folder);
}

std::string generateFullAssetURL(const VersionRecord* record, std::string_view rootUrl, std::string_view path,
                                 std::string_view folder) {
    // With the root "r/", "ru.json" listed in "AND_HD" with versionDir "v12/" and ver "ab" gives
    // "r/v12/AND_HD/ru.json?ver=ab". No slash is added after the root or versionDir, so both must
    // bring their own. An unlisted file gets neither versionDir nor "?ver=".
    Found found = getFileVersionObjectByFilePath(record, path, folder);
    return std::string(rootUrl)
        .append(found.entry ? found.entry->versionDir : "")
        .append(folderOr(folder, found))
        .append("/")
        .append(path)
        .append(suffix(found));
}

}
