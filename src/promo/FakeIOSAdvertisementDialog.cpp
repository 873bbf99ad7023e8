/*
 * Shows a banner that leads to another place, and hides again by the exit button, after 25 seconds
 * or when a screen has loaded, whichever comes first.
 */
#include "promo/FakeIOSAdvertisementDialog.h"

#include "core/AppConfig.h"
#include "core/InternetConnectionManager.h"
#include "framework/DialogManager.h"
#include "framework/ScreenManager.h"
#include "framework/ZButton.h"
#include "promo/Promotion.h"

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
    // The base class places the dialog first; then only its vertical position is overridden.
    DialogFor::centerDialog();
    viewObject()->setY(0);
}

void FakeIOSAdvertisementDialog::follow() {
    // The link opens and the dialog hides only after the connection check succeeds. Otherwise an
    // error dialog is shown and this one stays.
    internetManager()->check([] { dialogManager()->showConnectionErrorDialogServer(); },
                             [this] {
                                 Promotion::open(AppConfig::text({"fakeADVGameLink", "zf"}));
                                 hide();
                             });
}
