/*
 * Creates the controller of the player and the offerings, and registers both with the system
 * manager.
 */
#include "player/Register.h"

#include "core/SystemManager.h"
#include "player/Offerings.h"
#include "player/PlayerController.h"

void registerPlayer(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<PlayerController>(systemManager));
    systemManager.registerModel(std::make_shared<Offerings>());
}
