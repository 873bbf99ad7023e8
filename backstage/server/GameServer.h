// The game server of docs/server.md. It is strict, so that a wrong word on the wire fails a test.
#pragma once

#include "backstage/server/Methods.h"

namespace backstage {

class GameServer {
public:
    explicit GameServer(World world) : _world(world) {}

    // The place is a network's code, "mobile" or "verify". Gives {"data": ...} or {"error": why}.
    Json answer(const std::string& place, const std::string& method, const Json& values);

private:
    Json carryOut(const std::string& place, const std::string& name, const Json& values);
    Json run(const Method& method, const std::string& network, const std::string& id, const Json& values,
             Json& record);
    std::string sessionKey(const std::string& network, const std::string& id, const Json& record) const;

    World _world;
};

}
