/*
 * Decides when a requested dialog may open, and keeps track of those that load, are open or can be
 * seen. show() sets a request aside while the show lock is held; otherwise continueShowing()
 * refuses it, queues it or hands it to the container. When the container tells that a dialog has
 * gone, hidden() clears its records, works out the current dialog anew and lets showNext() draw on
 * the queue. A notice does not become the current dialog, so it holds nobody back.
 */
#include "framework/dialogs/DialogManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"

using namespace DialogConstants;

void DialogManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _container.initialize(systemManager.dialogsLayer(), &systemManager.screensTouchLock());
    countDialogs();
    for (Event<Dialog*> event : {SHOW_START, SHOW_COMPLETE, HIDE_START})
        _listeners.push_back(
            _container.on(event, [this, event](Dialog* dialog) { dispatch(event, dialog); }));
    // Not passed straight on like the others: hidden() tells it itself, after the next dialog has
    // had its turn.
    _listeners.push_back(_container.on(HIDE_COMPLETE, [this](Dialog* dialog) { hidden(dialog); }));
}

void DialogManager::countDialogs() {
    _listeners.push_back(_container.on(LOAD_START, [this](Dialog* dialog) {
        _loading[dialog] = systemManager()->resizeManager()->rotationLock().hold("a dialog that loads");
    }));
    // A dialog closed while it loads does not tell LOAD_COMPLETE, so the later events let the
    // screen turn again too. Erasing twice does no harm.
    for (Event<Dialog*> event : {LOAD_COMPLETE, SHOW_START, HIDE_COMPLETE})
        _listeners.push_back(_container.on(event, [this](Dialog* dialog) { _loading.erase(dialog); }));
    _listeners.push_back(_container.on(SHOW_START, [this](Dialog* dialog) { _displaying.insert(dialog); }));
    _listeners.push_back(_container.on(HIDE_COMPLETE, [this](Dialog* dialog) { _displaying.erase(dialog); }));
}

void DialogManager::dispose() {
    _listeners.clear();
    _loading.clear();
    _displaying.clear();
    _alive.reset();
    _container.dispose();
    _queue.clear();
    _heldBack.clear();
    _heldBackSpinner.reset();
    _shownByLevel.clear();
    _showedTypes.clear();
    _currentDialog = nullptr;
    BaseManager::dispose();
}

Dialog* DialogManager::show(ShowRequest request) {
    if (!_showLock.isHeld())
        return continueShowing(std::move(request));
    _heldBack.push_back(std::move(request));
    // Only the first request starts the timer; those that follow are picked up by the same one.
    if (_heldBack.size() == 1)
        openHeldBack(0);
    return nullptr;
}

// Looks again and again whether they may open now. Whoever has closed one dialog and waits for the next sees
// a spinner after a while.
void DialogManager::openHeldBack(double waited) {
    constexpr double RETRY_SECONDS = 0.1, LONG_SECONDS = 1;
    systemManager()->clock().call(RETRY_SECONDS, _alive.guard([this, waited = waited + RETRY_SECONDS] {
        // The wait also ends when closeAll() or removeFromQueue() has emptied the list, even if
        // the lock is still held.
        if (_showLock.isHeld() && !_heldBack.empty()) {
            SpinnerManager& spinners = *systemManager()->spinnerManager();
            if (waited >= LONG_SECONDS && !spinners.isShowing())
                _heldBackSpinner = spinners.showInternetLoading("a dialog that is held back");
            return openHeldBack(waited);
        }
        // The list is emptied before the loop, because show() puts a request back into it if the
        // lock has been taken again.
        for (ShowRequest& waiting : std::exchange(_heldBack, {}))
            show(std::move(waiting));
        _heldBackSpinner.reset();
    }));
}

Dialog* DialogManager::continueShowing(ShowRequest request) {
    if (std::ranges::count(_showedTypes, request.type()) > 0 || _isClosingAll)
        return nullptr;
    Dialog* dialog = _container.find(request.type());
    if (!dialog)
        return showNext();
    const int level = dialog->displayLevel();
    if (level < 0) {
        Log::warn(LOG, this, "[DLG] (show) <return> displayLevel<0 displayLevel:", level, request.type());
        return nullptr;
    }
    // With a current dialog at level 1, a request for level 1 waits and one for level 2 opens
    // above it.
    if (_currentDialog && _currentDialog->displayLevel() >= level) {
        enqueueAsLast(std::move(request));
        return nullptr;
    }
    // Asked only after the test for waiting, so a queued request is judged when its turn comes.
    // One that is refused passes the turn on, or the queue would stand still.
    if (!isRight(request.needs())) {
        Log::log(LOG, this, "[DLG] (show) <return> not here, or not for this player:", request.type());
        return showNext();
    }
    Log::log(LOG, this, "[DLG] (show)", request.type());
    if (!_container.show(request)) {
        // A dialog that failed tells nothing more, so its hold on the rotation is let go here.
        _loading.erase(dialog);
        return showNext();
    }
    _showedTypes.push_back(request.type());
    _shownByLevel.emplace(level, dialog);
    updateCurrentDialog();
    return dialog;
}

bool DialogManager::isRight(const Needs& needs) const {
    const auto* doorkeeper = systemManager()->getController<IDoorkeeper>();
    return !doorkeeper || doorkeeper->admits(needs);
}

void DialogManager::updateCurrentDialog() {
    Dialog* before = std::exchange(_currentDialog, nullptr);
    // The map runs from the lowest level to the highest, so the last match is the topmost dialog
    // that is no notice.
    for (const auto& [level, dialog] : _shownByLevel)
        if (!dialog->isNotice())
            _currentDialog = dialog;
    if (_currentDialog != before)
        dispatch(CURRENT_CHANGED);
    if (!before && _currentDialog)
        dispatch(DIALOGS_START, !_currentDialog->isModal());
    // Beyond this point the last dialog has just gone; a change from one to another ends here.
    if (!before || _currentDialog)
        return;
    // Nobody waits for the end of a queue in which nothing will open.
    while (!_queue.empty() && !isRight(_queue.front().needs()))
        _queue.pop_front();
    dispatch(DIALOGS_COMPLETE);
    if (isQueueOver())
        dispatch(DIALOGS_QUEUE_COMPLETE);
}

void DialogManager::hidden(Dialog* dialog) {
    std::erase(_showedTypes, dialog->request().type());
    std::erase_if(_shownByLevel, [dialog](auto& shown) { return shown.second == dialog; });
    updateCurrentDialog();
    // Unlike DIALOGS_QUEUE_COMPLETE, this is told also when a notice goes while no other dialog is
    // open.
    if (isQueueOver() && !_currentDialog)
        dispatch(DIALOG_QUEUE_IS_EMPTY);
    showNext();
    dispatch(HIDE_COMPLETE, dialog);
}

Dialog* DialogManager::showNext() {
    if (_currentDialog || _queue.empty())
        return nullptr;
    ShowRequest next = std::move(_queue.front());
    // Taken off before show(), which may come back here for the following request when this one is
    // refused.
    _queue.pop_front();
    Log::log(LOG, this, "[DLG] (showNext)", next.type(), "left:", _queue.size());
    Dialog* shown = show(std::move(next));
    // With a notice, A and B waiting, the notice opens and A with it; A is then the current dialog
    // and B stays.
    if (shown && shown->isNotice())
        showNext();
    return shown;
}

// Nobody waits for a notice, neither one that is open nor one that is still to come.
bool DialogManager::isQueueOver() {
    // True for an empty queue. A request whose dialog can't be made counts as one still to wait
    // for. Asking may create the dialog, since find() makes those it does not have yet.
    return std::ranges::all_of(_queue, [this](const ShowRequest& waiting) {
        const Dialog* dialog = _container.find(waiting.type());
        return dialog && dialog->isNotice();
    });
}

void DialogManager::hide(TypeKey type, bool force) {
    // It leaves at the first match, because hiding can erase from this map through hidden().
    for (auto& [level, dialog] : _shownByLevel)
        if (dialog->request().type() == type)
            return _container.hide(*dialog, force);
}

void DialogManager::hideCurrDialogAndRemoveQueue() {
    // Emptied first, or closing the current dialog would open the next one.
    _queue.clear();
    if (_currentDialog)
        _currentDialog->hide();
}

void DialogManager::removeFromQueue(const std::vector<TypeKey>& types) {
    const auto isMeant = [&](const ShowRequest& waiting) {
        return std::ranges::count(types, waiting.type()) > 0;
    };
    std::erase_if(_queue, isMeant);
    std::erase_if(_heldBack, isMeant);
    // Loops over a copy, since a forced hide erases from the map within the call.
    for (const auto& [level, dialog] : std::multimap(_shownByLevel))
        if (!_displaying.contains(dialog) && std::ranges::count(types, dialog->request().type()) > 0)
            dialog->hide(true);
}

void DialogManager::playerChanged() {
    for (const auto& [level, dialog] : std::multimap(_shownByLevel))
        if (!isRight(dialog->request().needs()))
            dialog->hide();
}

void DialogManager::closeAll() {
    _queue.clear();
    _heldBack.clear();
    // Listeners that hear of a closing may ask for another dialog; continueShowing() refuses them
    // while this is set.
    _isClosingAll = true;
    for (const auto& [level, dialog] : std::multimap(_shownByLevel))
        dialog->hide(true);
    _isClosingAll = false;
}

void DialogManager::enqueueAsLast(ShowRequest request) {
    if (checkInQueue(request.type())) {
        Log::warn(LOG, this, "[DLG] (enqueueAsLast) <return> Already in queue! dialogType:", request.type());
        return;
    }
    // This opens nothing by itself: showNext() takes it up after a dialog has closed or another
    // request has fallen through.
    _queue.push_back(std::move(request));
    dispatch(DIALOGS_ADDED_TO_QUEUE);
}

// One that waits already moves to the front, with what it was asked for first.
void DialogManager::stackAsFirst(ShowRequest request) {
    auto waiting = std::ranges::find(_queue, request.type(), &ShowRequest::type);
    if (waiting != _queue.end()) {
        // Moved out and erased before the push, which would make the iterator invalid.
        request = std::move(*waiting);
        _queue.erase(waiting);
    }
    _queue.push_front(std::move(request));
}

void DialogManager::whenNothingIsOpen(std::function<void()> function) {
    constexpr double LOOK_AGAIN_SECONDS = 0.1;
    systemManager()->clock().call(LOOK_AGAIN_SECONDS, _alive.guard([this, function = std::move(function)] {
        // An open notice does not delay the call, as it is not the current dialog.
        if (_currentDialog || _showLock.isHeld() || systemManager()->spinnerManager()->isShowing())
            whenNothingIsOpen(function);
        else
            function();
    }));
}

bool DialogManager::checkInQueue(TypeKey type) const {
    return std::ranges::find(_queue, type, &ShowRequest::type) != _queue.end();
}

bool DialogManager::checkShowing(TypeKey type) const {
    // Requests that are held back are not counted here; isHeldBack() answers for those.
    return checkInQueue(type) || std::ranges::count(_showedTypes, type) > 0;
}

bool DialogManager::isHeldBack(TypeKey type) const {
    return std::ranges::find(_heldBack, type, &ShowRequest::type) != _heldBack.end();
}
