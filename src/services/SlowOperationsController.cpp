#include "services/SlowOperationsController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "player/DialogRequests.h"
#include "services/BackKey.h"
#include "services/Mobile.h"
#include "services/OperationInspectors.h"

#include <algorithm>

namespace {

template <class... Screens> bool isOnScreen(const SystemManager& systemManager) {
    const Screen* screen =
        systemManager.screenManager() ? systemManager.screenManager()->currentScreen() : nullptr;
    return screen && screen->isShown() && ((screen->request().type() == TypeKey::of<Screens>()) || ...);
}

// These follow each other closely, and the spinner would flicker between them.
bool isSpinnerKept(const SystemManager& systemManager, const std::string& method) {
    constexpr std::string_view OF_WHEEL[] = {"resource/getchests", "wheel-fortune/takeprize",
                                             "wheel-fortune/getwheelstatus", "wheel-fortune/rollwheel",
                                             "mobile-sync/online"};
    if (method == "auth")
        return isOnScreen<Start>(systemManager);
    return std::ranges::count(OF_WHEEL, method) > 0 &&
           systemManager.dialogManager()->checkShowing<WheelOfFortune>();
}

}

SlowOperationsController::SlowOperationsController(SystemManager& systemManager, Mobile& mobile)
    : _systemManager(systemManager),
      _mobile(mobile) {
    InternetConnectionManager* waits = systemManager.internetConnectionManager();
    if (!waits)
        return; // a test of rules, without any picture
    waits->setInspector(WaitAction::SOCIALCONNECT,
                        std::make_shared<SocialConnectOperationInspector>(systemManager, mobile));
    waits->setInspector(WaitAction::REQUEST,
                        std::make_shared<SocialRequestOperationInspector>(systemManager, mobile));

    _listeners.push_back(mobile.on(Mobile::SOCIAL_CONNECT_BEGIN, [this] { waitForLogin(); }));
    _listeners.push_back(mobile.on(Mobile::MOBILE_AUTHORIZED, [this] { _loginHolds.clear(); }));
    _listeners.push_back(mobile.on(Mobile::LOGIN_REFUSED, [this] { loginRefused(); }));
    _listeners.push_back(mobile.social().on(Social::REQUEST_BEGIN, [this] { waitForRequest(); }));
    GameServerQueue& queue = mobile.gameServerManager().queue();
    _listeners.push_back(
        queue.on(GameServerQueue::LONG_WAIT, [this](const std::string& method) { longWaitBegan(method); }));
    _listeners.push_back(queue.on(GameServerQueue::LONG_WAIT_END,
                                  [this](const std::string& method) { longWaitEnded(method); }));
}

void SlowOperationsController::tryConnectionShowFailDialogOrCallback(const std::function<void()>& callback) {
    _systemManager.internetConnectionManager()->check(
        [this] { _systemManager.dialogManager()->showConnectionErrorDialogServer(); }, callback);
}

// ---- Waits with a time limit

void SlowOperationsController::wait(WaitAction action, std::function<void(WaitStatus)> ended,
                                    std::function<void()> terminate) {
    InternetConnectionManager* waits = _systemManager.internetConnectionManager();
    if (!waits)
        return;
    if (const auto refused = waits->refusal(action))
        return ended(*refused);
    _waits.erase(action);
    // It may have ended before its listener can be kept, and must not hear the next wait's end then.
    auto once = [ended = std::move(ended), isOver = false](WaitStatus status) mutable {
        if (!std::exchange(isOver, true))
            ended(status);
    };
    _waits[action] = waits->wait(action, std::move(once), std::move(terminate));
}

void SlowOperationsController::waitForLogin() {
    wait(
        WaitAction::SOCIALCONNECT,
        [this](WaitStatus status) {
            if (status == WaitStatus::DONE)
                waitForAccount();
            else
                _systemManager.dialogManager()->showConnectionErrorDialogFacebook();
        },
        [this] { _mobile.socialManager().giveUp(); });
}

// The network has said yes, and the game server has still to tell what the account has. Whatever the guest
// did now would be done with the account's coins, so the game stands still.
void SlowOperationsController::waitForAccount() {
    constexpr const char* WHO = "login";
    _loginHolds = {_systemManager.spinnerManager()->showUntilLetGo(WHO),
                   _systemManager.dialogManager()->holdBack(WHO)};
    if (auto* backKey = _systemManager.getController<BackKey>())
        _loginHolds.push_back(backKey->hold(WHO));
}

// The login of the last run may be refused before there is a screen to say so on.
void SlowOperationsController::loginRefused() {
    _loginHolds.clear();
    ScreenManager& screens = *_systemManager.screenManager();
    if (screens.currentScreen())
        return _systemManager.dialogManager()->showConnectionErrorDialogFacebook();
    _firstScreenListener = screens.on(DialogConstants::SHOW_COMPLETE, [this] {
        _firstScreenListener.stop();
        _systemManager.dialogManager()->showConnectionErrorDialogFacebook();
    });
}

void SlowOperationsController::waitForRequest() {
    wait(
        WaitAction::REQUEST,
        [this](WaitStatus status) {
            if (status == WaitStatus::TIMEOUT || status == WaitStatus::DISCONNECT) {
                _mobile.social().stopWaiting();
                _systemManager.dialogManager()->showConnectionErrorDialogServer();
            } else if (_mobile.social().isApiInProcess()) {
                waitForRequest(); // another one is still under way
            }
        },
        [] {});
}

void SlowOperationsController::waitForInappPurchse() {
    wait(
        WaitAction::INAPP_PURCHSE,
        [this](WaitStatus status) {
            if (status != WaitStatus::DONE)
                _systemManager.dialogManager()->showConnectionErrorDialogServer();
        },
        [] {});
}

bool SlowOperationsController::waitRealPurchse(std::function<void()> terminate) {
    const auto isOver = std::make_shared<bool>(false);
    auto ended = [this, isOver](WaitStatus status) {
        *isOver = true;
        DialogManager& dialogs = *_systemManager.dialogManager();
        if (status == WaitStatus::CANCELED)
            Log::log(LOG, this, "the player has cancelled the purchase");
        else if (status == WaitStatus::IN_PROCESS)
            dialogs.showConnectionErrorDialogClinetPurchase();
        else if (status == WaitStatus::CHECKING_TIMEOUT)
            dialogs.showConnectionErrorDialogServerPurchse();
        else if (status != WaitStatus::DONE)
            dialogs.showConnectionErrorDialogServer();
    };
    wait(WaitAction::HARD_PURCHSE, std::move(ended), std::move(terminate));
    return !*isOver;
}

// ---- A game server that takes long

// Whoever presses a button while the game asks by itself waits for that, too.
void SlowOperationsController::longWaitBegan(const std::string& method) {
    _idleListener.stop();
    if (isAnswerAwaited())
        return showLongWait(method);
    _idleListener = _systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this, method] {
        if (!_longWaitSpinner && isAnswerAwaited())
            showLongWait(method);
    });
}

// An open game asks again what others have done, for letters, for the chests of the map and for the scores of
// a level that is offered. The player goes on meanwhile.
bool SlowOperationsController::isAnswerAwaited() const {
    GameServerManager& server = _mobile.gameServerManager();
    DialogManager& dialogs = *_systemManager.dialogManager();
    return std::ranges::any_of(server.queue().methods(), [&](const std::string& method) {
        if (method == "mail/get")
            return dialogs.checkShowing<Mail>() || dialogs.checkShowing<EventMail>();
        return method != "level/gettop" && method != "resource/getchests" &&
               (method != "auth" || !server.isRefreshing());
    });
}

// Nothing interrupts a level, and a guest waits for no server.
void SlowOperationsController::showLongWait(const std::string& method) {
    if (!_mobile.gameServerManager().isGuest() &&
        isOnScreen<Start, Lobby, Home, EventLocation>(_systemManager))
        _longWaitSpinner = _systemManager.spinnerManager()->showInternetLoading(method);
}

void SlowOperationsController::longWaitEnded(const std::string& method) {
    _idleListener.stop();
    if (!isSpinnerKept(_systemManager, method))
        return _longWaitSpinner.reset();
    _idleListener = _systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] {
        if (_mobile.gameServerManager().queue().isBusy())
            return;
        _longWaitSpinner.reset();
        _idleListener.stop();
    });
}
