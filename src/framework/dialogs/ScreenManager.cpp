#include "framework/dialogs/ScreenManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"

using namespace DialogConstants;

void ScreenManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _container.initialize(systemManager.screensLayer());
    for (Event<Dialog*> event : {LOAD_START, LOAD_COMPLETE, SHOW_COMPLETE, HIDE_START})
        _listeners.push_back(
            _container.on(event, [this, event](Dialog* screen) { dispatch(event, screen); }));
    _listeners.push_back(_container.on(SHOW_START, [this](Dialog* screen) { showStarted(screen); }));
    _listeners.push_back(_container.on(HIDE_COMPLETE, [this](Dialog* screen) { hidden(screen); }));
}

void ScreenManager::dispose() {
    _listeners.clear();
    _holderListener.stop();
    _container.dispose();
    _left.clear();
    _current = nullptr;
    BaseManager::dispose();
}

void ScreenManager::show(ShowRequest request) {
    Log::log(LOG, " -SHOW-SCREEN-", request.type(), Log::getTotalInfo());
    // The curtain would wait for a new screen forever.
    if (_current && !_next && !_current->isHiding() && _current->request().type() == request.type())
        return;
    if (_requestedType)
        _previousType = _requestedType;
    _requestedType = request.type();
    _next = std::move(request);

    if (_holderListener.listening()) // the curtain is on its way
        return;
    DialogManager& dialogs = *systemManager()->dialogManager();
    if (!preScreenHolder || dialogs.checkShowing(preScreenHolder))
        return change();
    _holderListener = dialogs.on(SHOW_COMPLETE, [this] {
        _holderListener.stop();
        change();
    });
    dialogs.show(ShowRequest(preScreenHolder));
}

void ScreenManager::showPreviousScreen() {
    if (_previousType)
        show(ShowRequest(_previousType));
}

void ScreenManager::change() {
    if (_current && _current->request().type() == _next.type())
        _next = {};
    else if (_current && (_current->isShowing() || _current->isShown()))
        _container.hide(*_current);
    else if (!_current || !_current->isHiding())
        showNext();
}

void ScreenManager::hidden(Dialog* screen) {
    dispatch(HIDE_COMPLETE, screen);
    if (screen == _current && _next && !_holderListener.listening())
        showNext();
}

void ScreenManager::showNext() {
    if (_current)
        _left.push_back(_current);
    _current = nullptr;
    _current = static_cast<Screen*>(_container.show(std::exchange(_next, {})));
}

void ScreenManager::showStarted(Dialog* screen) {
    for (Dialog* left : std::exchange(_left, {}))
        if (left != screen)
            _container.release(*left);
    dispatch(SHOW_START, screen);
}
