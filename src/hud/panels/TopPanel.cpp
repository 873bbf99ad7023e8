/*
 * Fills the top bar and keeps its mail and chest buttons in step with their models. assignView
 * subscribes showMail and showChest to the changes, then calls both once so that the first state
 * is right without an event. Each handler reads its model afresh and copes with a missing one by
 * hiding its button. kernButtons stands apart from this: a screen calls it from its own layout, as
 * the gaps depend on the window.
 */
#include "hud/panels/TopPanel.h"

#include "framework/audio/AudioManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "hud/panels/CoinsPanel.h"
#include "hud/panels/LifePanel.h"
#include "hud/panels/MapInterfaces.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "services/CurrentMobile.h"
#include "social/MailModel.h"

namespace {

// The mail's button and the chest's keep the standard sound, and click as well when they go down.
class TopPanelButton : public ZButton {
    void changeState(int next) override {
        // Compared before the base class gets the new state, so a repeated STATE_DOWN makes no
        // second click.
        if (next == STATE_DOWN && state() != STATE_DOWN)
            audioManager()->playSound("click");
        ZButton::changeState(next);
    }
};

}

void TopPanel::assignView() {
    attach<CoinsPanel>("PanelCoins");
    attach<LifePanel>("PanelLifes");
    attach<TopPanelButton>("BtnMailInPanel").click([] {
        if (screenManager()->shows<Lobby, Home, EventLocation>())
            dialogManager()->show(Mail{});
    });
    attach<TopPanelButton>("BtnChest").click([this] { openChest(); });

    if (auto* mail = getModel<MailModel>())
        keep(mail->on(MailModel::UPDATE_MAIL_DATA, [this] { showMail(); }));
    if (auto* chests = getModel<ITreasureChestModel>())
        keep(chests->on(ITreasureChestModel::UPDATE_TREASURE_CHEST_DATA, [this] { showChest(); }));
    // Login and connection decide about the button too, so news from the model alone would leave
    // it out of date.
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { showMail(); }));
    keep(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, [this] { showMail(); }));
    showMail();
    showChest();
}

// Letters come from friends, so a guest has none.
void TopPanel::showMail() {
    const auto* mail = getModel<MailModel>();
    const SocialManager& social = mobile().socialManager();
    part("BtnMailInPanel")
        .setVisible(mail && mail->hasMail() && !social.isNoSocialNetwork() && !social.isSocOffline());
    if (mail)
        text("BtnMailInPanel.MailCounter.tfCount").setText(std::to_string(mail->mailCount()));
}

void TopPanel::showChest() {
    const auto* chests = getModel<ITreasureChestModel>();
    part("BtnChest").setVisible(chests && chests->getFirstPreparedChest() > 0);
}

// The map goes to the chest first, where it shows another location.
void TopPanel::openChest() {
    auto* chests = getModel<ITreasureChestModel>();
    auto* map = getController<IMapController>();
    // Chests count locations from 1 and the map from 0: chest 3 belongs to location 2, and 0 means
    // that no chest is ready.
    const int location = chests ? chests->getFirstPreparedChest() : 0;
    if (location == 0 || !map || !screenManager()->shows<Lobby>())
        return;
    if (map->currentLocationId() == location - 1)
        chests->dispatch(ITreasureChestModel::OPEN_CHEST_FROM_TOPMENU, location);
    else
        map->showLocationSafely(location - 1, true);
}

float TopPanel::screenScale() {
    constexpr float MOST_GROWTH = 1.4f;
    const ResizeManager& screen = *resizeManager();
    const float scale = screen.isPortraitOrientation() ? screen.appScaleY() : screen.appScaleX();
    // With appScale 1, a longer side of 1.2 gives 1.2, but one of 1.6 is held at 1.4.
    return std::min(scale, MOST_GROWTH * screen.appScale());
}

void TopPanel::kernButtons() {
    constexpr const char* NAMES[] = {"PanelCoins", "PanelLifes", "BtnMailInPanel", "BtnChest"};
    const Rect screen = resizeManager()->screenIn(*viewObject());
    const float margin = -screen.x; // the same is left at the right
    float free = screen.right() - margin;
    for (const char* name : NAMES)
        free -= part(name).width();
    // Four parts have three gaps. With 300 units free, each gap is trunc(300 / 3 - 1) = 99, so
    // rounding can't push the last button over the margin.
    const float gap = std::trunc(free / (std::size(NAMES) - 1) - 1);
    float x = 0;
    for (const char* name : NAMES) {
        part(name).setX(x);
        x += part(name).width() + gap;
    }
}
