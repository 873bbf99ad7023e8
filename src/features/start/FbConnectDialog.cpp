/*
 * Starts a Facebook login from its button and closes once the social manager reports a network.
 */
#include "features/start/FbConnectDialog.h"

#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "hud/dialogs/SystemDialogs.h"
#include "services/CurrentMobile.h"

void FbConnectDialog::assignView() {
    Mobile& mobile = ::mobile();
    attach<ZButton>("ButtonEnerSocial").click([&mobile] {
        if (!InternetChecker::isInternetAvailable())
            dialogManager()->show(Disconnected{});
        mobile.socialLogIn("fb");
    });
    // Shared by three events that may follow one another, so isHiding() keeps a second one from
    // hiding the dialog again. The event is just a cue to look: even after NOT_INITIALIZED, the
    // social manager's state decides.
    auto hideWhenConnected = [this, &mobile] {
        if (!mobile.socialManager().isNoSocialNetwork() && !isHiding())
            hide();
    };
    keep(mobile.on(Mobile::MOBILE_AUTHORIZED, hideWhenConnected));
    keep(mobile.on(SocialManager::INITIALIZED, hideWhenConnected));
    keep(mobile.on(SocialManager::NOT_INITIALIZED, hideWhenConnected));
}

void FbConnectDialog::updateTexts() {
    translate("tfTitle", "connect_fb_1");
    translate("txt1", "connect_fb_2");
    translate("txt2", "connect_fb_3");
    translate("txt3", "connect_fb_4");
    translate("txt4", "connect_fb_5");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
}
