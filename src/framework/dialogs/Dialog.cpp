#include "framework/dialogs/Dialog.h"

#include "core/Log.h"
#include "framework/dialogs/DialogContainer.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"
#include "resource/ConstantsAsset.h"

void Dialog::open(ShowRequest request) {
    _request = std::move(request);
    _endedRequest = {};
    if (isSpinnerEnabled() && !isShown())
        _loadingSpinner = spinnerManager()->show(std::string(_request.type().name()));
    doShow();
}

void Dialog::hide(bool force) {
    if (!isHiding())
        dialogManager()->hide(*this, force);
}

std::vector<std::string> Dialog::additionalPackNames() {
    return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX};
}

void Dialog::beginView() {
    Popup::beginView();
    if (isCloseable() && hasPart(nameCloseButton))
        attach<ZButton>(nameCloseButton).click([this] {
            Log::user(LOG, this, "(baseCloseButton_onClick)", _request.type());
            baseCloseButton_onClick();
        });
}

void Dialog::tell(Moment moment) {
    static constexpr Event<Dialog*> EVENTS[] = {
        DialogConstants::LOAD_START,    DialogConstants::LOAD_COMPLETE, DialogConstants::SHOW_START,
        DialogConstants::SHOW_COMPLETE, DialogConstants::HIDE_START,    DialogConstants::HIDE_COMPLETE,
    };
    const Event<Dialog*> event = EVENTS[static_cast<int>(moment)];
    // A dialog that appears dismisses the spinner, whoever holds it. One that is closed earlier only lets go.
    if (moment == Moment::SHOW_START && !hasComeIn())
        spinnerManager()->hide();
    const bool isScreenLoaded = moment == Moment::LOAD_COMPLETE && displayLevel() < 0;
    if (isScreenLoaded || moment == Moment::SHOW_START || moment == Moment::HIDE_COMPLETE)
        _loadingSpinner.reset();
    const ShowRequest last = _request;
    // Whoever owns it knows first, so that the next dialog can open from here.
    if (_owner && moment == Moment::SHOW_START)
        _owner->opened(*this);
    else if (_owner && moment == Moment::HIDE_COMPLETE)
        _owner->closed(*this);
    else if (_owner)
        _owner->dispatch(event, this);
    dispatch(event, this);
    if (moment == Moment::HIDE_COMPLETE)
        finish(last);
}

// The queue may have opened it again by now, but onHideComplete() must see the arguments that have ended.
void Dialog::finish(const ShowRequest& ended) {
    _endedRequest = ended;
    onHideComplete();
    _endedRequest = {};
    if (!isShowing())
        _request = ShowRequest(ended.type());
}

const SlideSettings& Dialog::slides() const {
    return *dialogManager();
}
