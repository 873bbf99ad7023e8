// The first screen, and the offer to log in.
#include "core/SystemManager.h"
#include "features/start/FbConnectDialog.h"
#include "features/start/StartScreen.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"

void registerStart(SystemManager& systemManager) {
    systemManager.screenManager()->bind<StartScreen>();
    systemManager.dialogManager()->bind<FbConnectDialog>();
}
