/*
 * Registers the back key and the mobile controller, which needs the connection and the player
 * registered before.
 */
#include "services/Register.h"

#include "core/SystemManager.h"
#include "services/BackKey.h"
#include "services/MobileController.h"

void registerServices(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<BackKey>(systemManager));
    systemManager.registerController(std::make_shared<MobileController>(systemManager));
}
