/*
 * Keeps the refused digests in the loading info under the game's version, so that contains() finds
 * only what this version has refused.
 */
#include "resource/RefusedFiles.h"

#include "resource/LoadingInfo.h"
#include "resource/VersionRecord.h"

#include <nlohmann/json.hpp>

static constexpr const char* KEY = "refusedFiles";

static Json refusedByThisVersion() {
    const Json& all = loadingInfo().get(KEY);
    const std::string& version = Machine::current().phone.facts.appVersion;
    return all.is_object() && all.contains(version) ? all[version] : Json::array();
}

void RefusedFiles::add(const std::string& digest) {
    Json digests = refusedByThisVersion();
    digests.push_back(digest);
    // Replaces the whole object, so digests noted under another version go with this write.
    loadingInfo().set(KEY, {{Machine::current().phone.facts.appVersion, std::move(digests)}});
    loadingInfo().flush();
}

bool RefusedFiles::contains(const VersionEntry& entry) {
    const Json digests = refusedByThisVersion();
    return std::ranges::find(digests, Json(entry.ver)) != digests.end();
}
