#include "resource/VersionRecord.h"

#include "core/Device.h"
#include "core/Log.h"
#include "core/URLConfig.h"
#include "resource/AssetFile.h"

#include <nlohmann/json.hpp>

std::optional<VersionRecord> VersionRecord::read(const Json& json, std::string_view fileName,
                                                 std::string& problem) {
    VersionRecord record;
    JsonReader file(json, fileName);
    if (file.has("version"))
        record.version = std::make_shared<Json>(json["version"]);
    for (auto& [folder, entries] : file.object("content").members())
        for (const JsonReader& entry : entries.list())
            record.content[folder].push_back(
                {entry.text("file"), entry.text("ver", ""),
                 static_cast<uint64_t>(std::max<int64_t>(entry.longInteger("size", 0), 0)),
                 entry.text("versionDir", "")});
    for (auto& [pack, names] : file.object("fileslist").members())
        for (const JsonReader& name : names.list())
            record.filesList[pack].push_back(name.text());
    problem = file.problem();
    return file.ok() ? std::optional(std::move(record)) : std::nullopt;
}

std::string VersionRecord::toText() const {
    Json json = {{"content", Json::object()}};
    if (version)
        json["version"] = *version;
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

std::optional<VersionRecord> VersionRecord::stored() {
    AssetFile file(URLConfig::mobileAssetPathUrl() + "version.json");
    file.read();
    std::string problem = file.problem;
    auto record = file.object ? read(*file.object, file.path, problem) : std::nullopt;
    if (!problem.empty())
        Log::fatal("framework.resource.version", "Error:", problem);
    if (record)
        record->listResources();
    return record;
}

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
            if (entry.file.find("resource.json") != std::string::npos)
                resourceJsonURLArray.push_back(path);
            if (size_t slash = entry.file.find('/'); slash != std::string::npos)
                defaultResourceJSON[folder][entry.file.substr(0, slash)].push_back(path);
        }
    }
}

const VersionEntry* VersionRecord::find(std::string_view folder, std::string_view file) const {
    auto entries = content.find(std::string(folder));
    if (entries == content.end())
        return nullptr;
    auto found = std::find_if(entries->second.begin(), entries->second.end(),
                              [&](const VersionEntry& entry) { return entry.file == file; });
    return found == entries->second.end() ? nullptr : &*found;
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
    if (!folder.empty())
        return {record->find(folder, path), ""};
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
    Found found = getFileVersionObjectByFilePath(record, path, folder);
    return std::string(rootUrl)
        .append(found.entry ? found.entry->versionDir : "")
        .append(folderOr(folder, found))
        .append("/")
        .append(path)
        .append(suffix(found));
}

}
