#include "resource/PendingAssets.h"

#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"
#include "platform/machine/Machine.h"

namespace {

constexpr const char* EXPECTED = "expected.json"; // what the files here belong to
constexpr const char* COMPLETE = "version.json";  // written when all has arrived and the exchange begins
constexpr const char* REPLACED = "replaced/";     // old folders on their way out

Folder& storage() {
    return Machine::current().storage;
}

std::string unpacked(const std::string& archive) {
    return VersionEntry{archive}.place();
}

}

void PendingAssets::expect(const VersionRecord& record) {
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
    storage().remove(_folder + REPLACED);
    storage().write(_folder + EXPECTED, record.toText());
}

void PendingAssets::remove(const std::string& file) {
    storage().remove(path(file));
    if (URLUtil::checkIsZipFileName(file))
        storage().remove(unpacked(path(file)));
}

bool PendingAssets::hasArrived(const std::string& file) const {
    return storage().exists(path(file)) || isUnpacked(file);
}

bool PendingAssets::isUnpacked(const std::string& archive) const {
    return URLUtil::checkIsZipFileName(archive) && !storage().exists(path(archive)) &&
           storage().isFolder(unpacked(path(archive)));
}

bool PendingAssets::complete(VersionRecord record) {
    expect(record);
    const auto& before = VersionRecord::inUse();
    const std::string device = URLConfig::platformCode();
    for (const VersionEntry& entry : record.content[device]) {
        if (!entry.isArchive())
            continue;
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
    for (auto& [folder, entries] : record->content)
        for (const VersionEntry& entry : entries)
            place(folder, entry);
    if (const auto& before = VersionRecord::stored())
        removeDropped(*before, *record);
    // This comes last: a run that is killed before it repeats the whole exchange at the next start.
    storage().move(_folder + COMPLETE, VersionRecord::storedPath());
    VersionRecord::storedHasChanged();
    storage().removeLater(_folder);
    return true;
}

// A pack replaces the old one as a whole.
void PendingAssets::place(const std::string& folder, const VersionEntry& entry) {
    const std::string from = path(folder + "/" + entry.place()),
                      to = URLConfig::mobileAssetPathUrl() + folder + "/" + entry.place();
    if (!storage().exists(from))
        return;
    if (entry.isArchive() && storage().exists(to)) {
        storage().remove(_folder + REPLACED + entry.place());
        storage().move(to, _folder + REPLACED + entry.place());
    }
    storage().move(from, to);
}

void PendingAssets::removeDropped(const VersionRecord& before, const VersionRecord& now) {
    for (auto& [folder, entries] : before.content)
        for (const VersionEntry& entry : entries) {
            if (VersionUtil::isSkippedFolder(folder) || now.find(folder, entry.file))
                continue;
            const std::string file = URLConfig::mobileAssetPathUrl() + folder + "/" + entry.file;
            storage().remove(file);
            if (entry.isArchive() && !now.hasFilesIn(folder, entry.place()))
                storage().remove(unpacked(file));
        }
}

void PendingAssets::clear() {
    storage().remove(_folder);
}
