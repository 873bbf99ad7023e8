#include "features/event/EventLocationScreen.h"

#include "core/ObjectUtil.h"
#include "features/event/EventLocationController.h"
#include "features/event/EventMap.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "platform/text/Text.h"

#include <nlohmann/json.hpp>

void EventLocationScreen::assignView() {
    MapScreen::assignView();
    for (const char* name : {"EventTitle", "BtnInfo", "BtnClose_NY"})
        part(name).setVisible(true);
    for (const char* name : {"BtnFb", "BtnAddFriend", "BtnGoogle", "PanelGoogle"}) // those of the great map
        part(std::string("SettingsButtons.") + name).setVisible(false);
    attach<ZButton>("BtnInfo").click([] { dialogManager()->show(EventInformation{}); });
    attach<ZButton>("BtnClose_NY").click([] { screenManager()->show(Lobby{}); });

    auto& event = *getController<EventLocationController>();
    keep(event.on(EventLocationController::TIME_CHANGE, [this] { showTime(); }));
    keep(event.on(EventLocationController::PHASE_CHANGED, [this] { showPhase(); }));
    keep(event.on(EventLocationController::AVAILABLE_STATUS_CHANGE, [this] { leaveWhenOver(); }));
    keep(dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { leaveWhenOver(); }));
    keep(getController<GameController>()->on(GameController::UPDATE_MAP,
                                             [this](const Json& answer) { levelWon(answer); }));
    showPhase();
}

void EventLocationScreen::showPhase() {
    updateTexts();
    showLocation(makeComponent<EventMap>());
}

void EventLocationScreen::updateTexts() {
    const std::string phase = getController<EventLocationController>()->getLocationUniqueKeyId();
    translate("EventTitle.txt", std::string("challenge_descr") + phase);
    showTime();
}

void EventLocationScreen::showTime() {
    text("EventTitle.tfTimer").setText(getController<EventLocationController>()->getTimeLeft());
}

void EventLocationScreen::centerDialog() {
    constexpr float BUTTON = 150, MARGIN = 28;
    MapScreen::centerDialog();
    keepLeft("BtnInfo", MARGIN + BUTTON);
    keepRight("BtnClose_NY", part("BtnHome").visible() ? MARGIN + BUTTON : MARGIN);
}

// After a win there is a feast first, and perhaps a reward.
void EventLocationScreen::onShowComplete() {
    MapScreen::onShowComplete();
    if (screenManager()->previousScreenType() != TypeKey::of<PlayLevel>() ||
        !getController<GameController>()->isLastLevelWon())
        leaveWhenOver();
}

void EventLocationScreen::levelWon(const Json& answer) {
    const Json& levels = ObjectUtil::getValueByKeys(answer, {"user_level"});
    if (levels.is_array() && !levels.empty())
        getController<EventLocationController>()->showAwardDialog(ObjectUtil::integer(levels[0], "level"));
    goOn();
}

// Never from under the player's hands: what is open ends first.
void EventLocationScreen::leaveWhenOver() {
    constexpr double SOON = 0.5;
    if (getModel<EventLocationModel>()->isAvailable() || dialogManager()->currentDialog())
        return;
    if (spinnerManager()->isShowing())
        clock().call(SOON, forView([this] { leaveWhenOver(); }));
    else if (screenManager()->shows<EventLocation>())
        screenManager()->show(Lobby{});
}
