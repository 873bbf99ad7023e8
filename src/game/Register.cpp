/*
 * Registers the levels, the controllers of the game and its screen, then adds the booster and
 * skill commands to the gameplay controller. The order is part of the contract:
 * TQSwapGamePlayController and SkillsController must be registered before this is called, since
 * both are looked up and dereferenced here.
 */
#include "game/Register.h"

#include "core/FactoryManager.h"
#include "core/SystemManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "game/boosters/BoosterCommands.h"
#include "game/boosters/BoostersController.h"
#include "game/screen/BoardControls.h"
#include "game/skills/AbstractHeroSkillCommand.h"
#include "game/tutorial/TutorialController.h"
#include "match3/turn/TQSwapGamePlayController.h"

void registerGame(SystemManager& systemManager) {
    systemManager.factoryManager()->registerFactory(std::make_shared<AnimatorFactory>());
    const auto levels = std::make_shared<LevelsModel>(systemManager);
    systemManager.registerModel(levels);
    // The same object under its interface, so that both lookups share one state.
    systemManager.registerModel<ILevelModel>(levels);
    systemManager.registerController(std::make_shared<BoostersController>(
        systemManager, *systemManager.getController<TQSwapGamePlayController>()));
    // Has to precede VideoAdsController, whose constructor subscribes to it.
    systemManager.registerController(std::make_shared<GameController>(systemManager));
    systemManager.registerController(std::make_shared<TutorialController>(systemManager));
    systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
    systemManager.screenManager()->bind<GameScreen>();

    // Boosters and skills are only ever started from the game screen's buttons.
    const PlayStage::Finder stage = [&systemManager]() -> PlayStage& {
        // Looked up at each call, as the current screen changes. With any other screen showing,
        // the cast to a reference throws std::bad_cast.
        return dynamic_cast<GameScreen&>(*systemManager.screenManager()->currentScreen()).controls();
    };
    auto& play = *systemManager.getController<TQSwapGamePlayController>();
    addBoosterCommands(play, stage);
    addSkillCommands(play, *systemManager.getController<SkillsController>(), stage);
}
