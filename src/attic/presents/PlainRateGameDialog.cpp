/*
 * Notes that an answer was given before acting on it, so that onHideComplete reports a close to
 * the RateGameController only when the dialog went away without one.
 */
#include "attic/presents/PlainRateGameDialog.h"

#include "features/prompts/RateGameController.h"

void PlainRateGameDialog::chooseFewStars() {
    _isAnswered = true;
    openLetter(languageManager()->get("RatingGameWindow_title2"),
               languageManager()->get("RatingGameWindow_textbox"));
}

void PlainRateGameDialog::chooseFiveStars() {
    _isAnswered = true;
    RateGameDialogBase::chooseFiveStars();
}

void PlainRateGameDialog::onHideComplete() {
    if (!_isAnswered)
        getController<RateGameController>()->onCloseRateDialog();
}
