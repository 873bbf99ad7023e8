#include "heroes/Register.h"

#include "core/SystemManager.h"
#include "heroes/HeroesController.h"
#include "heroes/HeroesModel.h"
#include "heroes/ResourcesModel.h"
#include "match3/turn/GameScoreController.h"
#include "match3/turn/TQSwapGamePlayController.h"

void registerHeroes(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<GameScoreController>());
    systemManager.registerController(std::make_shared<TQSwapGamePlayController>(systemManager.clock()));
    systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
    systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
    systemManager.registerController(std::make_shared<HeroesController>(systemManager));
}
