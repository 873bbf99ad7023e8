/*
 * Turns the choice of stars into a letter or a visit to the store page. Either button carries out
 * its choice first and then hides the dialog. The base class knows the way to the store and to the
 * mail program, while the derived dialog fills in the letter and tells the rating controller that
 * an answer was given. Once hidden, it reports the closing to the same controller.
 */
#include "features/prompts/RateGameDialog.h"

#include "core/config/AppConfig.h"
#include "features/prompts/RateGameController.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Image.h"
#include "platform/machine/Machine.h"
#include "services/CurrentMobile.h"
#include "services/MobileDeviceModel.h"
#include "services/Online.h"

// Both texts are encoded because a line break or an "&" in them would otherwise cut the address
// short: "a&b" has to travel as "a%26b".
void RateGameDialogBase::openLetter(const std::string& subject, const std::string& body) {
    Machine::current().phone.openAddress("mailto:" + AppConfig::text({"feedback_email"}) +
                                         "?subject=" + encodeUrl(subject) + "&body=" + encodeUrl(body));
}

void RateGameDialogBase::assignView() {
    attach<ZButton>("BtnRate_4_Stars").click([this] {
        chooseFewStars();
        hide();
    });
    attach<ZButton>("BtnRate_5_Stars").click([this] {
        chooseFiveStars();
        hide();
    });
}

void RateGameDialogBase::updateTexts() {
    translate("tfTitle", "RatingGameWindow_title1");
    translate("BtnRate_4_Stars.txt", "RatingGameWindow_button_rate1-4");
    translate("BtnRate_5_Stars.txt", "RatingGameWindow_button_rate5");
}

void RateGameDialogBase::chooseFiveStars() {
    // The lambda captures nothing and looks the controller up when it runs, so it doesn't depend
    // on this dialog, which is hidden right after.
    whenOnline([] { getController<RateGameController>()->showRateBox(); });
}

void RateGameDialog::assignView() {
    RateGameDialogBase::assignView();
    if (const auto store = assetManager()->getImage("ImageStore")) {
        Container& holder = container("ContainerStoreImage");
        // Fitted by height alone: a holder 60 high and an image 120 high give a scale of 0.5, and
        // the width simply follows.
        store->setScale(holder.ownBounds().height / store->height());
        holder.add(store);
    }
}

// The letter says what we need to know to answer it.
void RateGameDialog::chooseFewStars() {
    // Noted before the letter is opened, so the answer counts even if no mail is ever sent.
    getController<RateGameController>()->playerRated();
    Mobile& mobile = ::mobile();
    std::string body =
        "TovuID " + MobileDeviceModel::tovuID() + "\nGsID: " + mobile.gameService().uid() + "\n";
    if (mobile.isInSocialNetwork())
        body += "SocID " + mobile.socialManager().userID() + "\n";
    openLetter(languageManager()->get("game_name"),
               body + languageManager()->get("RatingGameWindow_textbox_mob"));
}

void RateGameDialog::chooseFiveStars() {
    // Stands outside the wait for a connection, so the answer counts whether or not the store page
    // opens.
    getController<RateGameController>()->playerRated();
    RateGameDialogBase::chooseFiveStars();
}

void RateGameDialog::onHideComplete() {
    getController<RateGameController>()->onCloseRateDialog();
}
