/*
 * Sells VIP days, or shows a VIP how much time is left. An Offer holds the item and its price and
 * makes the purchase, while the view follows changes of the player, of the offer and of the clock.
 * The VIP state is noted when the view is assigned, and the dialog closes as soon as it differs.
 */
#include "features/shop/VIPDialog.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "framework/widgets/ZButton.h"
#include "hud/friends/Sharing.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "shop/VIPController.h"

#include <nlohmann/json.hpp>

#include <sstream>

void VIPDialog::beginShowing() {
    // An item given with the request comes first, else the controller's current one. It is a
    // function, so the Offer can ask again after the current item has changed.
    _offer.sell([given = arguments().item] {
        return given ? given : getController<VIPController>()->getCurrentVIP();
    });
}

void VIPDialog::assignView() {
    MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    // Taken before the listener is added, which compares against it. A change either way, bought
    // or run out, hides the dialog.
    _isVIP = player.isVIP();
    _buyButton = &attach<ZButton>("BtnBuyVip").click([this] { buy(); });
    part("tfLeftCount").setVisible(_isVIP);
    keep(player.on(MePlayerModel::CHANGE, [this, &player] {
        if (player.isVIP() == _isVIP)
            updateTexts(); // whoever has logged in may be offered something else
        else
            hide();
    }));
    keep(_offer.on(Offer::CHANGE, [this] { updateTexts(); }));
    keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [this] { showTimeLeft(); }));
}

void VIPDialog::updateTexts() {
    const StuffItem item = _offer.item();
    Log::log(LOG, this, "offers", item ? item->toString() : "null");
    part("BtnBuyVip").setVisible(!_isVIP && item);
    _buyButton->setEnabled(_offer.isOpen());
    text("BtnBuyVip.tfCoin").setText(_offer.priceText());
    const int boughtDays = getController<PlayerController>()->mePlayerModel().vipType();
    // A VIP sees the days already bought, anyone else those on offer, or 0 if there is no item.
    const int days = _isVIP ? boughtDays : item ? item->vipType : 0;
    translate("tfTitle", "booster_vip_name");
    translate("BtnBuyVip.tfBuy", "buy_btn");
    text("Vip.tfCountDays.txt").setText(std::to_string(days));
    // Three days need another form of the word. The parameter is empty because the number has its
    // own field.
    translate("Vip.tfDays.txt", days == 3 ? "duration_day_rod" : "duration_days", {""});
    // The four advantages are the lines of a single text. Missing lines leave their fields empty,
    // and further ones are ignored.
    std::istringstream lines(languageManager()->get("booster_vip_hint"));
    for (int number = 1; number <= 4; ++number) {
        std::string line;
        std::getline(lines, line);
        text("tfAdvantages" + std::to_string(number)).setText(line);
    }
    translate("tfLeft", _isVIP ? "duration_remain_text" : "subscr_time");
    showTimeLeft();
}

void VIPDialog::showTimeLeft() {
    const int seconds = getController<VIPController>()->getRemainSeconds();
    text("tfLeftCount").setText(languageManager()->convertTimeSecToString(seconds));
}

void VIPDialog::buy() {
    // Needs an item: the button is hidden without one, which keeps this from dereferencing null.
    Log::log(LOG, this, "buyButton_onClick", _offer.item()->toString());
    const auto failed = [] { Log::warn(LOG, TypeKey::of<VIPDialog>(), "onBuyVIPError"); };
    // The answer may come when the dialog is no longer shown, so the dialog is captured only
    // inside close, wrapped by forShowing, and failed captures nothing. The purchase is completed
    // whether or not there is still something to close.
    auto done = [failed, close = forShowing([this] { hide(); })](const ServerAnswer& answer) mutable {
        // A reply that arrives may still be a refusal, which ends in the same handler as a failed
        // request.
        if (!answer.ok())
            return failed();
        Log::log(LOG, TypeKey::of<VIPDialog>(), "onBuyVIPComplete", secrets::masked(answer.data));
        getController<VIPController>()->completePurchase();
        if (mobile().isInSocialNetwork())
            Sharing::post("bought_vip", Json::object());
        close();
    };
    _offer.buy(done, failed);
}
