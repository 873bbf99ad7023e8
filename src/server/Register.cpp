/*
 * Registers the game server's parts in the order in which they need each other: the connection is
 * built on the server manager, and the cache on the connection, which gets its key from the
 * installed settings in between.
 */
#include "server/Register.h"

#include "core/SystemManager.h"
#include "platform/machine/Machine.h"
#include "server/CacheService.h"
#include "server/MobileConfigVO.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"

void registerServer(SystemManager& systemManager) {
    const MobileConfigVO& config = MobileConfigVO::installed();
    const auto gameServer = std::make_shared<MobileServerManager>(config);
    systemManager.registerController(gameServer);
    systemManager.registerController(std::make_shared<ServerConnection>(gameServer));
    auto& server = *systemManager.getController<ServerConnection>();
    server.setCryptKey(config.requestKey);
    systemManager.registerController(std::make_shared<CacheService>(server));
}
