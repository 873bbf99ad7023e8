/*
 * Creates the view only when the products are loaded without an error. Otherwise callShowStart
 * finds no view, asks for the products again, hides the dialog and lets tellNoStore explain.
 */
#include "hud/dialogs/StoreDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "shop/ShopController.h"

bool StoreDialog::checkCreateView() {
    const BillingService& store = getController<ShopController>()->billing();
    if (!store.areProductsLoaded() || store.isProductsError())
        return false;
    // The store has answered, so an earlier connection error no longer holds.
    dialogManager()->hide<ConnectionError>();
    return Dialog::checkCreateView();
}

void StoreDialog::callShowStart() {
    if (viewObject())
        return Dialog::callShowStart();
    getController<ShopController>()->billing().loadProducts(); // for the next time
    hide(true);
    tellNoStore();
}

void StoreDialog::tellNoStore() {
    dialogManager()->showConnectionErrorDialogClinetPurchase();
}
