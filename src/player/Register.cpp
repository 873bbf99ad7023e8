#include "player/Register.h"

#include "core/SystemManager.h"
#include "player/Offerings.h"
#include "player/PlayerController.h"
#include "player/VariableModel.h"

void registerPlayer(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<PlayerController>(systemManager));
    systemManager.registerModel(std::make_shared<VariableModel>(systemManager));
    systemManager.registerModel(std::make_shared<Offerings>());
}
