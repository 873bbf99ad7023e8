// Reads the files that say which loose files make up a pack, and joins them to one map.
#pragma once

#include "core/net/URLRequester.h"
#include "resource/VersionRecord.h"

class ResourceJSONLoader {
public:
    static constexpr const char* LOG = "framework.resource.resourcejson";

    // Stands before every path, and must outlive the loader like the record.
    explicit ResourceJSONLoader(std::string loadRootPathURL = {}, const VersionRecord* versionJSON = nullptr)
        : _loadRootPathURL(std::move(loadRootPathURL)),
          _versionJSON(versionJSON) {}

    // Calls back once, without a map where no file could be read. Ignored while it loads.
    void load(const std::vector<std::string>& paths,
              std::function<void(std::optional<ResourceMap>)> callback);

private:
    void received(const std::string& url, const Json* description);
    void merge(const Json& description, const std::string& url);
    void finishIfComplete();

    std::string _loadRootPathURL;
    const VersionRecord* _versionJSON;
    URLRequesterQueue _requests;
    std::function<void(std::optional<ResourceMap>)> _callback;
    std::optional<ResourceMap> _resources;
    int _outstanding = 0;
};
