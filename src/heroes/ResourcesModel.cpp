/*
 * Keeps the last list of resources that the server sent and answers questions about it. A
 * "resources" section reaches takeResources through an event on the connection, replaces the list
 * and sends CHANGE.
 */
#include "heroes/ResourcesModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> RESOURCES_CHANGE{"resources_change"};

std::string ResourcesDataVO::toString() const {
    return "[id:" + std::to_string(id) + " count:" + std::to_string(count) + "]";
}

ResourcesModel::ResourcesModel(SystemManager& systemManager)
    : _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("resources", RESOURCES_CHANGE);
    _listener = _server.on(RESOURCES_CHANGE, [this](const Json& section) { takeResources(section); });
}

void ResourcesModel::takeResources(const Json& section) {
    if (!section.is_object())
        return;
    // Starts from an empty list, so a resource that the section leaves out is gone. An empty
    // object still counts as told: later lookups find nothing, but log no error.
    _resources.emplace();
    for (auto& [id, count] : section.items())
        _resources->push_back({ObjectUtil::toInteger(id), ObjectUtil::toInteger(count)});
    dispatch(CHANGE);
}

// The pointer leads into the stored list, so it must not be kept past the next section.
const ResourcesDataVO* ResourcesModel::getResourcesById(int id) const {
    if (!_resources) {
        Log::error(LOG, this, "ResourcesModel getResourcesById NOT INIT");
        return nullptr;
    }
    for (const ResourcesDataVO& resource : *_resources)
        if (resource.id == id)
            return &resource;
    return nullptr;
}

// Gives 0 both for an unknown id and before the first section.
int ResourcesModel::countOf(int id) const {
    const ResourcesDataVO* resource = getResourcesById(id);
    return resource ? resource->count : 0;
}

std::string ResourcesModel::getAllResourcesToString() const {
    if (!_resources) {
        Log::error(LOG, this, "ResourcesModel getResourcesById NOT INIT");
        // Differs from the empty text of a list that was told but has nothing in it.
        return "x";
    }
    std::string text;
    for (const ResourcesDataVO& resource : *_resources)
        text += resource.toString();
    return text;
}

void ResourcesModel::updateFromServerResources(std::function<void()> callback) {
    _news.ask(std::move(callback));
}
