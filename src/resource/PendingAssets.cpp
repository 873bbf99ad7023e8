/*
 * Gathers new files in a folder of their own and exchanges them with those in use by moves that
 * can be repeated. expect() notes the wanted versions, callers then fill the places that path()
 * names, complete() writes the final list, and finishSwap() moves everything and puts that list in
 * place of the stored one. Progress is kept in no variable: which files and lists exist tells a
 * later run how far an earlier one came.
 */
#include "resource/PendingAssets.h"

#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"
#include "platform/machine/Machine.h"

#include <algorithm>

namespace {

constexpr const char* EXPECTED = "expected.json"; // what the files here belong to
constexpr const char* COMPLETE = "version.json";  // written when all has arrived and the exchange begins
constexpr const char* REPLACED = "replaced/";     // what was in use, until the exchange is complete

Folder& storage() {
    return Machine::current().storage;
}

std::string unpacked(const std::string& archive) {
    return VersionEntry{archive}.place();
}

}

bool PendingAssets::expect(const VersionRecord& record) {
    // Without a readable note nobody can tell which versions wait here, so everything goes. With
    // one, an entry stays only if the new record lists the same file with the same `ver`.
    const auto before = VersionRecord::load(storage(), _folder + EXPECTED);
    if (!before)
        clear();
    else
        for (auto& [folder, entries] : before->content)
            for (const VersionEntry& entry : entries) {
                const VersionEntry* wanted = record.find(folder, entry.file);
                if (!wanted || wanted->ver != entry.ver)
                    remove(folder + "/" + entry.file);
            }
    // Old files left here would be taken by putBack() for the ones to restore.
    storage().remove(_folder + REPLACED);
    return storage().write(_folder + EXPECTED, record.toText());
}

void PendingAssets::remove(const std::string& file) {
    storage().remove(path(file));
    // What waits may be the archive or the folder unpacked from it, so both go.
    if (URLUtil::checkIsZipFileName(file))
        storage().remove(unpacked(path(file)));
}

bool PendingAssets::hasArrived(const std::string& file) const {
    return storage().exists(path(file)) || isUnpacked(file);
}

bool PendingAssets::isUnpacked(const std::string& archive) const {
    // A folder that still has its archive beside it does not count as unpacked.
    return URLUtil::checkIsZipFileName(archive) && !storage().exists(path(archive)) &&
           storage().isFolder(unpacked(path(archive)));
}

bool PendingAssets::complete(VersionRecord record) {
    // Noting the record again removes what waits in another version, so the exchange can't pick it
    // up.
    if (!expect(record))
        return false;
    const auto& before = VersionRecord::inUse();
    const std::string device = URLConfig::platformCode();
    for (const VersionEntry& entry : record.content[device]) {
        if (!entry.isArchive())
            continue;
        // The files of a pack are listed from the folder that has just arrived. A pack that did
        // not change has no folder here and takes its list from the record in use.
        const std::string pack = entry.place(), place = path(device + "/" + pack);
        if (storage().isFolder(place))
            record.filesList[pack] = storage().list(place);
        else if (before && before->filesList.contains(pack))
            record.filesList[pack] = before->filesList.at(pack);
    }
    return storage().write(_folder + COMPLETE, record.toText());
}

bool PendingAssets::isComplete() const {
    return storage().exists(_folder + COMPLETE);
}

bool PendingAssets::finishSwap() {
    const auto record = VersionRecord::load(storage(), _folder + COMPLETE);
    if (!record)
        return false;
    // The new list comes last: a run that is killed before it repeats the whole exchange at the next start.
    if (!exchange(*record) || !storage().move(_folder + COMPLETE, VersionRecord::storedPath())) {
        Log::error("framework.resource.updater", TypeKey::of<PendingAssets>(),
                   "new assets can't be put in place, and the game goes on with the old ones");
        // The list goes only once every old file is back. Otherwise it stays, and the next call
        // goes through the exchange again.
        if (putBack(*record))
            storage().remove(_folder + COMPLETE);
        return false;
    }
    // Not earlier, because droppedBy() and putBack() need stored() to give the old record during
    // the exchange.
    VersionRecord::storedHasChanged();
    storage().removeLater(_folder);
    return true;
}

// A pack replaces the old one as a whole. What is no longer listed goes.
bool PendingAssets::exchange(const VersionRecord& record) const {
    for (auto& [folder, entries] : record.content)
        for (const VersionEntry& entry : entries) {
            // Nothing waits for a file that is unchanged, or that an earlier run has already
            // moved, so a repeated exchange passes over it.
            const Places at = placesOf(folder, entry);
            if (storage().exists(at.waiting) && !(putAside(at) && storage().move(at.waiting, at.used)))
                return false;
        }
    return std::ranges::all_of(droppedBy(record), putAside);
}

bool PendingAssets::putAside(const Places& at) {
    // Nothing in use means a new file, or an old one put aside by a run that was killed before its
    // second move. What lies aside must then stay.
    if (!storage().exists(at.used))
        return true;
    storage().remove(at.aside);
    return storage().move(at.used, at.aside);
}

// Undoes an exchange, also one that an earlier run had begun.
bool PendingAssets::putBack(const VersionRecord& record) const {
    const auto& before = VersionRecord::stored();
    bool isDone = true;
    for (auto& [folder, entries] : record.content)
        for (const VersionEntry& entry : entries) {
            const Places at = placesOf(folder, entry);
            const VersionEntry* old = before ? before->find(folder, entry.file) : nullptr;
            // The file in use is the new one if an old one lies aside, or if the old record lacks
            // it or has another version. With "a" in both records and nothing aside, it is the old
            // one and stays.
            const bool isNew = storage().exists(at.aside) || !old || old->ver != entry.ver;
            // The new file goes back to waiting first, which frees the place for the old one.
            if (isNew && !storage().exists(at.waiting) && storage().exists(at.used))
                isDone &= storage().move(at.used, at.waiting);
            if (storage().exists(at.aside))
                isDone &= storage().move(at.aside, at.used);
        }
    for (const Places& at : droppedBy(record))
        if (storage().exists(at.aside))
            isDone &= storage().move(at.aside, at.used);
    return isDone;
}

std::vector<PendingAssets::Places> PendingAssets::droppedBy(const VersionRecord& record) const {
    std::vector<Places> dropped;
    const auto& before = VersionRecord::stored();
    if (!before)
        return dropped;
    // A pack that is now listed as loose files keeps its folder, because those files lie in the
    // same place.
    for (auto& [folder, entries] : before->content)
        for (const VersionEntry& entry : entries)
            if (!VersionUtil::isSkippedFolder(folder) && !record.find(folder, entry.file) &&
                !(entry.isArchive() && record.hasFilesIn(folder, entry.place())))
                dropped.push_back(placesOf(folder, entry));
    return dropped;
}

PendingAssets::Places PendingAssets::placesOf(const std::string& folder, const VersionEntry& entry) const {
    // For the folder "update/" and the name "AND_HD/Popups", the new one waits in
    // "update/AND_HD/Popups" and the old one is kept in "update/replaced/AND_HD/Popups".
    const std::string name = folder + "/" + entry.place();
    return {path(name), URLConfig::mobileAssetPathUrl() + name, _folder + REPLACED + name};
}

void PendingAssets::clear() {
    storage().remove(_folder);
}
