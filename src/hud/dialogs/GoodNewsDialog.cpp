#include "hud/dialogs/GoodNewsDialog.h"

#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/Placement.h"
#include "framework/widgets/ZButton.h"
#include "hud/friends/Sharing.h"
#include "services/MobileController.h"

static Mobile& phone() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile();
}

void GoodNewsDialog::assignView() {
    for (const std::string name : {"ButtonEnerSocial", "ButtonTellSocial"}) {
        attach<ZButton>(name).click([this] { tellOrConnect(); });
        if (hasPart(name + ".BtnVKSocial"))
            part(name + ".BtnVKSocial").setVisible(false);
    }
    _tellX = part("ButtonTellSocial").x();
    keep(phone().on(SocialManager::INITIALIZED, [this] { showLoginState(); }));
    showLoginState();
}

void GoodNewsDialog::tellOrConnect() {
    if (!phone().isInSocialNetwork()) {
        phone().socialLogIn("fb");
        return;
    }
    Sharing::whenReachable(forShowing([this] {
        tellFriends();
        spinnerManager()->hide(); // the post goes out behind whatever is shown next
        GoodNewsDialog::baseCloseButton_onClick();
    }));
}

void GoodNewsDialog::showLoginState() {
    const bool isGuest = !phone().isInSocialNetwork();
    part("ButtonEnerSocial").setVisible(isGuest);
    DisplayObject& next = part("ButtonTellSocial");
    next.setX(isGuest ? _tellX : Placement::middleX(next, part("SheetTall")));
}

void GoodNewsDialog::updateTexts() {
    translate("ButtonTellSocial.txt", "next_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
}

void GoodNewsDialog::baseCloseButton_onClick() {
    hide(true);
    openNext();
}
