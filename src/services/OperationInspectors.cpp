/*
 * Watches a slow operation until an event or the clock ends it. inspect() starts the time, lets
 * the subclass listen and shows a spinner; endInspect() undoes all of that and dispatches one
 * RESULT. The subclasses only decide which events end the wait, and with which status.
 */
#include "services/OperationInspectors.h"

#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/display/Stage.h"
#include "services/Mobile.h"

BaseOperationInspector::~BaseOperationInspector() {
    // The timer's call holds `this`, so it must not outlive the inspector.
    _systemManager.clock().cancel(_timer);
}

void BaseOperationInspector::inspect(std::function<void()> terminate) {
    _terminate = std::move(terminate);
    _listeners.clear();
    // The time starts before listen(), which may end the operation at once. endInspect() then sets
    // _timer to 0, and no spinner appears for something already over.
    startTime();
    listen();
    SpinnerManager* spinners = _systemManager.spinnerManager();
    if (_timer != 0 && spinners && !_mobile.socialManager().isSocOffline())
        _spinner = spinners->showInternetLoading("slow operation");
}

void BaseOperationInspector::startTime() {
    constexpr double LONGEST_SECONDS = 20;
    _systemManager.clock().cancel(_timer);
    _timer = _systemManager.clock().call(LONGEST_SECONDS, [this] { timeIsUp(); });
}

void BaseOperationInspector::timeIsUp() {
    _timer = 0;
    const Stage* stage = _systemManager.stage();
    if (_terminate && ((stage && !stage->active()) || _mobile.socialManager().isPageShown()))
        return startTime(); // the player is still busy with the other program or with a web page
    // Taken out first, because endInspect() clears it. It is called last, after RESULT has been
    // told.
    const auto terminate = std::move(_terminate);
    endInspect(statusWhenLate());
    if (terminate)
        terminate();
}

void BaseOperationInspector::endInspect(WaitStatus status) {
    // Everything of this run is cleared before RESULT, so that a listener may call inspect()
    // again.
    _systemManager.clock().cancel(std::exchange(_timer, 0));
    _terminate = nullptr;
    _listeners.clear();
    const Hold spinner = std::move(_spinner); // whoever hears the result can take it over without a flicker
    // Without internet a timeout or an error is told as a lost connection; a success stays one.
    if (status != WaitStatus::DONE && !InternetChecker::isInternetAvailable())
        status = WaitStatus::DISCONNECT;
    dispatch(RESULT, status);
}

void SocialConnectOperationInspector::listen() {
    endOn(_mobile, SocialManager::INITIALIZED, WaitStatus::DONE);
    endOn(_mobile, SocialManager::NOT_INITIALIZED, WaitStatus::ERROR);
    endOn(_mobile, Mobile::SOCIAL_CONNECT_ERROR, WaitStatus::ERROR);
}

void SocialRequestOperationInspector::listen() {
    endOn(_mobile.social(), Social::REQUEST_DONE, WaitStatus::DONE);
    _listeners.push_back(_mobile.social().on(Social::REQUEST_ERROR, [this](const std::string& error) {
        // A dialog that failed counts as a lost connection even if the phone is online.
        endInspect(error == SocialService::DIALOG_FAILED ? WaitStatus::DISCONNECT : WaitStatus::ERROR);
    }));
}
