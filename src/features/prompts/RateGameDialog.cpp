#include "features/prompts/RateGameDialog.h"

#include "core/AppConfig.h"
#include "features/prompts/RateGameController.h"
#include "framework/widgets/ZButton.h"
#include "hud/Online.h"
#include "platform/machine/Machine.h"
#include "services/MobileController.h"

// What could be better, with what we need to know to answer.
static void writeLetter(const LanguageManager& language) {
    Mobile& mobile = SystemManager::getInstance()->getController<MobileController>()->mobile();
    std::string body =
        "TovuID " + Machine::current().phone.facts.deviceId + "\nGsID: " + mobile.gameService().uid() + "\n";
    if (mobile.isInSocialNetwork())
        body += "SocID " + mobile.socialManager().userID() + "\n";
    body += language.get("rate_letter_text");
    Machine::current().phone.openAddress("mailto:" + AppConfig::text({"feedback_email"}) + "?subject=" +
                                         encodeUrl(language.get("game_name")) + "&body=" + encodeUrl(body));
}

void RateGameDialog::assignView() {
    auto& controller = *getController<RateGameController>();
    attach<ZButton>("BtnRate_4_Stars").click([this, &controller] {
        controller.playerRated();
        writeLetter(*languageManager());
        hide();
    });
    attach<ZButton>("BtnRate_5_Stars").click([this, &controller] {
        controller.playerRated();
        whenOnline([&controller] { controller.showRateBox(); });
        hide();
    });
}

void RateGameDialog::updateTexts() {
    translate("tfTitle", "rate_title");
    translate("BtnRate_4_Stars.txt", "rate_few_btn");
    translate("BtnRate_5_Stars.txt", "rate_five_btn");
}

void RateGameDialog::onHideComplete() {
    getController<RateGameController>()->onCloseRateDialog();
}
