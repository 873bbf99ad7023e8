/*
 * Gives both buttons one handler, which looks at the login state at the moment of the click. A
 * guest is sent to log in and the dialog stays open; others tell their friends and go on.
 * placeParts shows one button or the other, and runs again when the social network is initialized.
 */
#include "hud/dialogs/GoodNewsDialog.h"

#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"
#include "hud/friends/Sharing.h"
#include "services/CurrentMobile.h"

void GoodNewsDialog::assignView() {
    for (const char* name : {"ButtonEnerSocial", "ButtonTellSocial"})
        attach<ZButton>(name).click([this] { tellOrConnect(); });
    keep(mobile().on(SocialManager::INITIALIZED, [this] { placeParts(); }));
}

void GoodNewsDialog::tellOrConnect() {
    if (!mobile().isInSocialNetwork()) {
        mobile().socialLogIn("fb");
        return;
    }
    Sharing::whenReachable(forShowing([this] {
        tellFriends();
        spinnerManager()->hide(); // only a dialog that follows has to wait for the post
        // The qualified name skips an override in a derived class, so going on after the post
        // means just hide and openNext.
        GoodNewsDialog::baseCloseButton_onClick();
    }));
}

// A guest logs in where others tell their friends.
void GoodNewsDialog::placeParts() {
    Dialog::placeParts();
    const bool isGuest = !mobile().isInSocialNetwork();
    part("ButtonEnerSocial").setVisible(isGuest);
    part("ButtonTellSocial").setVisible(!isGuest);
}

void GoodNewsDialog::updateTexts() {
    translate("ButtonTellSocial.txt", "next_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
}

void GoodNewsDialog::baseCloseButton_onClick() {
    hide(true);
    openNext();
}
