// What the player holds of the resources that heroes need for their next level. Only the game server changes
// a count.
#pragma once

#include "server/SharedQuestion.h"

#include <optional>
#include <vector>

class SystemManager;

struct ResourcesDataVO {
    int id = 0; // a hero's own has the hero's id
    int count = 0;

    std::string toString() const;
};

class ResourcesModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "ResourcesModel";
    static constexpr Event<> CHANGE{"change"};

    // The connection must be registered before.
    explicit ResourcesModel(SystemManager& systemManager);

    // None before they are known, and for an unknown id.
    const ResourcesDataVO* getResourcesById(int id) const;
    int countOf(int id) const;
    std::string getAllResourcesToString() const;

    // Asks once at a time. Calls back when the server has answered, whatever it said.
    void updateFromServerResources(std::function<void()> callback = nullptr);

private:
    void takeResources(const Json& section);

    ServerConnection& _server;
    std::optional<std::vector<ResourcesDataVO>> _resources;
    SharedQuestion _news{_server, "resource/get"};
    Listener _listener;
};
