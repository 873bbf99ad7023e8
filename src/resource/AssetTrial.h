// New assets are tried before they take the place of those that work: each pack is loaded once, as the game
// will load it, and read by those who will use it.
#pragma once

#include "resource/AssetManagerExt.h"
#include "resource/PendingAssets.h"

class AssetTrial {
public:
    // Says what is wrong with one JSON file of a pack, or nothing. The rooms above know what they need, so
    // the game names this reader when it starts. `hasPack` tells what is published beside the file.
    using HasPack = std::function<bool(const std::string& pack)>;
    using Reader = std::function<std::string(const std::string& pack, const std::string& name,
                                             const Json& content, const HasPack& hasPack)>;
    static void setReader(Reader reader);
    // For levels that come by themselves.
    static std::string findLevelsProblem(const Json& levels);

    // For all that waits in `pending` and that `record` lists. Calls back once. What is of no use is refused
    // for good.
    void begin(const PendingAssets& pending, const VersionRecord& record,
               std::function<void(bool success)> done);

private:
    struct Waiting {
        std::string path, installed; // where the new one lies, and where the one that came with the game
        VersionEntry entry;
    };

    void next();
    void loaded();
    bool hasPack(const std::string& pack) const;
    std::string findProblem(const Waiting& tried) const;
    std::string findLostPicture(const std::string& installed) const;

    std::vector<Waiting> _waiting; // the next one at the end
    VersionRecord _record;
    std::unique_ptr<AssetManagerExt> _pack;
    Listener _damageListener;
    std::string _problem;
    std::function<void(bool)> _done;
    Alive _alive;
};
