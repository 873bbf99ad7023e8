/*
 * Asks the server which asset files there should be and works out which of them the device still
 * lacks. checkUpdates() sends the request; received() hands a direct list to process(), or loads
 * the further lists it names and joins them in merge(). process() turns down lists that can't be
 * used. On failure finish() gets the record in use instead; it ends the time limit and calls back
 * with the missing files. _hasAnswer becomes true only when a new list was accepted.
 */
#include "resource/VersionLoader.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/net/URLUtil.h"
#include "platform/machine/Machine.h"
#include "resource/RefusedFiles.h"

#include <nlohmann/json.hpp>

namespace {

// The player waits for the version file, so both limits, in seconds, are short.
constexpr double SILENCE = 5;  // without a single byte
constexpr double LONGEST = 20; // in all

std::optional<VersionRecord> readAnswer(const HttpAnswer& answer, const std::string& url) {
    std::string problem = answer.problem;
    auto json = answer.ok() ? parseJson(answer.text(), url, &problem) : std::nullopt;
    auto record = json ? VersionRecord::read(*json, url, problem) : std::nullopt;
    if (!record)
        Log::error(VersionLoader::LOG, TypeKey::of<VersionLoader>(), problem);
    else
        Log::info(VersionLoader::LOG, TypeKey::of<VersionLoader>(),
                  "versionJSON:", ObjectUtil::stringify(*json, Log::isLogFullData ? -1 : 400));
    return record;
}

// Nothing that lay in the pack's folder after it was unpacked has vanished.
bool isComplete(const std::string& pack, const std::string& place,
                const std::optional<VersionRecord>& installed) {
    // With no note of what the pack held there is nothing to compare, so the folder's being there
    // is enough.
    if (!installed || !installed->filesList.contains(pack))
        return true;
    const auto names = Machine::current().storage.list(place);
    const auto& expected = installed->filesList.at(pack);
    // Extra files don't matter: a note of a.png and b.png fits a folder with a, b and c, but not
    // one with a alone.
    return std::all_of(expected.begin(), expected.end(), [&](const std::string& name) {
        return std::find(names.begin(), names.end(), name) != names.end();
    });
}

bool isPresent(const std::string& folder, const VersionEntry& entry,
               const std::optional<VersionRecord>& installed, const std::optional<VersionRecord>& shipped) {
    const Machine& machine = Machine::current();
    const std::string path = folder + "/" + entry.place(), place = URLConfig::mobileAssetPathUrl() + path;
    // What lies in the storage decides alone: a stored pack with files gone counts as missing even
    // if the install holds the same version.
    if (machine.storage.exists(place))
        return !entry.isArchive() || isComplete(entry.place(), place, installed);
    const VersionEntry* original = shipped ? shipped->find(folder, entry.file) : nullptr;
    return original && original->ver == entry.ver && machine.install.exists("assets/" + path);
}

}

// A list without something that the game came with was cut, or made by mistake. Then it takes nothing away,
// because a player may need what came later as much.
static void keepWhatIsInUse(VersionRecord& record) {
    const std::string device = URLConfig::platformCode();
    const auto& shipped = VersionRecord::shipped();
    const auto& inUse = VersionRecord::inUse();
    if (!shipped || !shipped->content.contains(device))
        return;
    const auto& needed = shipped->content.at(device);
    // One gap is enough to bring back everything in use. Say A and B were shipped and A, B and C
    // are in use: a list of A alone gets B and C added, while a list of A and B drops C.
    const auto lacking = std::ranges::find_if_not(
        needed, [&](const VersionEntry& entry) { return record.find(device, entry.file); });
    if (lacking == needed.end())
        return;
    Log::warn(VersionLoader::LOG, TypeKey::of<VersionLoader>(), "the version file lacks", lacking->file);
    for (auto& [folder, entries] : inUse->content)
        for (const VersionEntry& entry : entries)
            if (!record.find(folder, entry.file))
                record.content[folder].push_back(entry);
}

// The result points into the record and is good only until its entries change.
static const VersionEntry* findRefused(const VersionRecord& record) {
    for (auto& [folder, entries] : record.content)
        if (const auto found = std::ranges::find_if(entries, RefusedFiles::contains); found != entries.end())
            return &*found;
    return nullptr;
}

std::string VersionLoader::Missing::url() const {
    // Version 7 gives the parameter ver=7, an empty one a bare ver.
    return URLUtil::addGetParamsSuffix(entry.versionDir + filePath(),
                                       entry.ver.empty() ? "ver" : "ver=" + entry.ver);
}

void VersionLoader::checkUpdates(const std::string& versionURL, Done done) {
    _versionURL = versionURL;
    _done = std::move(done);
    _tries = 0;
    _hasAnswer = false;
    if (!versionURL.empty() && InternetChecker::isInternetAvailable()) {
        // One limit for the whole check: repeated requests and the further lists all share these
        // 20 seconds.
        _timer = Machine::current().clock.call(LONGEST, _alive.guard([this] {
            Log::error(LOG, this, "the version file takes too long");
            // Drops the requests still open, so that no late answer starts process() after the end
            // was reported.
            _requests.reset();
            finish(VersionRecord::inUse());
        }));
        _requests.emplace();
        return request();
    }
    Log::log(LOG, this, "(checkUpdates) skip loading version without internet");
    finish(VersionRecord::inUse());
}

void VersionLoader::request() {
    _tries++;
    _requests->load({.http = {.url = _versionURL, .idleTimeout = SILENCE},
                     .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void VersionLoader::received(const HttpAnswer& answer) {
    auto record = readAnswer(answer, _versionURL);
    if (!record)
        return finish(VersionRecord::inUse());
    if (record->versionList.empty())
        return process(std::move(*record));

    const auto files = std::exchange(record->versionList, {});
    _merged.emplace().version = record->version;
    // Set before the first load, so that merge() can't reach 0 while lists are still being asked
    // for.
    _outstanding = static_cast<int>(files.size());
    for (const VersionEntry& file : files) {
        const std::string directory = file.file.substr(0, file.file.find('/')) + "/";
        const std::string url = URLUtil::getDirectoryPath(_versionURL) + file.file + "?" + file.ver;
        _requests->load({.http = {.url = url, .idleTimeout = SILENCE},
                         .done = [this, directory, url](const HttpAnswer& answer) {
                             merge(directory, readAnswer(answer, url));
                         }});
    }
}

// The first list that has a file wins.
void VersionLoader::merge(const std::string& versionDir, std::optional<VersionRecord> listed) {
    // One list that can't be had spoils the whole merge, since a partial one would look as if
    // files had been taken away. The later answers only count down, and the last one falls back to
    // the record in use.
    if (!listed)
        _merged.reset();
    if (_merged)
        for (auto& [folder, entries] : listed->content)
            for (VersionEntry& entry : entries) {
                entry.versionDir = versionDir;
                if (!_merged->find(folder, entry.file))
                    _merged->content[folder].push_back(std::move(entry));
            }
    if (--_outstanding > 0)
        return;
    if (_merged)
        process(std::move(*_merged));
    else
        finish(VersionRecord::inUse());
}

void VersionLoader::process(VersionRecord record) {
    constexpr int MOST_TRIES = 5;
    if (!record.version) {
        const std::string lack = "VersionLoader::processVersionJSON:: versionJSON.version  is null.";
        Log::warn(LOG, this, lack, "Start reload try. Reload try =", _tries - 1);
        // _tries is 1 after the first request, so the file is asked for five times at most. After
        // that the version in use is borrowed, or the record goes on without one.
        if (_tries < MOST_TRIES)
            return request();
        if (const auto& before = VersionRecord::inUse(); before && before->version) {
            record.version = before->version;
            Log::warn(LOG, this, lack, "reloadTry == maxReloadTry. previousVersionJSON.version != null.");
        }
        Log::error(LOG, this, lack, "No one method has helped. You see crit");
    }
    // Skipped folders don't count, as findMissing() passes over them too.
    const bool hasFiles = std::ranges::any_of(record.content, [](const auto& folder) {
        return !folder.second.empty() && !VersionUtil::isSkippedFolder(folder.first);
    });
    if (!hasFiles) { // the game would remove all that it has
        Log::error(LOG, this, "the version file lists nothing for", URLConfig::platformCode());
        return finish(VersionRecord::inUse());
    }
    if (const VersionEntry* refused = findRefused(record)) {
        Log::error(LOG, this, "the version file still lists what was refused:", refused->file, refused->ver);
        return finish(VersionRecord::inUse());
    }
    // Only after the checks above: entries added from the files in use would hide that the
    // server's list was empty.
    keepWhatIsInUse(record);
    _hasAnswer = true;
    finish(std::move(record));
}

void VersionLoader::finish(std::optional<VersionRecord> record) {
    Machine::current().clock.cancel(std::exchange(_timer, 0));
    std::vector<Missing> missing;
    if (record) {
        record->listResources();
        missing = findMissing(*record);
        // Decided while the type is still unknown; once it is set, later checks leave it as it is.
        if (AppConfig::loadType() == "UNKNOWN")
            AppConfig::setLoadType(missing.empty() ? "NORMAL" : "UPDATE");
    }
    // Taken out first, so that the callback may start another check.
    if (auto done = std::exchange(_done, nullptr))
        done(std::move(record), std::move(missing));
}

std::vector<VersionLoader::Missing> VersionLoader::findMissing(const VersionRecord& record) {
    std::vector<Missing> missing;
    if (!Device::isMobile())
        return missing;
    const auto& installed = VersionRecord::inUse();
    const auto& shipped = VersionRecord::shipped();
    for (auto& [folder, entries] : record.content) {
        if (VersionUtil::isSkippedFolder(folder))
            continue;
        for (const VersionEntry& entry : entries) {
            const VersionEntry* before = installed ? installed->find(folder, entry.file) : nullptr;
            // A file is fetched if it is new, if its version differs in any way, older or newer,
            // or if its data is gone. In use at 7 and listed at 6, it is missing.
            if (!before || before->ver != entry.ver || !isPresent(folder, entry, installed, shipped))
                missing.push_back({folder, entry});
        }
    }
    return missing;
}
