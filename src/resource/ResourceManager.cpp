#include "resource/ResourceManager.h"

void ResourceManager::dispose() {
    _alive.reset();
    _packs.clear();
    BaseManager::dispose();
}

Pack ResourceManager::getAssetManagerByPackName(const std::string& packName, const std::vector<std::string>&,
                                                const std::vector<std::string>&) {
    if (packName.empty())
        return nullptr;
    Held& held = _packs[packName];
    if (!held.pack)
        held.pack = std::make_shared<AssetManagerExt>(packName);
    held.holders++;
    return Pack(held.pack.get(), [pack = held.pack, giveBack = _alive.guard([this, packName] {
                    Held& held = _packs[packName];
                    if (--held.holders == 0 && !_undisposable.contains(packName))
                        held.pack.reset();
                })](AssetManagerExt*) mutable { giveBack(); });
}

void ResourceManager::setUndisposablePacks(const std::vector<std::string>& packNames) {
    _undisposable.insert(packNames.begin(), packNames.end());
}

int ResourceManager::holderCount(std::string_view packName) const {
    auto found = _packs.find(packName);
    return found == _packs.end() ? 0 : found->second.holders;
}
