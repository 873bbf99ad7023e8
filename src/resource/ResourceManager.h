// Hands out asset packs by name and keeps each in memory for as long as somebody holds it.
#pragma once

#include "core/BaseManager.h"
#include "resource/AssetManagerExt.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

// Holds a pack. Copies share one holding; when the last copy goes, the pack's count is given back.
using Pack = std::shared_ptr<AssetManagerExt>;

class ResourceManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.resource.manager";

    void dispose() override;

    // Not loaded yet: whoever wants it calls its load(). The further packs count only for the first holder.
    // None for an empty name.
    Pack getAssetManagerByPackName(const std::string& packName,
                                   const std::vector<std::string>& additionalPackNames = {},
                                   const std::vector<std::string>& postLoadPackNames = {});
    // These stay in memory when nobody holds them any more.
    void setUndisposablePacks(const std::vector<std::string>& packNames);

    int holderCount(std::string_view packName) const;

private:
    struct Held {
        std::shared_ptr<AssetManagerExt> pack;
        int holders = 0;
    };
    std::map<std::string, Held, std::less<>> _packs;
    std::set<std::string, std::less<>> _undisposable;
    Alive _alive;
};
