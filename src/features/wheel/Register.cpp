// The wheel of fortune.
#include "core/SystemManager.h"
#include "features/wheel/ExtraSpins.h"
#include "features/wheel/WheelOfFortuneDialog.h"
#include "framework/dialogs/DialogManager.h"
#include "hud/panels/MapButtons.h"
#include "player/DialogRequests.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/WheelOfFortuneController.h"

// The friends' queue, the wheel's model and controller, and the map's buttons are fetched here, so
// they must be registered before.
void registerWheel(SystemManager& systemManager) {
    // The dialog looks this controller up while it assigns its view.
    systemManager.registerController(std::make_shared<ExtraSpins>(systemManager));
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<WheelOfFortuneDialog>();

    // Runs at each press, so the network is judged as it is then, not at registration.
    const auto open = [&systemManager, &dialogs] {
        const auto& network = systemManager.getController<MobileController>()->mobile().socialManager();
        if (network.isSocOfflineAndNoInitializing())
            dialogs.showConnectionErrorDialogServer();
        else
            whenOnline([&dialogs] { dialogs.show(WheelOfFortune{}); });
    };
    // Asked anew whenever the button's presence is checked.
    const auto isThere = [wheel = systemManager.getController<WheelOfFortuneController>()] {
        return wheel->isAvailable();
    };
    systemManager.getModel<MapButtons>()->add({"BtnWheel", open, isThere});
}
