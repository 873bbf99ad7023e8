/*
 * Plugs the game's own buttons, spinners and dialogs into the framework's managers. The managers
 * and PlayerController are used at once, so they must exist before the call.
 */
#include "hud/Register.h"

#include "core/SystemManager.h"
#include "core/TypeKey.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "hud/dialogs/Curtain.h"
#include "hud/dialogs/LoadingSpinners.h"
#include "hud/dialogs/SystemDialogs.h"
#include "hud/panels/LifePanel.h"
#include "hud/panels/MapButtons.h"
#include "hud/widgets/GameButtons.h"
#include "player/PlayerController.h"

void registerHud(SystemManager& systemManager) {
    // Pairs the framework's ZButton with the game's TQButton, so dialogs can go on attaching
    // ZButton by name.
    systemManager.componentManager()->registerComponentType<ZButton, TQButton>();
    systemManager.registerModel(std::make_shared<MapButtons>());
    // The controller gets only a type key. It names the struct that DuplicateGameStartedDialog,
    // bound below, is a DialogFor.
    systemManager.getController<PlayerController>()->duplicateGameStartedDialogType =
        TypeKey::of<DuplicateGameStarted>();
    systemManager.registerController(std::make_shared<LifePanelController>(systemManager));

    SpinnerManager& spinners = *systemManager.spinnerManager();
    spinners.setSpinnerType<LoadingSpinnerMobile>();
    spinners.setInternetSpinnerType<LoadingInternetSpiner>();
    // A factory and not one shared object, because several pictures may be loading at once and
    // each needs a wheel of its own.
    ImageLoader::setSpinnerFactory([] { return std::make_shared<ImageSpinner>(); });

    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<BetweenScreensMediator>();
    dialogs.bind<ConnectionErrorDialog>();
    dialogs.bind<DisconnectDialog>();
    dialogs.bind<LoadOriginContentDialog>();
    dialogs.bind<ExitGameDialog>();
    dialogs.bind<PermissionDialog>();
    dialogs.bind<DuplicateGameStartedDialog>();
}
