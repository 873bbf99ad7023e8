/*
 * Guards one wait at a time: inspect subscribes to the events that can end it, shows the spinner
 * and starts the clock. An event or the clock then leads to endInspect. That clears the timer, the
 * callback and the listeners before it dispatches RESULT, so whoever hears it may begin the next
 * wait at once.
 */
#include "services/SlowOperation.h"

#include "core/InternetChecker.h"
#include "core/SystemManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/display/Stage.h"
#include "services/Mobile.h"

SlowOperation::~SlowOperation() {
    _systemManager.clock().cancel(_timer);
}

void SlowOperation::inspect(std::function<void()> terminate) {
    _terminate = std::move(terminate);
    _listeners = listen();
    _spinner = _systemManager.spinnerManager()->showInternetLoading("slow operation");
    startTime();
}

void SlowOperation::startTime() {
    constexpr double LONGEST_SECONDS = 20;
    // A second start replaces the running call, so the full 20 seconds count from now.
    _systemManager.clock().cancel(_timer);
    _timer = _systemManager.clock().call(LONGEST_SECONDS, [this] { timeIsUp(); });
}

void SlowOperation::timeIsUp() {
    _timer = 0;
    Stage* stage = _systemManager.stage();
    if (_terminate && stage && !stage->active())
        return startTime(); // the player is still busy with the other program
    // Taken out first because endInspect empties _terminate. It runs last, when the listeners are
    // gone, so an event that it sets off cannot end the wait twice.
    auto terminate = std::move(_terminate);
    endInspect(WaitStatus::TIMEOUT);
    if (terminate)
        terminate();
}

void SlowOperation::endInspect(WaitStatus status, bool keepsSpinner) {
    _systemManager.clock().cancel(std::exchange(_timer, 0));
    _terminate = nullptr;
    auto ended = std::exchange(_listeners, {}); // one of them may be running
    if (!keepsSpinner)
        _spinner.reset();
    // Without internet a TIMEOUT or an ERROR is told as DISCONNECT; DONE stays as it is.
    if (status != WaitStatus::DONE && !InternetChecker::isInternetAvailable())
        status = WaitStatus::DISCONNECT;
    dispatch(RESULT, status);
}

std::vector<Listener> SocialConnection::listen() {
    std::vector<Listener> listeners;
    listeners.push_back(
        _mobile.on(SocialManager::INITIALIZED, [this] { endInspect(WaitStatus::DONE, true); }));
    listeners.push_back(
        _mobile.on(SocialManager::NOT_INITIALIZED, [this] { endInspect(WaitStatus::ERROR); }));
    listeners.push_back(_mobile.on(Mobile::SOCIAL_CONNECT_ERROR, [this] { endInspect(WaitStatus::ERROR); }));
    return listeners;
}
