// New assets are tried before they take the place of those that work: each pack is loaded once, as the game
// will load it, and read by those who will use it.
#pragma once

#include "resource/AssetManagerExt.h"
#include "resource/PendingAssets.h"

class AssetTrial {
public:
    // Says what is wrong with one JSON file of a pack, or nothing. The rooms above know what they need, so
    // the game names this reader when it starts.
    using Reader =
        std::function<std::string(const std::string& pack, const std::string& name, const Json& content)>;
    static void setReader(Reader reader);
    static std::string findProblem(const std::string& pack, const std::string& name, const Json& content);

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
    std::string findProblem(const Waiting& tried) const;
    std::string findLostPicture(const std::string& installed) const;

    std::vector<Waiting> _waiting; // the next one at the end
    std::unique_ptr<AssetManagerExt> _pack;
    Listener _damageListener;
    std::string _problem;
    std::function<void(bool)> _done;
    Alive _alive;
};
