#include "resource/MobileIncludeAssetsHelper.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/AssetFile.h"
#include "resource/AssetRepair.h"
#include "resource/LoadingInfo.h"
#include "resource/MobileBackloadAssetsUpdater.h"

#include <nlohmann/json.hpp>

namespace {

constexpr const char* VERSION = "shippedVersion"; // of the assets that were copied last

// The list of those, beside the storage's own.
std::string lastPackagePath() {
    return URLConfig::mobileAssetPathUrl() + "package.json";
}

Json label(const std::optional<VersionRecord>& record) {
    return record && record->version ? *record->version : Json();
}

// What this phone has never had. A file that the last package had too, and the storage has no more, has given
// way to a newer one from a server.
std::vector<VersionEntry> newsOf(const VersionRecord& shipped, const std::string& device) {
    const auto& stored = VersionRecord::stored();
    const auto last =
        stored ? VersionRecord::load(Machine::current().storage, lastPackagePath()) : std::nullopt;
    std::vector<VersionEntry> news = shipped.content.at(device);
    std::erase_if(news, [&](const VersionEntry& entry) {
        const auto isIn = [&](const std::optional<VersionRecord>& record) {
            const VersionEntry* known = record ? record->find(device, entry.file) : nullptr;
            return known && known->ver == entry.ver;
        };
        return isIn(stored) || (isIn(last) && !AssetRepair::isLeftToUpdate(device, entry.file));
    });
    return news;
}

// The record of the storage, with the news in place of what it had.
VersionRecord join(const std::optional<VersionRecord>& stored, const VersionRecord& shipped,
                   const std::string& device, const std::vector<VersionEntry>& news) {
    if (!stored)
        return shipped;
    VersionRecord record = *stored;
    record.version = shipped.version;
    std::vector<VersionEntry>& known = record.content[device];
    for (const VersionEntry& entry : news) {
        std::erase_if(known, [&](const VersionEntry& old) { return old.file == entry.file; });
        known.push_back(entry);
    }
    return record;
}

}

bool MobileIncludeAssetsHelper::isFirstLoad() {
    return !loadingInfo().has("isFirstLoad") || ObjectUtil::isTrue(loadingInfo().get("isFirstLoad"));
}

bool MobileIncludeAssetsHelper::isNeeded() {
    return isFirstLoad() || loadingInfo().get(VERSION) != label(VersionRecord::shipped());
}

void MobileIncludeAssetsHelper::loadIncludedAssets(std::function<void()> done) {
    _done = std::move(done);
    _copying = 1; // this call itself
    _success = true;
    _pending.clear();
    if (isFirstLoad())
        AppConfig::setLoadType("INSTALL");

    const auto& stored = VersionRecord::stored();
    const std::string device = URLConfig::platformCode();
    uint64_t size = 0;
    _paths.clear();
    const auto& shipped = VersionRecord::shipped();
    if (shipped)
        _success = _pending.expect(*shipped);
    const bool isForDevice = shipped && shipped->content.contains(device);
    const std::vector<VersionEntry> news =
        isForDevice ? newsOf(*shipped, device) : std::vector<VersionEntry>();
    for (const VersionEntry& entry : news) {
        size += entry.size;
        _paths.push_back(device + "/" + entry.place());
    }
    _hasRoom = Machine::current().storage.freeSpace() / 2 > size;
    if (_hasRoom)
        for (const std::string& path : _paths)
            copy(path);
    _record = !shipped ? std::nullopt : news.empty() ? stored : join(stored, *shipped, device, news);
    copied(true);
}

void MobileIncludeAssetsHelper::copy(const std::string& path) {
    Machine& machine = Machine::current();
    _copying++;
    auto done = _alive.guard([this](bool success) { copied(success); });
    if (FileUtil::checkIfFileIsEncodable(path))
        if (auto content = machine.install.read("assets/" + path); content && AssetFile::isJson(*content))
            return FileUtil::write(_pending.path(path), std::move(*content), std::move(done));
    machine.storage.copyLater(machine.install, "assets/" + path, _pending.path(path), std::move(done));
}

// The new list comes last: a run that is killed before it begins again at the next start.
bool MobileIncludeAssetsHelper::clearWay() {
    if (!VersionRecord::stored() || !_record)
        return false; // at the first start nothing is in the way, and the next one may find room
    Folder& storage = Machine::current().storage;
    const auto remove = [&](const std::string& path) {
        return storage.remove(URLConfig::mobileAssetPathUrl() + path);
    };
    if (!std::ranges::all_of(_paths, remove) ||
        !storage.write(VersionRecord::storedPath(), _record->toText()))
        return false;
    VersionRecord::storedHasChanged();
    return true;
}

void MobileIncludeAssetsHelper::copied(bool success) {
    _success &= success;
    if (--_copying > 0)
        return;
    if (_record)
        _record->isBase = MobileBackloadAssetsUpdater::isBaseContentUsed();
    if (!_hasRoom)
        _success = clearWay();
    else if (_success && _record)
        _success = _pending.swapIn(*_record);
    if (_success) {
        loadingInfo().set("isFirstLoad", false);
        loadingInfo().set("dontUseFirstLoadAgain", true); // also where the player's first save comes later
        if (const auto& shipped = VersionRecord::shipped())
            Machine::current().storage.write(lastPackagePath(), shipped->toText());
        loadingInfo().set(VERSION, label(VersionRecord::shipped()));
        loadingInfo().flush();
    } else {
        Log::error(LOG, this, "the assets that came with the game could not be copied");
        _pending.clear();
    }
    // Moving the files into place is work enough for this frame.
    if (auto done = std::exchange(_done, nullptr))
        Machine::current().clock.call(0, _alive.guard(std::move(done)));
}
