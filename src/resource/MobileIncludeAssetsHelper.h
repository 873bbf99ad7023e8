// Copies the assets that came with the game into the storage: all of them at the first start, and after an
// update of the game those that came anew, unless a server had brought newer ones. On a phone without room
// for them the old ones only go, because what the storage lacks is read from where the game was installed.
#pragma once

#include "platform/basics/Event.h"
#include "resource/PendingAssets.h"

#include <functional>

class MobileIncludeAssetsHelper {
public:
    static constexpr const char* LOG = "framework.resource.updater";

    static bool isFirstLoad();
    static bool isNeeded(); // at the first start, or when the game comes with other assets than last time

    // Calls back once. Where nothing can be done, the next start tries again.
    void loadIncludedAssets(std::function<void()> done);

private:
    void copy(const std::string& path);
    void copied(bool success);
    bool clearWay();

    PendingAssets _pending{"update/"};
    std::vector<std::string> _paths;      // of what this phone has never had
    std::optional<VersionRecord> _record; // of everything once it is copied
    int _copying = 0;
    bool _success = true, _hasRoom = true;
    std::function<void()> _done;
    Alive _alive;
};
