/*
 * Shows a banner at the top of the screen that leads to a link from the game's configuration. It
 * goes away by its exit button, after 25 seconds, when a screen has finished loading, or once the
 * link was opened.
 */
#include "features/promo/FakeIOSAdvertisementDialog.h"

#include "core/AppConfig.h"
#include "core/InternetConnectionManager.h"
#include "features/promo/Promotion.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"

void FakeIOSAdvertisementDialog::assignView() {
    constexpr double SECONDS = 25;
    attach<ZButton>("ImageFakeBanner").click([this] { follow(); });
    attach<ZButton>("BtnExitFake").click([this] { hide(); });
    clock().call(SECONDS, forView([this] { hide(); }));
    keep(screenManager()->on(DialogConstants::LOAD_COMPLETE, [this] { hide(true); }));
}

void FakeIOSAdvertisementDialog::updateTexts() {
    translate("ImageFakeBanner.txt", "win_redirect_other_games");
}

void FakeIOSAdvertisementDialog::centerDialog() {
    DialogFor::centerDialog();
    // Has to follow the base class's centring, which would otherwise set the height again; only
    // the horizontal place is kept from it.
    viewObject()->setY(0);
}

void FakeIOSAdvertisementDialog::follow() {
    // Without a connection the error dialog is shown and the banner stays, so the player can try
    // again.
    internetManager()->check([] { dialogManager()->showConnectionErrorDialogServer(); },
                             [this] {
                                 Promotion::open(AppConfig::text({"fakeADVGameLink", "zf"}));
                                 hide();
                             });
}
