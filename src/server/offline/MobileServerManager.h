// The game's own server manager: where no server answers, it does, from the save on this device.
#pragma once

#include "server/GameServerManager.h"

class MobileServerManager : public GameServerManager {
public:
    static constexpr const char* LOG = "MobileServerManager";

    using GameServerManager::GameServerManager;

protected:
    Json emulate(const std::string& method, const Json& parameters, SaveEditor& save) override;
};
