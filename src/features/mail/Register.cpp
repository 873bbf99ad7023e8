// The player's letters.
#include "core/SystemManager.h"
#include "features/mail/MailDialog.h"
#include "features/mail/UpdatedMailDialog.h"
#include "framework/dialogs/DialogManager.h"

// Makes both letter boxes known to the dialog manager, which the system manager must already hold
// by then.
void registerMail(SystemManager& systemManager) {
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<UpdatedMailDialog>();
    dialogs.bind<MailDialog>();
}
