#include "framework/dialogs/Dialog.h"

#include "core/Log.h"
#include "framework/dialogs/DialogContainer.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"

void Dialog::open(ShowRequest request) {
    _request = std::move(request);
    if (isSpinnerEnabled() && !isShown())
        _loadingSpinner = spinnerManager()->show(std::string(_request.type().name()));
    doShow();
}

void Dialog::hide(bool force) {
    if (!isHiding())
        dialogManager()->hide(*this, force);
}

void Dialog::beginView() {
    Popup::beginView();
    if (isCloseable() && hasPart(nameCloseButton))
        attach<ZButton>(nameCloseButton).click([this] {
            Log::user(LOG, "(baseCloseButton_onClick)", _request.type());
            baseCloseButton_onClick();
        });
}

void Dialog::tell(Moment moment) {
    static constexpr Event<Dialog*> EVENTS[] = {
        DialogConstants::LOAD_START,    DialogConstants::LOAD_COMPLETE, DialogConstants::SHOW_START,
        DialogConstants::SHOW_COMPLETE, DialogConstants::HIDE_START,    DialogConstants::HIDE_COMPLETE,
    };
    const Event<Dialog*> event = EVENTS[static_cast<int>(moment)];
    // The wait is over. A dialog that is closed before it could come ends only its own.
    if (moment == Moment::SHOW_START && !isRebuildingView())
        spinnerManager()->hide();
    if (moment == Moment::SHOW_START || moment == Moment::HIDE_COMPLETE)
        _loadingSpinner.reset();
    const ShowRequest last = _request;
    // Whoever owns it knows first, so that the next dialog can open from here.
    if (_owner)
        _owner->told(event, *this);
    dispatch(event, this);
    if (moment == Moment::HIDE_COMPLETE)
        finish(last);
}

// By now it may be on its way to somebody else. What it was shown with lasts until its end was told.
void Dialog::finish(const ShowRequest& last) {
    const bool isShownAgain = isShowing();
    ShowRequest next = std::exchange(_request, last);
    onHideComplete();
    if (isShownAgain)
        _request = std::move(next);
    else if (!isShowing())
        _request = ShowRequest(last.type());
}
