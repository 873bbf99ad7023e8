#include "hud/panels/CornerButtons.h"

#include "framework/dialogs/DialogManager.h"
#include "hud/dialogs/SystemDialogs.h"
#include "hud/panels/SettingsPanel.h"
#include "services/CurrentMobile.h"

void CornerButtons::assignView() {
    const auto settings = makeComponent<SettingsPanel>([] { dialogManager()->show(ExitGame{}); });
    attach(settings).setViewObject(getViewChildByPath("PanelSettings"));
    settings->opensWith(attach<ZButton>("BtnSettings"));
    attach<GooglePanel>("PanelGoogle").opensWith(attach<ZButton>("BtnGoogle"));

    // A phone without a network of players has neither trophies nor presents behind the star.
    Mobile& mobile = ::mobile();
    part("BtnGoogle").setVisible(mobile.gameService().supported());
    const SocialManager& social = mobile.socialManager();
    attach<ZButton>("BtnFb").click([&mobile] { mobile.socialLogIn("fb"); });
    part("BtnFb").setVisible(social.isNoSocialNetwork() && !social.isSocOfflineAndNoInitializing());
    keep(mobile.on(Mobile::MOBILE_AUTHORIZED,
                   [this, &social] { part("BtnFb").setVisible(social.isNoSocialNetwork()); }));
}

// A star that isn't there leaves no gap.
void CornerButtons::placeParts() {
    if (!part("BtnGoogle").visible())
        part("BtnFb").setX(part("BtnGoogle").x());
}
