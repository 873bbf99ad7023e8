/*
 * Runs one timer that each touch and each newly shown screen starts again. When it runs out, the
 * controller finds out what suits the present screen, picks the next offer in turn and shows it
 * unless something would be disturbed. The timer starts again after every attempt, so a player who
 * stays away meets the offers one by one.
 */
#include "features/prompts/InactiveController.h"

#include "core/config/AppConfig.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameScreen.h"
#include "game/tutorial/TutorialController.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "services/MobileController.h"

InactiveController::InactiveController(SystemManager& systemManager) : _systemManager(systemManager) {
    ScreenManager& screens = *systemManager.screenManager();
    _listeners.push_back(screens.on(DialogConstants::SHOW_COMPLETE, [this] { restartTimer(); }));
    Stage* stage = systemManager.stage();
    _listeners.push_back(stage->on(DisplayObject::TOUCH, [this] { restartTimer(); }));
    // Going to the background and coming back both start the wait anew, with 20 and 60 seconds.
    // Time already waited is not carried over.
    _listeners.push_back(
        stage->on(Stage::DEACTIVATED, [this] { setInactiveTime(INACTIVE_SECONDS_IN_BACKGROUND); }));
    _listeners.push_back(stage->on(Stage::ACTIVATED, [this] { setInactiveTime(INACTIVE_SECONDS); }));
}

InactiveController::~InactiveController() {
    // The pending call holds a bare pointer to this object, so it must not outlive it.
    _systemManager.clock().cancel(_timer);
}

std::optional<Occasion> InactiveController::occasion() const {
    const ScreenManager& screens = *_systemManager.screenManager();
    if (!screens.currentScreen() || !screens.currentScreen()->isShown())
        return std::nullopt;
    if (screens.shows<Lobby, Home, EventLocation>())
        return Occasion::IDLE_ON_MAP;
    return screens.shows<PlayLevel>() ? std::optional(Occasion::IDLE_IN_LEVEL) : std::nullopt;
}

void InactiveController::setInactiveTime(double seconds) {
    _seconds = seconds;
    restartTimer();
}

void InactiveController::restartTimer() {
    // Cancelling first keeps a single call pending. Without it every touch would add another one,
    // and the old ones would still run out.
    _systemManager.clock().cancel(_timer);
    _timer = _systemManager.clock().call(_seconds, [this] { timeIsUp(); });
}

// One that would disturb is left out, and the next has its turn after another while.
void InactiveController::timeIsUp() {
    // The next wait is set before anything is decided, so it goes on even where nothing is due or
    // the dialog is left out.
    restartTimer();
    const ShowRequest dialog = next();
    if (dialog && !isDisturbing())
        _systemManager.dialogManager()->show(dialog);
}

bool InactiveController::isDisturbing() const {
    const DialogManager& dialogs = *_systemManager.dialogManager();
    // Any one of these is enough to keep the dialog back. Outside a social network that is always
    // so, though the timer runs on.
    return _systemManager.getController<TutorialController>()->hasAnyTutorial() ||
           _systemManager.getController<TQSwapGamePlayController>()->isBonusGame() ||
           !_systemManager.getController<MobileController>()->mobile().isInSocialNetwork() ||
           !dialogs.showedDialogTypeArray().empty() || AppConfig::isLevelDesignerMode();
}

ShowRequest InactiveController::next() {
    static constexpr TypeKey ORDER[] = {
        TypeKey::of<InviteFriends>(), TypeKey::of<LocationPromo>(), TypeKey::of<EventInvitation>(),
        TypeKey::of<FirstPurchase>(), TypeKey::of<StarterPack>(),   TypeKey::of<BuyBooster>(),
    };
    const std::optional<Occasion> now = occasion();
    if (!now)
        return {};
    std::vector<ShowRequest> available = _systemManager.getModel<Offerings>()->due(*now);
    // Each dialog is sorted by its place in ORDER. For a type that is not listed, find() gives the
    // end, so it comes after all listed ones, and the stable sort keeps such types in the order of
    // due().
    std::ranges::stable_sort(
        available, {}, [](const ShowRequest& dialog) { return std::ranges::find(ORDER, dialog.type()); });
    // Only the number is compared. If two dialogs were due and now there are three, the turns
    // begin again at the first, but another set of the same size goes on from the present turn.
    if (std::exchange(_lastCount, available.size()) != available.size())
        _turn = 0;
    // With three dialogs the turns 0, 1, 2, 3 pick the places 0, 1, 2, 0. Testing for an empty
    // list first avoids a division by zero.
    return available.empty() ? ShowRequest() : available[_turn++ % available.size()];
}
