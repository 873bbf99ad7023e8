/*
 * Shows and hides a dialog through its managers, connects its close button, and turns the popup's
 * moments into dialog events. Both open and hide only start the work; tell then reports how far it
 * has come.
 */
#include "framework/Dialog.h"

#include "framework/DialogContainer.h"
#include "framework/DialogManager.h"
#include "framework/SpinnerManager.h"
#include "framework/ZButton.h"

void Dialog::open(ShowRequest request) {
    _request = std::move(request);
    // A spinner that already turns is left alone.
    if (isSpinnerEnabled() && !spinnerManager()->isShowing())
        spinnerManager()->show();
    doShow();
}

void Dialog::hide(bool force) {
    if (!isHiding())
        dialogManager()->hide(*this, force);
}

void Dialog::beginView() {
    Popup::beginView();
    if (isCloseable() && hasPart(nameCloseButton))
        attach<ZButton>(nameCloseButton).click([this] { baseCloseButton_onClick(); });
}

void Dialog::tell(Moment moment) {
    // The moment's number is the index here, so these must stand in the order of Moment's values.
    static constexpr Event<Dialog*> EVENTS[] = {
        DialogConstants::LOAD_START,    DialogConstants::LOAD_COMPLETE, DialogConstants::SHOW_START,
        DialogConstants::SHOW_COMPLETE, DialogConstants::HIDE_START,    DialogConstants::HIDE_COMPLETE,
    };
    const Event<Dialog*> event = EVENTS[static_cast<int>(moment)];
    // Whoever owns it knows first, so that the next dialog can open from here.
    if (_owner)
        _owner->told(event, *this);
    dispatch(event, this);
}
