/*
 * Hands out asset packs by name, counts their holders and purges a pack when the last one lets go,
 * unless it is marked as undisposable. The start runs in a chain: preload() updates the assets,
 * updated() keeps the record and reads the pack descriptions, and preloadPacks() loads the first
 * packs until PRELOAD_COMPLETE. The record and descriptions gained on the way tell filesOf() what
 * belongs to a pack. While something loads, a timer compares the mean ratios and sends those that
 * changed.
 */
#include "resource/ResourceManager.h"

#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"
#include "resource/AssetsUpdater.h"
#include "resource/ResourceJSONLoader.h"

ResourceManager::ResourceManager() = default;
ResourceManager::~ResourceManager() = default;

void ResourceManager::dispose() {
    // First of all, because clearing the preloaded packs below releases their holders, and
    // giveBack() must not change _packs meanwhile.
    _alive.reset();
    Machine::current().clock.cancel(std::exchange(_timer, 0));
    _updater.reset();
    _resourceLoader.reset();
    _preloading.clear();
    _preloaded.clear();
    _tracked.clear();
    _loading.clear();
    // Packs that know each other would keep each other alive.
    for (auto& [name, held] : _packs)
        held.loader->dispose();
    for (auto& [name, loader] : _undisposable)
        loader->dispose();
    _packs.clear();
    _undisposable.clear();
    _resources.clear();
    BaseManager::dispose();
}

// ---- Packs and their holders

Pack ResourceManager::getAssetManagerByPackName(const std::string& packName,
                                                const std::vector<std::string>& additionalPackNames,
                                                const std::vector<std::string>& postLoadPackNames) {
    if (packName.empty())
        return nullptr;
    // The additional and later packs count only when the pack is made. Whoever asks while it is
    // held gets the same loader as it is.
    if (!_packs.contains(packName))
        _packs[packName].loader = make(packName, additionalPackNames, postLoadPackNames);
    Held& held = _packs[packName];
    held.holders++;
    // Each call gives a handle with its own count, so two calls make two holders, while copies of
    // one handle make one. The handle also owns the loader, which therefore outlives its entry in
    // _packs.
    return Pack(held.loader.get(), [loader = held.loader, giveBack = _alive.guard([this, packName] {
                    this->giveBack(packName);
                })](AssetManagerExt*) mutable { giveBack(); });
}

ResourceManager::Loader ResourceManager::make(const std::string& packName,
                                              const std::vector<std::string>& additionalPackNames,
                                              const std::vector<std::string>& postLoadPackNames) {
    const bool stays = _undisposableNames.contains(packName);
    Loader loader = stays ? makeUndisposable(packName) : makeLoader(packName);
    // Undisposable packs are left out of LOAD_PROGRESS.
    if (!stays)
        track(*loader);
    for (const std::string& name : additionalPackNames) {
        if (name == packName)
            continue;
        // A pack that is kept anyway is shared as a child. Under an undisposable pack another one
        // becomes a child with its own loader, which giveBack() can take off again. In the
        // remaining case its files simply join this pack.
        if (Loader kept = findKept(name))
            loader->addChildManager(kept);
        else if (stays)
            loader->addChildManager(makeStarted(name));
        else
            setUpAssetManagerByPackName(*loader, name);
    }
    for (const std::string& name : postLoadPackNames)
        setUpAssetManagerByPackName(*loader, name, true);
    return loader;
}

ResourceManager::Loader ResourceManager::makeLoader(const std::string& packName) {
    auto loader = std::make_shared<AssetManagerExt>(packName);
    loader->verbose = Log::isVerboseAssetManager;
    // Each new loader adds a listener, so those of loaders that are gone are dropped here, or the
    // list would grow without end.
    std::erase_if(_damageListeners, [](const Listener& listener) { return !listener.listening(); });
    _damageListeners.push_back(loader->on(AssetManagerExt::DAMAGED,
                                          [this](const std::string& path) { dispatch(FILE_DAMAGED, path); }));
    setUpAssetManagerByPackName(*loader, packName);
    return loader;
}

ResourceManager::Loader ResourceManager::makeStarted(const std::string& packName) {
    if (_undisposableNames.contains(packName))
        return makeUndisposable(packName);
    // Not entered in any map: the parent that takes it as a child keeps it alive.
    Loader loader = makeLoader(packName);
    loader->load();
    return loader;
}

ResourceManager::Loader ResourceManager::makeUndisposable(const std::string& packName) {
    Loader& loader = _undisposable[packName];
    // Only the first request makes and loads it; later ones share the same loader.
    if (!loader) {
        loader = makeLoader(packName);
        loader->load();
    }
    return loader;
}

ResourceManager::Loader ResourceManager::findKept(const std::string& packName) const {
    // The lookup can't fail: the handle in _preloaded is itself a holder, so the entry in _packs
    // stays.
    if (_preloaded.contains(packName))
        return _packs.find(packName)->second.loader;
    auto found = _undisposable.find(packName);
    return found == _undisposable.end() ? nullptr : found->second;
}

void ResourceManager::giveBack(const std::string& packName) {
    auto found = _packs.find(packName);
    if (found == _packs.end() || --found->second.holders > 0)
        return;
    // Keeps the loader alive after its entry is erased.
    Loader loader = found->second.loader;
    _packs.erase(found);
    if (!_undisposableNames.contains(packName)) {
        forget(*loader);
        loader->purge();
        return;
    }
    // Also reached by a pack that was marked as undisposable only after it was made; from here on
    // it is kept.
    _undisposable[packName] = loader;
    // A copy, since removing a child changes the loader's own list. Children that are not
    // undisposable themselves go, or the kept pack would hold them in memory.
    const auto children = loader->children();
    for (const Loader& child : children)
        if (std::none_of(_undisposable.begin(), _undisposable.end(),
                         [&](auto& kept) { return kept.second == child; }))
            loader->removeChildManager(child.get());
}

void ResourceManager::setUndisposablePacks(const std::vector<std::string>& packNames) {
    _undisposableNames.insert(packNames.begin(), packNames.end());
}

void ResourceManager::removeUndisposablePacks(const std::vector<std::string>& packNames) {
    for (const std::string& name : packNames) {
        // A pack still in use stays in _packs, and giveBack() purges it once its last holder lets
        // go.
        _undisposableNames.erase(name);
        _undisposable.erase(name);
    }
}

int ResourceManager::holderCount(std::string_view packName) const {
    auto found = _packs.find(packName);
    return found == _packs.end() ? 0 : found->second.holders;
}

// ---- The files of a pack

const std::vector<std::string>* ResourceManager::filesOf(const std::string& packName) const {
    // The descriptions that were read come before the record's own map. The first map that knows
    // the pack decides alone; the two lists are not joined.
    const ResourceMap* maps[] = {&_resources, _version ? &_version->defaultResourceJSON : nullptr};
    for (const ResourceMap* map : maps) {
        if (!map || !map->contains(URLConfig::platformCode()))
            continue;
        auto& packs = map->at(URLConfig::platformCode());
        if (auto found = packs.find(packName); found != packs.end())
            return &found->second;
    }
    return nullptr;
}

void ResourceManager::setUpAssetManagerByPackName(AssetManagerExt& pack, const std::string& packName,
                                                  bool isPostLoad) {
    // A device loads what can come later together with the rest, unless the rest is there already.
    auto enqueue = [&](const std::string& file) {
        if (isPostLoad && (!Device::isMobile() || pack.isLoaded()))
            pack.postEnqueue(file);
        else
            pack.enqueue(file);
    };
    // Without a list, a mobile device takes the whole folder named after the pack, and other
    // devices enqueue nothing.
    if (auto* files = filesOf(packName))
        for (const std::string& file : *files)
            enqueue(loadRootPathURL + file);
    else if (Device::isMobile() && !packName.empty())
        enqueue(URLConfig::mobileAssetPathUrl() + URLConfig::platformDir() + packName + "/");
}

// Only a listed pack counts, not one that a mobile device would take from its folder.
bool ResourceManager::isAssetPackNameAvailable(const std::string& packName) const {
    return filesOf(packName) != nullptr;
}

std::string ResourceManager::generateFullAssetURL(std::string_view fileName, std::string_view folder) const {
    return VersionUtil::generateFullAssetURL(_version ? &*_version : nullptr, loadRootPathURL, fileName,
                                             folder);
}

// ---- The start

void ResourceManager::preload() {
    if (std::exchange(_isPreloadStarted, true))
        return;
    startStep("START-STEP-8/Update Assets");
    _updater = std::make_unique<AssetsUpdater>();
    _updaterListener =
        _updater->on(AssetsUpdater::LOADING_STEP, [this](const std::string& label) { startStep(label); });
    _updater->updateAssets(
        versionURL, [this](std::optional<VersionRecord> record) { updated(std::move(record)); },
        [this](double ratio) {
            _updateRatio = ratio;
            dispatch(UPDATE_RESOURCES_PROGRESS, ratio);
        });
}

void ResourceManager::updated(std::optional<VersionRecord> record) {
    startStep("START-STEP-12/Load Resource JSONs");
    // Set before the loader is made, which gets a pointer to this record. It must stay unchanged
    // while the loader works.
    _version = std::move(record);
    const auto descriptions =
        _version ? _version->resourceJsonURLArray : std::vector{URLConfig::platformDir() + "resource.json"};
    _resourceLoader = std::make_unique<ResourceJSONLoader>(loadRootPathURL, _version ? &*_version : nullptr);
    _resourceLoader->load(descriptions, [this](std::optional<ResourceMap> resources) {
        // Where no description could be read the start goes on with an empty map, and filesOf()
        // turns to the record.
        _resources = std::move(resources).value_or(ResourceMap());
        preloadPacks();
    });
}

void ResourceManager::preloadPacks() {
    startStep("START-STEP-13/Preload Asset packs");
    for (const PreloadPack& entry : preloadAssetPackNameArray) {
        const std::string& name = entry.assetPackName;
        // A name listed twice is loaded and counted once, with the additional packs of its first
        // entry.
        if (name.empty() || _preloaded.contains(name))
            continue;
        Pack pack = getAssetManagerByPackName(name, entry.additionalPackNames, entry.postLoadPackNames);
        // This handle holds the pack until dispose(), whereas the one in _preloading goes when the
        // preload ends.
        _preloaded[name] = pack;
        _preloading.push_back(pack);
    }
    // Three packs make 4. Even if all three finish inside load(), 1 is left until the call at the
    // end, so PRELOAD_COMPLETE can't come before every pack has been started.
    _preloadsOpen = static_cast<int>(_preloading.size()) + 1; // one for this call itself
    for (const Pack& pack : std::vector(_preloading))
        pack->load(_alive.guard([this] { preloadedOne(); }));
    startTimer();
    preloadedOne();
}

void ResourceManager::preloadedOne() {
    // Before the count, so that the last PRELOAD_PROGRESS precedes PRELOAD_COMPLETE.
    updateRatios();
    if (--_preloadsOpen > 0)
        return;
    _preloading.clear();
    dispatch(PRELOAD_COMPLETE);
}

// ---- Progress

void ResourceManager::track(AssetManagerExt& loader) {
    // The listeners and _loading know the loader only by its address, so giveBack() must call
    // forget() before it lets the loader go.
    auto& listeners = _tracked[&loader];
    listeners.push_back(loader.on(AssetManagerExt::LOAD_START, [this, &loader] {
        _loading.push_back(&loader);
        startTimer();
    }));
    listeners.push_back(loader.on(AssetManagerExt::LOAD_COMPLETE, [this, &loader] {
        std::erase(_loading, &loader);
        updateRatios();
    }));
    listeners.push_back(
        loader.on(AssetManagerExt::IO_ERROR, [] { InternetChecker::checkInternetConnection(); }));
}

void ResourceManager::forget(const AssetManagerExt& loader) {
    _tracked.erase(&loader);
    std::erase(_loading, &loader);
}

void ResourceManager::startTimer() {
    constexpr double UPDATE_PRELOAD_ASSETS_PROGRESS_INTERVAL = 0.1;
    // 0 means that no timer runs; packs that start while one does share it.
    if (_timer == 0)
        _timer = Machine::current().clock.repeat(UPDATE_PRELOAD_ASSETS_PROGRESS_INTERVAL,
                                                 _alive.guard([this] { updateRatios(); }));
}

void ResourceManager::updateRatios() {
    // Loaders at 0.5 and 1 give 0.75. An empty list gives 1, as nothing is left to load.
    auto mean = [](const auto& loaders) {
        double sum = 0;
        for (auto& loader : loaders)
            sum += loader->loadingRatio();
        return loaders.empty() ? 1 : sum / static_cast<double>(loaders.size());
    };
    // Stops the timer once neither list has anything; the next LOAD_START sets it going again.
    if (_loading.empty() && _preloading.empty())
        Machine::current().clock.cancel(std::exchange(_timer, 0));
    // An empty list is passed over, or its 1 would be sent as progress before the preload has
    // begun.
    if (!_preloading.empty() && mean(_preloading) != _preloadRatio) {
        _preloadRatio = mean(_preloading);
        dispatch(PRELOAD_PROGRESS, _preloadRatio);
    }
    // A finished pack leaves the mean, so the ratio can fall: with packs at 1 and 0.5 it is 0.75,
    // and 0.5 once the first is gone. When the last one goes, it becomes 1.
    if (mean(_loading) != _loadRatio) {
        _loadRatio = mean(_loading);
        dispatch(LOAD_PROGRESS, _loadRatio);
    }
}
