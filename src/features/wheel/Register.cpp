// The wheel of fortune.
#include "core/SystemManager.h"
#include "features/wheel/ExtraSpins.h"
#include "features/wheel/WheelOfFortuneDialog.h"
#include "framework/dialogs/DialogManager.h"

void registerWheel(SystemManager& systemManager) {
    systemManager.registerController(std::make_shared<ExtraSpins>(systemManager));
    systemManager.dialogManager()->bind<WheelOfFortuneDialog>();
}
