/*
 * Reads and writes files in the storage or the installed package and translates some of them to
 * and from Base64 on the way. Paths lose their storage prefix in storageName, and
 * checkIfFileIsEncodable decides by the registered names whether a file is translated. Reading and
 * writing both ask it, so names must be registered with addFileNamesToEncode before the first file
 * is touched; otherwise a file written as it is would later be decoded. Both ways of writing ask
 * hasRoom first, which also reports a full disk.
 */
#include "core/utils/FileUtil.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/utils/DateUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace FileUtil {

namespace {

// The names are stored in the form that plain gives them. isDiskFull keeps the event for a teller
// that is set only later.
struct State {
    std::vector<std::string> encodedNames;
    std::function<void()> tellFullDisk;
    bool isDiskFull = false;
};
PerRun<State> files;

std::string plain(std::string_view path) {
    std::string text(path);
    // Names then match whatever their case and kind of slash. The cast to unsigned is needed
    // because tolower is undefined for negative values.
    for (char& letter : text)
        letter = letter == '\\' ? '/' : static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

std::string_view storageName(std::string_view path) {
    return path.starts_with(APP_STORAGE_URL_PREFIX) ? path.substr(APP_STORAGE_URL_PREFIX.size()) : path;
}

Bytes asStored(std::string_view path, ByteView content, bool isEncoded) {
    return isEncoded && checkIfFileIsEncodable(path) ? encodeBase64(content) : content.copy();
}

const Folder& installOrStorage(bool isInstalled) {
    return isInstalled ? Machine::current().install : Machine::current().storage;
}

Json tree(const Folder& storage, const std::string& folder) {
    Json result = Json::object();
    for (const std::string& name : storage.list(folder)) {
        // The top folder is "", and its entries must not begin with a slash.
        std::string path = folder.empty() ? name : folder + "/" + name;
        auto facts = storage.facts(path);
        // The brackets tell folders from files in the log. An entry without facts is left out.
        if (facts && facts->folder)
            result["[" + name + "]"] = tree(storage, path);
        else if (facts)
            result[name] = {{"size", facts->size},
                            {"date", DateUtil::getShortDateTimeString(facts->changed)}};
    }
    return result;
}

}

std::string treatAppStorageURL(std::string_view path) {
    // The prefix is never added twice.
    if (path.empty() || path.find(APP_STORAGE_URL_PREFIX) != std::string_view::npos)
        return std::string(path);
    return std::string(APP_STORAGE_URL_PREFIX).append(path);
}

void addFileNamesToEncode(std::initializer_list<std::string_view> names) {
    for (std::string_view name : names)
        files->encodedNames.push_back(plain(name));
}

bool checkIfFileIsEncodable(std::string_view path, bool anyExtension) {
    std::string name = plain(path);
    // A name may match anywhere in the path, folders included: "config/hero" covers
    // "assets/config/hero_1.json". An empty name would match every path.
    return std::any_of(files->encodedNames.begin(), files->encodedNames.end(),
                       [&](const std::string& encoded) {
                           return name.find(encoded) != std::string::npos ||
                                  (anyExtension && ((name + ".json").find(encoded) != std::string::npos ||
                                                    (name + ".txt").find(encoded) != std::string::npos));
                       });
}

Bytes encodeBase64(ByteView content) {
    return ByteView(Base64Fast::encode(content)).copy();
}

Bytes decodeBase64(ByteView text) {
    return Base64Fast::decode(text.text());
}

bool checkExists(std::string_view path, bool isInstalled) {
    return installOrStorage(isInstalled).exists(storageName(path));
}

std::optional<Bytes> read(std::string_view path, bool isDecoded, bool isInstalled) {
    auto content = installOrStorage(isInstalled).read(storageName(path));
    Log::info(LOG, "FileUtil", "(read) filePath:", path, ".exists:", content.has_value());
    // Must mirror asStored: whoever wrote the file with isEncoded off has to read it with
    // isDecoded off, too.
    if (content && isDecoded && checkIfFileIsEncodable(path))
        content = decodeBase64(*content);
    return content;
}

Json readInstalledAsset(const std::string& name) {
    const std::string path = "assets/" + URLConfig::platformDir() + name + ".json";
    // Installed assets under a registered name are decoded as well, so they must be packed as
    // Base64. A missing file and broken JSON both end as null.
    const auto content = read(path, true, true);
    return content ? parseJson(*content, path).value_or(Json()) : Json();
}

void setFullDiskTeller(std::function<void()> tell) {
    files->tellFullDisk = std::move(tell);
    // The disk may have filled up before anybody could tell the player, so the news is delivered
    // now. The flag is not cleared by this.
    if (files->isDiskFull)
        files->tellFullDisk();
}

void diskIsFull() {
    files->isDiskFull = true;
    if (files->tellFullDisk)
        files->tellFullDisk();
}

bool hasRoom(uint64_t size) {
    uint64_t space = Machine::current().storage.freeSpace();
    // An exact fit is enough. Asking has an effect: each refusal is logged and passed on to the
    // teller.
    if (space >= size)
        return true;
    Log::error(LOG, "FileUtil", "Not enough free disk space! spaceAvailable:", space, "fileSize:", size);
    diskIsFull();
    return false;
}

void write(std::string_view path, Bytes content, std::function<void(bool)> done, bool isEncoded) {
    Log::info(LOG, "FileUtil", "(write) filePath:", path, "isAsync:", true);
    Machine& machine = Machine::current();
    if (hasRoom(content.size()))
        machine.storage.writeLater(storageName(path), asStored(path, content, isEncoded), std::move(done));
    else if (done)
        machine.clock.call(0, [done = std::move(done)] { done(false); });
}

bool writeNow(std::string_view path, ByteView content, bool isEncoded) {
    Log::info(LOG, "FileUtil", "(write) filePath:", path, "isAsync:", false);
    // Without room the write isn't tried, so false stands for a full disk as well as for a failed
    // write.
    return hasRoom(content.size()) &&
           Machine::current().storage.write(storageName(path), asStored(path, content, isEncoded));
}

std::optional<Json> uncompressJson(ByteView packed, std::string_view fileName) {
    std::string problem;
    auto text = unpackLzma(packed, &problem);
    // Both steps report into the same text, so the log line below names the one that failed.
    // Without unpacked text there is nothing to parse.
    auto json = text ? parseJson(*text, fileName, &problem) : std::nullopt;
    if (!json)
        Log::error(LOG, "FileUtil", "uncompressJson lzma", fileName, problem);
    return json;
}

std::vector<std::string> getFileNamesForApplicationDirectory(std::string_view path, bool isStorage) {
    // The flag is turned round, as installOrStorage asks for the package and this function for the
    // storage.
    auto names = installOrStorage(!isStorage).list(storageName(path));
    Log::log(LOG, "FileUtil :: getFileNamesForApplicationDirectory :\n", Json(names));
    return names;
}

void tryTraceAppStoreFiles() {
    Log::log(LOG, "FileUtil :: tryTraceAppStoreFiles :\n", tree(Machine::current().storage, ""));
}

}
