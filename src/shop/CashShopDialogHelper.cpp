/*
 * Shows a coin shop dialog and reports its end with a single HIDE_COMPLETE, for which it listens
 * before the dialog is shown.
 */
#include "shop/CashShopDialogHelper.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"

void CashShopDialogHelper::show(TypeKey coinShop) {
    DialogManager& dialogs = *_systemManager.dialogManager();
    _hideListener = dialogs.on(DialogConstants::HIDE_COMPLETE, [this](Dialog* dialog) {
        const TypeKey type = dialog->request().type();
        // Other dialogs may close meanwhile; they leave the listener in place.
        if (type != _shown && type != TypeKey::of<ConnectionError>())
            return;
        _hideListener.stop();
        dispatch(HIDE_COMPLETE);
    });
    _shown = coinShop;
    dialogs.show(ShowRequest(coinShop));
}

void CashShopDialogHelper::hide() {
    _systemManager.dialogManager()->hide(_shown);
}
