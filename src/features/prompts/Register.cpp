// What the game shows and asks by itself: on the map, after a pause, after a win.
#include "core/SystemManager.h"
#include "features/prompts/InactiveController.h"
#include "features/prompts/MapGreetings.h"
#include "features/prompts/RateGameController.h"
#include "features/prompts/RateGameDialog.h"
#include "features/prompts/StartPopupController.h"
#include "framework/dialogs/DialogManager.h"

void registerPrompts(SystemManager& systemManager) {
    systemManager.registerController(
        std::make_shared<RateGameController>(systemManager, RateGameController::ownRule()));
    systemManager.registerController(std::make_shared<StartPopupController>(systemManager));
    systemManager.registerController(std::make_shared<MapGreetings>(systemManager));
    systemManager.registerController(std::make_shared<InactiveController>(systemManager));

    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<RateGameDialog>();
}
