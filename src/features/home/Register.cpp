// Where the heroes live and learn.
#include "core/SystemManager.h"
#include "features/home/HeroLevelUpDialog.h"
#include "features/home/HeroSkillsDialog.h"
#include "features/home/HomeScreen.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"

// Registers the skills controller before binding the home screen and its three dialogs, because
// NotEnoughResourcesDialog dereferences that controller in a member initialiser and so cannot be
// constructed until the controller can be found.
void registerHome(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<HeroSkillsDialogController>(systemManager));
    systemManager.screenManager()->bind<HomeScreen>();
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<HeroSkillsDialog>();
    dialogs.bind<NotEnoughResourcesDialog>();
    dialogs.bind<HeroLevelUpDialog>();
}
