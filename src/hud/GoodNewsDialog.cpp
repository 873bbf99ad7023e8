/*
 * Runs the two buttons of a dialog with good news: one logs in, the other tells friends and goes
 * on to whatever openNext brings. A guest who presses the second goes on without telling anybody.
 * The buttons are arranged once with the view and again whenever the social network reports that
 * it is initialized.
 */
#include "hud/GoodNewsDialog.h"

#include "framework/layouts/GUIUtil.h"
#include "framework/widgets/ZButton.h"
#include "hud/Sharing.h"
#include "services/MobileController.h"

static Mobile& phone() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile();
}

void GoodNewsDialog::assignView() {
    attach<ZButton>("ButtonEnerSocial").click([] { phone().socialLogIn("fb"); });
    attach<ZButton>("ButtonTellSocial").click([this] {
        if (!phone().isInSocialNetwork())
            return baseCloseButton_onClick();
        Sharing::whenReachable(forView([this] {
            tellFriends();
            baseCloseButton_onClick();
        }));
    });
    // Must be read before showLoginState moves the button, because a guest gets it back at this
    // drawn place.
    _tellX = part("ButtonTellSocial").x();
    keep(phone().on(SocialManager::INITIALIZED, [this] { showLoginState(); }));
    showLoginState();
}

void GoodNewsDialog::showLoginState() {
    const bool isGuest = !phone().isInSocialNetwork();
    part("ButtonEnerSocial").setVisible(isGuest);
    DisplayObject& next = part("ButtonTellSocial");
    // Without the connect button beside it, the other one moves to the middle of the sheet.
    next.setX(isGuest ? _tellX : GUIUtil::middleX(next, part("SheetTall")));
}

void GoodNewsDialog::updateTexts() {
    translate("ButtonTellSocial.txt", "next_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
}

void GoodNewsDialog::baseCloseButton_onClick() {
    hide();
    openNext();
}
