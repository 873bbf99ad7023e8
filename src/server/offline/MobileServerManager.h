// The game's own server manager: where no server answers, it does, from the save on this device.
#pragma once

#include "server/GameServerManager.h"

class MobileServerManager : public GameServerManager {
public:
    static constexpr const char* LOG = "MobileServerManager";

    using GameServerManager::GameServerManager;

    // One more answer, for a test that has no server.
    using Emulation = std::function<Json(const Json& parameters, Json& save)>;
    void answerOffline(std::string method, Emulation emulation);

protected:
    Json emulate(const std::string& method, const Json& parameters, SaveEditor& save) override;

private:
    std::map<std::string, Emulation, std::less<>> _emulations;
};
