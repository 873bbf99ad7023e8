// Hands out asset packs by name and keeps each in memory for as long as somebody holds it. At start-up it
// brings the assets up to date and loads the packs that every screen needs.
#pragma once

#include "core/BaseManager.h"
#include "core/TypeKey.h"
#include "platform/motion/Clock.h"
#include "resource/AssetManagerExt.h"
#include "resource/VersionRecord.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class AssetsUpdater;
class ResourceJSONLoader;

class ResourceManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.resource.manager";
    // All from 0 to 1, and told only when they change: the update, the packs of the start, and whatever
    // loads.
    static constexpr Event<double> UPDATE_RESOURCES_PROGRESS{"updateResourcesProgress"},
        PRELOAD_PROGRESS{"preloadProgress"}, LOAD_PROGRESS{"loadProgress"};
    static constexpr Event<> PRELOAD_COMPLETE{"loadComplete"};
    static constexpr Event<std::string> START_STEP{"startStep"};     // "START-STEP-13/Preload Asset packs"
    static constexpr Event<std::string> FILE_DAMAGED{"fileDamaged"}; // its pack does without it

    // A pack to load at start-up, with the packs whose things it finds as well.
    struct PreloadPack {
        std::string assetPackName;
        std::vector<std::string> additionalPackNames, postLoadPackNames;
    };

    ResourceManager();
    ~ResourceManager() override;
    void dispose() override;

    // To be set before the preload.
    std::string versionURL, loadRootPathURL;
    std::vector<PreloadPack> preloadAssetPackNameArray;
    // Once; it ends with PRELOAD_COMPLETE, whatever fails.
    void preload();

    // Not loaded yet, unless it is one that stays: whoever wants it calls its load(). The further packs count
    // only for the first holder. None for an empty name.
    Pack getAssetManagerByPackName(const std::string& packName,
                                   const std::vector<std::string>& additionalPackNames = {},
                                   const std::vector<std::string>& postLoadPackNames = {});
    // Adds the files of one more pack to a pack's queue. With `isPostLoad`, what was loaded before waits for
    // postLoad().
    void setUpAssetManagerByPackName(AssetManagerExt& pack, const std::string& packName,
                                     bool isPostLoad = false);
    // These stay in memory when nobody holds them any more.
    void setUndisposablePacks(const std::vector<std::string>& packNames);

    int holderCount(std::string_view packName) const;
    std::string generateFullAssetURL(std::string_view fileName, std::string_view folder = {}) const;

    // ---- Nothing in the game asks for these.

    void removeUndisposablePacks(const std::vector<std::string>& packNames);
    bool isAssetPackNameAvailable(const std::string& packName) const; // some list describes it
    double updateResourcesRatio() const { return _updateRatio; }
    double preloadingAssetsRatio() const { return _preloadRatio; }
    double loadingAssetsRatio() const { return _loadRatio; }
    void onModelLoadStart(TypeKey model) { _loadingModels.insert(model.name()); }
    void onModelLoadComplete(TypeKey model) { _loadingModels.erase(model.name()); }
    int loadingModelCount() const { return static_cast<int>(_loadingModels.size()); }

private:
    using Loader = std::shared_ptr<AssetManagerExt>;
    struct Held {
        Loader loader;
        int holders = 0;
    };

    Loader make(const std::string& packName, const std::vector<std::string>& additionalPackNames,
                const std::vector<std::string>& postLoadPackNames);
    Loader makeLoader(const std::string& packName);
    Loader makeStarted(const std::string& packName);
    Loader makeUndisposable(const std::string& packName);
    Loader findKept(const std::string& packName) const;
    void giveBack(const std::string& packName);
    const std::vector<std::string>* filesOf(const std::string& packName) const;

    void track(AssetManagerExt& loader);
    void forget(const AssetManagerExt& loader);
    void startTimer();
    void updateRatios();
    void startStep(const std::string& label) { dispatch(START_STEP, label); }
    void updated(std::optional<VersionRecord> record);
    void preloadPacks();
    void preloadedOne();

    std::map<std::string, Held, std::less<>> _packs; // those handed out
    std::map<std::string, Loader, std::less<>> _undisposable;
    std::set<std::string, std::less<>> _undisposableNames;

    std::unique_ptr<AssetsUpdater> _updater;
    Listener _updaterListener;
    std::optional<VersionRecord> _version;
    ResourceMap _resources;
    std::unique_ptr<ResourceJSONLoader> _resourceLoader;
    std::map<std::string, Pack, std::less<>> _preloaded; // held for the whole run
    std::vector<Pack> _preloading;
    int _preloadsOpen = 0;
    bool _isPreloadStarted = false;

    std::map<const AssetManagerExt*, std::vector<Listener>> _tracked;
    std::vector<Listener> _damageListeners; // one for each pack there is
    std::vector<const AssetManagerExt*> _loading;
    std::set<std::string_view> _loadingModels;
    double _updateRatio = 0, _preloadRatio = 0, _loadRatio = 0;
    CallId _timer = 0;
    Alive _alive;
};
