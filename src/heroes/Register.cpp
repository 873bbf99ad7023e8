/*
 * Builds the board's turn controllers and the heroes' models and controllers, and hands them to
 * the SystemManager. The order matters because constructors look up what they need:
 * SkillsController fetches HeroesController and TQSwapGamePlayController while it is built.
 */
#include "heroes/Register.h"

#include "core/FactoryManager.h"
#include "core/SystemManager.h"
#include "heroes/HeroesController.h"
#include "heroes/HeroesModel.h"
#include "heroes/ResourcesModel.h"
#include "heroes/SkillsController.h"
#include "match3/turn/GameScoreController.h"
#include "match3/turn/TQSwapGamePlayController.h"

void registerHeroes(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<GameScoreController>());
    // The factory manager and the gameplay controller share this one instance.
    const auto actions = std::make_shared<FieldActionFactory>();
    systemManager.factoryManager()->registerFactory(actions);
    systemManager.registerController(
        std::make_shared<TQSwapGamePlayController>(systemManager.clock(), actions));
    systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
    systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
    systemManager.registerController(std::make_shared<HeroesController>(systemManager));
    systemManager.registerController(std::make_shared<SkillsController>(systemManager));
}
