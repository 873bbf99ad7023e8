// New assets gather here, aside from those in use, until all of them have arrived. Then they take the place
// of the old ones at once. Whenever the game is killed, the next start finds the complete old or the complete
// new assets, and what had arrived is not fetched again.
#pragma once

#include "resource/VersionRecord.h"

class PendingAssets {
public:
    // `folder` in the storage: "update/".
    explicit PendingAssets(std::string folder) : _folder(std::move(folder)) {}

    // What is to come. Whatever waits here of other versions goes.
    void expect(const VersionRecord& record);
    std::string path(const std::string& file) const { return _folder + file; } // of "AND_HD/Popups.zip"
    bool hasArrived(const std::string& file) const;                            // unpacked or not
    bool isUnpacked(const std::string& archive) const;

    // Everything is here: `record` lists the assets as they are from now on. Nothing else gets in.
    bool complete(VersionRecord record);
    bool isComplete() const;
    bool swapIn(VersionRecord record) { return complete(std::move(record)) && finishSwap(); }
    // Completes an exchange that was cut short. True when there was one.
    bool finishSwap();
    void clear();

private:
    void remove(const std::string& file);
    void place(const std::string& folder, const VersionEntry& entry);
    void removeDropped(const VersionRecord& before, const VersionRecord& now);

    std::string _folder;
};
