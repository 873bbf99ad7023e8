#include "resource/AssetRepair.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/VersionRecord.h"

namespace {

// Sizes are enough to find a file that was cut or lost, and cost no time at the start.
bool isWholeCopy(const std::string& original, const std::string& copy) {
    const Machine& machine = Machine::current();
    const auto expected = machine.install.facts(original), found = machine.storage.facts(copy);
    if (!expected || !found || expected->folder != found->folder)
        return !expected;
    if (expected->folder)
        return std::ranges::all_of(machine.install.list(original), [&](const std::string& name) {
            return isWholeCopy(original + "/" + name, copy + "/" + name);
        });
    const uint64_t encodedSize = (expected->size + 2) / 3 * 4;
    return found->size == expected->size ||
           (found->size == encodedSize && FileUtil::checkIfFileIsEncodable(copy));
}

void copyAnew(const std::string& path) {
    Machine& machine = Machine::current();
    const std::string copy = URLConfig::mobileAssetPathUrl() + path;
    Log::warn("framework.resource.updater", "a damaged copy is made anew:", copy);
    if (!machine.storage.copy(machine.install, "assets/" + path, copy))
        machine.storage.remove(copy); // it is then read from where it was installed
}

}

namespace AssetRepair {

void mendDamagedCopies() {
    const std::string device = URLConfig::platformCode();
    const auto shipped = VersionRecord::shipped(), stored = VersionRecord::stored();
    if (!shipped || !shipped->content.contains(device))
        return;
    for (const VersionEntry& entry : shipped->content.at(device)) {
        const VersionEntry* inUse = stored->find(device, entry.file);
        const std::string path = device + "/" + entry.place();
        const std::string copy = URLConfig::mobileAssetPathUrl() + path;
        if (inUse && inUse->ver == entry.ver && Machine::current().storage.exists(copy) &&
            !isWholeCopy("assets/" + path, copy))
            copyAnew(path);
    }
}

bool repair(const std::string& path) {
    constexpr const char* DAMAGED = "damaged"; // no version that a server lists
    Machine& machine = Machine::current();
    const std::string root = URLConfig::mobileAssetPathUrl();
    auto stored = VersionRecord::stored();
    if (!stored || !path.starts_with(root) || !machine.storage.exists(path))
        return false;
    const std::string file = path.substr(root.size());
    const auto shipped = VersionRecord::shipped();
    for (auto& [folder, entries] : stored->content)
        for (VersionEntry& entry : entries) {
            const std::string pack = folder + "/" + entry.place();
            if (file != pack && !file.starts_with(pack + "/"))
                continue;
            const VersionEntry* original = shipped ? shipped->find(folder, entry.file) : nullptr;
            const auto sound = machine.install.read("assets/" + file);
            if (original && original->ver == entry.ver && sound && sound != machine.storage.read(path)) {
                copyAnew(pack);
                return true;
            }
            if (std::exchange(entry.ver, DAMAGED) != DAMAGED)
                machine.storage.write(root + "version.json", stored->toText());
            return false;
        }
    return false;
}

bool canBeFetched(const std::string& path) {
    return Machine::current().storage.exists(path) && !URLConfig::versionURL().empty();
}

}
