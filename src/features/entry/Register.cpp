// The dialogs that open a level.
#include "core/SystemManager.h"
#include "features/entry/EnterToPointDialog.h"
#include "features/entry/EnterToPointEpochDialog.h"
#include "framework/dialogs/DialogManager.h"

// Binds both level entry dialogs to the DialogManager, which the SystemManager must already have
// when this is called.
void registerEntry(SystemManager& systemManager) {
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<EnterToPointDialog>();
    dialogs.bind<EnterToPointEpochDialog>();
}
