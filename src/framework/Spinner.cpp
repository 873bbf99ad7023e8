/*
 * Passes three of the popup's moments on as events, and sends a hide request through the spinner
 * manager unless hiding has begun.
 */
#include "framework/Spinner.h"

#include "framework/SpinnerManager.h"

void Spinner::hide() {
    if (!isHiding())
        spinnerManager()->hide();
}

void Spinner::tell(Moment moment) {
    if (moment == Moment::SHOW_START)
        dispatch(SHOW_START, this);
    if (moment == Moment::SHOW_COMPLETE)
        dispatch(SHOW_COMPLETE, this);
    if (moment == Moment::HIDE_COMPLETE)
        dispatch(HIDE_COMPLETE, this);
}
