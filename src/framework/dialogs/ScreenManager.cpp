/*
 * Takes the game from one screen to another in steps that events drive. show() stores the request,
 * change() hides the current screen, hidden() lets showNext() bring the stored one, and
 * SHOW_COMPLETE sets the state back to RESTING. A request that comes during the wait for the
 * curtain, or while the current screen leaves, only replaces _next. Screens that were left are
 * released when the next one starts to show.
 */
#include "framework/dialogs/ScreenManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"

using namespace DialogConstants;

void ScreenManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _container.initialize(systemManager.screensLayer());
    _listeners.push_back(_container.on(SHOW_COMPLETE, [this] {
        if (_state == State::ARRIVING)
            _state = State::RESTING;
    }));
    // SHOW_START and HIDE_COMPLETE are not in this list, because showStarted() and hidden()
    // dispatch them along with work of their own.
    for (Event<Dialog*> event : {LOAD_START, LOAD_COMPLETE, SHOW_COMPLETE, HIDE_START})
        _listeners.push_back(
            _container.on(event, [this, event](Dialog* screen) { dispatch(event, screen); }));
    _listeners.push_back(_container.on(SHOW_START, [this](Dialog* screen) { showStarted(screen); }));
    _listeners.push_back(_container.on(HIDE_COMPLETE, [this](Dialog* screen) { hidden(screen); }));
}

void ScreenManager::dispose() {
    // The listeners go first, or a screen that hides while the container is disposed could reach
    // hidden() and bring up the next one.
    _listeners.clear();
    _curtainListeners.clear();
    _container.dispose();
    _left.clear();
    _current = nullptr;
    BaseManager::dispose();
}

void ScreenManager::show(ShowRequest request) {
    Log::log(LOG, this, " -SHOW-SCREEN-", request.type(), Log::getTotalInfo());
    Log::log(LOG, this, "(show)", request.type(),
             "currentScreen:", _current ? _current->request().type() : TypeKey());
    if (_requestedType)
        _previousType = _requestedType;
    _requestedType = request.type();
    const bool isCurrent = _current && _current->request().type() == request.type();
    // During the wait for the curtain, asking for the current screen takes the change back: it
    // becomes _next, and change() then finds the same type and rests.
    if (isCurrent && _state != State::WAITING_FOR_CURTAIN)
        return;

    _next = std::move(request);
    if (_state == State::WAITING_FOR_CURTAIN || _state == State::LEAVING)
        return;
    if (preScreenHolder && !systemManager()->dialogManager()->checkShowing(preScreenHolder))
        lowerCurtain();
    else
        change();
}

void ScreenManager::showPreviousScreen() {
    if (_previousType)
        show(ShowRequest(_previousType));
}

void ScreenManager::lowerCurtain() {
    DialogManager& dialogs = *systemManager()->dialogManager();
    _state = State::WAITING_FOR_CURTAIN;
    // A curtain that still waits for a social network would come after the change, and never go up.
    _curtainListeners.push_back(dialogs.on(SHOW_COMPLETE, [this, &dialogs] {
        if (dialogs.checkShowing(preScreenHolder))
            change();
    }));
    // Where the curtain can't be built, the screens change without it.
    _curtainListeners.push_back(dialogs.on(HIDE_COMPLETE, [this](Dialog* dialog) {
        if (dialog->request().type() == preScreenHolder)
            change();
    }));
    dialogs.show(ShowRequest(preScreenHolder));
}

void ScreenManager::change() {
    _curtainListeners.clear();
    if (_current && _current->request().type() == _next.type())
        return restWithoutChange();
    _state = State::LEAVING;
    // A current screen that is already hiding gets no second call, as its HIDE_COMPLETE leads to
    // showNext() anyway.
    if (_current && (_current->isShowing() || _current->isShown()))
        _container.hide(*_current);
    else if (!_current || !_current->isHiding())
        showNext();
}

void ScreenManager::hidden(Dialog* screen) {
    dispatch(HIDE_COMPLETE, screen);
    // A listener of the dispatch above may have shown the screen again, and then it hasn't gone.
    if (screen != _current || screen->isShowing())
        return;
    if (_state == State::LEAVING)
        showNext();
    else if (_state == State::ARRIVING)
        failed();
}

void ScreenManager::showNext() {
    _state = State::ARRIVING;
    if (_current)
        _left.push_back(_current);
    _current = static_cast<Screen*>(_container.show(std::exchange(_next, {})));
    if (!_current)
        failed();
}

void ScreenManager::failed() {
    _current = nullptr;
    restWithoutChange();
    // This comes last, so that a listener can ask for another screen: resting afterwards would
    // clear its _next.
    dispatch(SHOW_FAILED);
}

// No screen will say that it is there, so the curtain would wait for ever.
void ScreenManager::restWithoutChange() {
    _state = State::RESTING;
    _next = {};
    systemManager()->dialogManager()->hide(preScreenHolder);
}

void ScreenManager::showStarted(Dialog* screen) {
    // Where the container shows the same object again, it must not be released as its own
    // predecessor.
    for (Dialog* left : std::exchange(_left, {}))
        if (left != screen)
            _container.release(*left);
    dispatch(SHOW_START, screen);
}
