// New assets gather here, aside from those in use, until all of them have arrived. Then they take the place
// of the old ones at once. Whenever the game is killed, the next start finds the complete old or the complete
// new assets, and what had arrived is not fetched again. Where a file can't be moved, all old ones come back.
#pragma once

#include "resource/VersionRecord.h"

class PendingAssets {
public:
    // `folder` in the storage: "update/".
    explicit PendingAssets(std::string folder) : _folder(std::move(folder)) {}

    // What is to come. Whatever waits here of other versions goes. False where that can't be noted: then what
    // comes would be taken for something else, and nothing may be put here.
    bool expect(const VersionRecord& record);
    std::string path(const std::string& file) const { return _folder + file; } // of "AND_HD/Popups.zip"
    bool hasArrived(const std::string& file) const;                            // unpacked or not
    bool isUnpacked(const std::string& archive) const;

    // Everything is here: `record` lists the assets as they are from now on. Nothing else gets in.
    bool complete(VersionRecord record);
    bool isComplete() const;
    bool swapIn(VersionRecord record) { return complete(std::move(record)) && finishSwap(); }
    // Completes an exchange that was cut short. True when there was one and the new assets are in use.
    bool finishSwap();
    void clear();

private:
    void remove(const std::string& file);

    // Of one file or pack: where the new one waits, where the game reads it, and where the old one is kept.
    struct Places {
        std::string waiting, used, aside;
    };
    Places placesOf(const std::string& folder, const VersionEntry& entry) const;
    std::vector<Places> droppedBy(const VersionRecord& record) const; // that were in use and are not listed
    bool exchange(const VersionRecord& record) const;
    bool putBack(const VersionRecord& record) const;
    static bool putAside(const Places& at);

    std::string _folder;
};
