/*
 * Waits for a map to be shown, then opens the presents that are due and after them the letters.
 * The lobby and the event map each have their own dialog for letters and their own flag, so each
 * can show them once.
 */
#include "features/prompts/MapGreetings.h"

#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

MapGreetings::MapGreetings(SystemManager& systemManager) : _systemManager(systemManager) {
    constexpr int LAST = -2; // the priority that lets a won level and a greeting open their dialogs first
    _mapListener = systemManager.screenManager()->on(
        DialogConstants::SHOW_COMPLETE,
        [this](const Dialog* screen) {
            if (!screen->hasComeIn() && _systemManager.screenManager()->shows<Lobby, EventLocation>())
                greet(screen->request().type());
        },
        LAST);
}

void MapGreetings::greet(TypeKey map) {
    // Offline, the flags are not reached, so the letters can still come on a later map.
    if (!InternetChecker::isInternetAvailable())
        return;
    showPresents();
    if (map == TypeKey::of<Lobby>())
        showMail(Mail{}, _hasShownMail);
    else
        showMail(EventMail{}, _hasShownEventMail);
}

void MapGreetings::showPresents() {
    // A player at level 7 gets nothing yet, and presents begin at level 8.
    if (_systemManager.getController<PlayerController>()->mePlayerModel().level() <= REWARD_AFTER_LEVEL)
        return;
    DialogManager& dialogs = *_systemManager.dialogManager();
    for (const ShowRequest& present : _systemManager.getModel<Offerings>()->due(Occasion::EVERY_MAP))
        if (!dialogs.checkShowing(present.type()))
            dialogs.show(present);
}

void MapGreetings::showMail(const ShowRequest& dialog, bool& wasShown) {
    const auto* mail = _systemManager.getModel<MailModel>();
    const SocialManager& social = _systemManager.getController<MobileController>()->mobile().socialManager();
    // The flag is set by the last condition, so it is used up only when the dialog really opens.
    // Placed earlier, a map without letters would spend it, and letters that came later would not
    // be shown.
    if (mail && mail->hasMail() && !social.isNoSocialNetwork() && !social.isSocOffline() &&
        !std::exchange(wasShown, true))
        _systemManager.dialogManager()->show(dialog);
}
