/*
 * Compares copies in the storage with what was installed, and either replaces a whole entry from
 * there or marks it in the version record. A path is first traced to its entry in the record in
 * use; the installed files are copied only if the shipped record has the same version for it.
 * Where no entry fits, nothing is touched. Marking sets the entry's version to DAMAGED in the
 * stored record, which is what isLeftToUpdate looks for.
 */
#include "resource/AssetRepair.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "platform/machine/Machine.h"
#include "resource/VersionRecord.h"

namespace {

constexpr const char* DAMAGED = "damaged"; // no version that a server lists

// Sizes are enough to find a file that was cut or lost, and cost no time at the start.
bool isWholeCopy(const std::string& original, const std::string& copy) {
    const Machine& machine = Machine::current();
    const auto expected = machine.install.facts(original), found = machine.storage.facts(copy);
    // Without an installed original there is nothing to compare with, and the copy passes. A
    // missing copy, or a file in place of a folder, fails.
    if (!expected || !found || expected->folder != found->folder)
        return !expected;
    // Only the installed names are walked, so additional files in the copy do no harm, while a
    // missing one fails the whole folder.
    if (expected->folder)
        return std::ranges::all_of(machine.install.list(original), [&](const std::string& name) {
            return isWholeCopy(original + "/" + name, copy + "/" + name);
        });
    // A copy may also be stored encoded, with four bytes for every three begun: 10 bytes give 12 /
    // 3 * 4 = 16.
    const uint64_t encodedSize = (expected->size + 2) / 3 * 4;
    return found->size == expected->size ||
           (found->size == encodedSize && FileUtil::checkIfFileIsEncodable(copy));
}

// The path is relative and names the same thing under both roots, a folder or a single file.
void copyFromInstalled(const std::string& path) {
    Machine& machine = Machine::current();
    const std::string copy = URLConfig::mobileAssetPathUrl() + path;
    Log::warn("framework.resource.updater", "a damaged copy is made anew:", copy);
    if (!machine.storage.copy(machine.install, "assets/" + path, copy))
        machine.storage.remove(copy); // it is then read from where it was installed
}

// What a file of the storage belongs to, and the folder that lists it.
std::pair<std::string, const VersionEntry*> findEntry(const std::string& path) {
    const std::string root = URLConfig::mobileAssetPathUrl();
    const auto& record = VersionRecord::inUse();
    // What is not in the storage has no entry here, even if the record lists it.
    if (record && path.starts_with(root) && Machine::current().storage.exists(path))
        for (auto& [folder, entries] : record->content)
            for (const VersionEntry& entry : entries)
                if (const std::string place = root + folder + "/" + entry.place();
                    path == place || path.starts_with(place + "/"))
                    return {folder, &entry};
    return {};
}

std::string installedPath(const std::string& path) {
    // Only cuts off the length of the root, so callers first make sure that the path begins with
    // it.
    return "assets/" + path.substr(URLConfig::mobileAssetPathUrl().size());
}

// What a file of the storage belongs to, such as "AND_HD/Popups", where the game came with the same version.
std::string findSameInstalled(const std::string& path) {
    const auto [folder, entry] = findEntry(path);
    const auto& shipped = VersionRecord::shipped();
    const VersionEntry* original = entry && shipped ? shipped->find(folder, entry->file) : nullptr;
    return original && original->ver == entry->ver ? folder + "/" + entry->place() : "";
}

}

namespace AssetRepair {

void mendDamagedCopies() {
    const std::string device = URLConfig::platformCode();
    const auto& shipped = VersionRecord::shipped();
    const auto& inUse = VersionRecord::inUse();
    if (!shipped || !shipped->content.contains(device))
        return;
    for (const VersionEntry& entry : shipped->content.at(device)) {
        const VersionEntry* known = inUse->find(device, entry.file);
        const std::string path = device + "/" + entry.place();
        const std::string copy = URLConfig::mobileAssetPathUrl() + path;
        // An entry without a copy is left alone, and one of another version can't be judged by the
        // installed sizes.
        if (known && known->ver == entry.ver && Machine::current().storage.exists(copy) &&
            !isWholeCopy("assets/" + path, copy))
            copyFromInstalled(path);
    }
}

bool copyAnew(const std::string& path) {
    const Machine& machine = Machine::current();
    const std::string pack = findSameInstalled(path);
    if (pack.empty())
        return false;
    const auto sound = machine.install.read(installedPath(path));
    // With two damaged files in one pack, the first call copies the whole pack; the second finds
    // its file equal, copies nothing and still returns true.
    if (sound && sound != machine.storage.read(path)) // else that was done for another file of the pack
        copyFromInstalled(pack);
    return sound.has_value();
}

void bringBackLostFiles(const std::string& folder) {
    const Machine& machine = Machine::current();
    if (!folder.starts_with(URLConfig::mobileAssetPathUrl()))
        return;
    const auto isThere = [&](const std::string& name) { return machine.storage.exists(folder + "/" + name); };
    // Looks only at whether files exist, not at their sizes. Where nothing was installed the list
    // is empty, which counts as complete.
    if (std::ranges::all_of(machine.install.listAll(installedPath(folder)), isThere))
        return;
    if (const std::string pack = findSameInstalled(folder); !pack.empty())
        copyFromInstalled(pack);
}

void leaveToUpdate(const std::string& path) {
    const auto [folder, damaged] = findEntry(path);
    // An entry already marked is not written again.
    if (!damaged || damaged->ver == DAMAGED)
        return;
    // The change is made in a copy, so the entry that damaged points to keeps its values while the
    // loop compares with it.
    VersionRecord record = *VersionRecord::inUse();
    for (VersionEntry& entry : record.content[folder])
        if (entry.file == damaged->file)
            entry.ver = DAMAGED;
    // Written before the change is announced, so that whoever reads the stored record after that
    // finds the mark.
    Machine::current().storage.write(VersionRecord::storedPath(), record.toText());
    VersionRecord::storedHasChanged();
}

bool isLeftToUpdate(const std::string& folder, const std::string& file) {
    const auto& record = VersionRecord::inUse();
    const VersionEntry* entry = record ? record->find(folder, file) : nullptr;
    return entry && entry->ver == DAMAGED;
}

bool canBeFetched(const std::string& path) {
    // Needs both a file in the storage and an address to ask for versions.
    return Machine::current().storage.exists(path) && !URLConfig::versionURL().empty();
}

}
