#include "features/wheel/Register.h"

#include "core/SystemManager.h"
#include "features/wheel/WheelOfFortuneDialog.h"
#include "framework/dialogs/DialogManager.h"

void registerWheel(SystemManager& systemManager) {
    systemManager.dialogManager()->bind<WheelOfFortuneDialog>();
}
