/*
 * Shows an offer of a coin pack and closes once the pack is bought. The take button only hands the
 * purchase to the promotion controller, whose event of success comes back to paid() and ends the
 * dialog. A purchase that isn't completed sends no such event, so the dialog stays open for
 * another try.
 */
#include "attic/shop/PayPromoDialog.h"

#include "attic/shop/SleepingShop.h"
#include "features/shop/offers/BuyedFriendsPanel.h"
#include "hud/friends/ShareBox.h"
#include "hud/friends/Sharing.h"
#include "platform/text/Text.h"

#include <nlohmann/json.hpp>

void PayPromoDialog::assignView() {
    PayPromoDialogController& promotion = sleepingShop().promotion;
    attach<ZButton>("BtnTake").click([&promotion] { promotion.purchaseItem(); });
    _share = &attach<ShareBox>("CheckTell");
    part("CheckTell").setVisible(false); // Players are not asked to share this offer at present.
    keep(promotion.on(PayPromoDialogController::PAY_PROMO_STATE_CHANGED, [this] { paid(); }));

    const auto hidden = std::make_shared<Container>(); // This offer doesn't show the friends yet.
    hidden->setVisible(false);
    displayContainer()->add(hidden);
    attach(BuyedFriendsPanel::make(assetManager(), hidden));
}

// The first phrase keeps its mark and the second gets one put back, so "Hi! there" gives "Hi!" and
// " there!". With "Hi!" or "Hi!! you" nothing stands after the first mark or between the two, and
// the whole text becomes the title.
std::pair<std::string, std::string> PayPromoDialog::titleAndSubtitle(const std::string& words) {
    const size_t first = words.find('!');
    const std::string rest = first == std::string::npos ? "" : words.substr(first + 1);
    const std::string second = rest.substr(0, rest.find('!'));
    if (second.empty())
        return {words, ""};
    return {words.substr(0, first + 1), second + "!"};
}

void PayPromoDialog::updateTexts() {
    const auto [title, subtitle] = titleAndSubtitle(languageManager()->get("promo_fb"));
    text("tfTitle").setText(title);
    // A translation of a single phrase has no subtitle, so a general text fills its place.
    text("txt").setText(subtitle.empty() ? languageManager()->get("first_paid_text") : subtitle);
    translate("BtnTake.txt", "take_btn");
    translate("CheckTell.tfCheckBox", "share_btn");
}

void PayPromoDialog::paid() {
    if (part("CheckTell").visible() && _share->checked())
        Sharing::post("pay_promo", {{"game_name", languageManager()->get("game_name")}});
    hide();
}
