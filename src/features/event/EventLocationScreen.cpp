#include "features/event/EventLocationScreen.h"

#include "features/event/EventLocationController.h"
#include "features/event/EventMapLocationBased.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "platform/text/Text.h"
#include "services/CurrentMobile.h"

std::shared_ptr<MapLocationBased> EventLocationScreen::createMapComponent() {
    return makeComponent<EventMapLocationBased>();
}

void EventLocationScreen::beginShowing() {
    MapScreen::beginShowing();
    keepForShowing(getController<EventLocationController>()->on(
        EventLocationController::AVAILABLE_STATUS_CHANGE, [this] { tryToExitFromLocationIfExpired(); }));
    // A win that the server has heard of only now may bring a reward.
    keepForShowing(
        mobile().gameServerManager().on(GameServerManager::SYNCHRONIZED, [this] { offerReward(); }));
}

void EventLocationScreen::assignView() {
    MapScreen::assignView();
    for (const char* ofTheLands : {"MapRightPanel", "BtnLeft", "BtnRight", "SettingsButtons.BtnAddFriend"})
        part(ofTheLands).setVisible(false);
    attach<ZButton>("BtnInfo").click([] { dialogManager()->show(EventInformation{}); });
    attach<ZButton>("BtnClose_NY").click([] { screenManager()->show(Lobby{}); });

    auto& event = *getController<EventLocationController>();
    keep(event.on(EventLocationController::TIME_CHANGE, [this] { showTime(); }));
    keep(event.on(EventLocationController::PHASE_CHANGED, [this] { updateTexts(); }));
    // A login hides its own button, and the information button closes the gap.
    constexpr int AFTER_THE_BUTTONS = -1;
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { placeParts(); }, AFTER_THE_BUTTONS));
}

void EventLocationScreen::updateTexts() {
    if (getModel<EventLocationModel>()->isAvailable())
        translate("txt", getController<EventLocationController>()->getLocationDescriptionKey());
    else
        text("txt").setText(""); // this map is about to be left
    showTime();
}

void EventLocationScreen::showTime() {
    text("TimerTest.tfTimer").setText(getController<EventLocationController>()->getTimeLeft());
}

// The information button stands beside the corner's buttons, and the close button beside the home button.
void EventLocationScreen::placeParts() {
    MapScreen::placeParts();
    if (!viewObject())
        return;
    const DisplayObject& home = part("BtnHome");
    const char* last =
        part("SettingsButtons.BtnFb").visible() ? "SettingsButtons.BtnFb" : "SettingsButtons.BtnGoogle";
    part("BtnInfo").setPosition({part(last).bounds(viewObject().get()).right() + margin(), home.y()});
    part("BtnClose_NY").setPosition({home.x() - margin() - part("BtnClose_NY").width(), home.y()});
    for (const char* name : {"TitleBg", "txt", "TimerTest"})
        part(name).setX((window().x - part(name).width()) / 2);
}

// After a win the map looks for a reward by itself. One that was not taken then is still there.
void EventLocationScreen::onShowComplete() {
    MapScreen::onShowComplete();
    const bool isAfterWin = screenManager()->previousScreenType() == TypeKey::of<PlayLevel>() &&
                            getController<GameController>()->isLastLevelWon();
    if (!hasComeIn() && !isAfterWin)
        offerReward();
}

// Whoever has no event sees this map until it is left, a moment later.
void EventLocationScreen::playerChanged() {
    if (getModel<EventLocationModel>()->isAvailable())
        MapScreen::playerChanged();
}

void EventLocationScreen::offerReward() {
    auto& event = *getController<EventLocationController>();
    if (!event.showAwardDialog(event.levelWithReward()))
        tryToExitFromLocationIfExpired();
}

void EventLocationScreen::tryToExitFromLocationIfExpired() {
    if (!getModel<EventLocationModel>()->isAvailable())
        dialogManager()->whenNothingIsOpen(forShowing([] { screenManager()->show(Lobby{}); }));
}
