/*
 * Reads several descriptions, local ones at once and remote ones by request, and merges them into
 * one map of platform code, pack and file paths. Each path ends in received(), readable or not,
 * and the count of outstanding ones decides when the callback gets the map.
 */
#include "resource/ResourceJSONLoader.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "resource/AssetFile.h"

#include <nlohmann/json.hpp>

void ResourceJSONLoader::load(const std::vector<std::string>& paths,
                              std::function<void(std::optional<ResourceMap>)> callback) {
    if (_callback)
        return;
    _callback = std::move(callback);
    // With two local paths the count starts at 3 and falls to 1 in the loop; the call at the end
    // brings it to 0. Without the extra one, a local file could end the load before the next path
    // is looked at.
    _outstanding = static_cast<int>(paths.size()) + 1; // one for this call itself
    for (const std::string& path : paths) {
        AssetFile file(_loadRootPathURL + path);
        if (!file.isRemote) {
            file.read();
            received(file.path, file.object.get());
            continue;
        }
        _requests.load(
            {.http = {.url = file.path}, .done = [this, url = file.path](const HttpAnswer& answer) {
                 auto description = answer.ok() ? parseJson(answer.text(), url) : std::nullopt;
                 received(url, description ? &*description : nullptr);
             }});
    }
    finishIfComplete();
}

void ResourceJSONLoader::received(const std::string& url, const Json* description) {
    if (description)
        merge(*description, url);
    else
        Log::warn(LOG, this, "no description of packs could be read from:", url);
    finishIfComplete();
}

void ResourceJSONLoader::merge(const Json& description, const std::string& url) {
    // Made by the first readable description, so a readable but empty one still gives a map.
    if (!_resources)
        _resources.emplace();
    const auto codes =
        Device::isMobile() ? std::vector{URLConfig::platformCode()} : URLConfig::currentPlatformCodeArray();
    JsonReader file(description, url);
    for (auto& [pack, items] : file.members()) {
        Log::info(LOG, this, "packName:", pack);
        for (const std::string& code : codes) {
            std::vector<std::string> paths;
            for (const JsonReader& item : items.list())
                paths.push_back(Device::isMobile()
                                    ? VersionUtil::getLocalRootFilePath(_versionJSON, item.text(), code)
                                    : VersionUtil::getRemoteRootFilePath(_versionJSON, item.text(), code));
            // A pack described twice keeps the items of both: two known and three new ones make
            // five.
            auto& known = (*_resources)[code][pack];
            if (!known.empty())
                Log::warn(LOG, this,
                          "Resource JSON overrides pack from another resource JSON! packName:", pack,
                          "prev-items:", known, "new-items:", paths);
            known.insert(known.end(), paths.begin(), paths.end());
        }
    }
    if (!file.ok())
        Log::error(LOG, this, file.problem());
}

void ResourceJSONLoader::finishIfComplete() {
    if (--_outstanding > 0)
        return;
    // Both members are emptied before the call, so the callback may start the next load().
    auto callback = std::exchange(_callback, nullptr);
    auto resources = std::exchange(_resources, std::nullopt);
    callback(std::move(resources));
}
