/*
 * Fills the promotion dialogs with pictures, texts and prizes, and opens the other game when the
 * player follows one. Each class sets its names in the constructor, lets BasePopupCrossPromo
 * prepare the view first and then adds its own content. The offers dialog pages through the steps,
 * and turn() draws the page that is chosen; the greeting shows one completed step out of a list.
 */
#include "features/promo/PromoDialogs.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/Promotion.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersReward.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"

// ---- The banner

PopupCrossPromo2::PopupCrossPromo2() {
    windowName = "ingamebanner_window";
    popupName = "ingamebanner_window_popup";
}

void PopupCrossPromo2::assignView() {
    BasePopupCrossPromo::assignView();
    showPicture(getModel<InGameBanner>()->getBannerURL());
}

void PopupCrossPromo2::gotoUrl() {
    getModel<InGameBanner>()->gotoUrl();
    BasePopupCrossPromo::gotoUrl();
}

// ---- The offers

PopupCrossPromo3::PopupCrossPromo3() {
    setViewClassName("PopupsPack_1.PopupCrossPromoReward");
    windowName = "Offer_window";
    popupName = "Offer_offers_window_popup";
}

void PopupCrossPromo3::assignView() {
    BasePopupCrossPromo::assignView();
    _steps = getModel<Offers>()->getOfferSteps();
    pagingDotsCount = static_cast<int>(_steps.size());
    attach<ZButton>("BtnLeft").click([this] { turn(-1); }).setEnabled(pagingDotsCount > 1);
    attach<ZButton>("BtnRight").click([this] { turn(1); }).setEnabled(pagingDotsCount > 1);
    // Without steps the dialog closes itself, though not within assignView() but in a call of the
    // clock with no delay.
    if (_steps.empty())
        clock().call(0, forView([this] { hide(); }));
    turn(0);
}

void PopupCrossPromo3::updateTexts() {
    BasePopupCrossPromo::updateTexts();
    // Texts may be asked for while there are no steps, and then those of the base class have to
    // do.
    if (!_steps.empty())
        showText(_steps[_page].text_json);
}

void PopupCrossPromo3::turn(int pages) {
    if (_steps.empty())
        return;
    // Adding the count keeps the sum from going below zero: with 3 steps, turning back from page 0
    // gives (0 + 3 - 1) % 3 = 2. A page remembered from a longer list falls back into range the
    // same way.
    _page = (_page + pagingDotsCount + pages) % pagingDotsCount;
    showPicture(_steps[_page].image_icon);
    OffersReward::showPrize(_steps[_page], container("BoosterReward2"));
    updateTexts();
}

void PopupCrossPromo3::gotoUrl() {
    getModel<Offers>()->gotoUrl();
    BasePopupCrossPromo::gotoUrl();
}

// ---- The greeting for a completed step

PopupCrossPromoGreeting::PopupCrossPromoGreeting() {
    windowName = "Offer_window";
    popupName = "Offer_greeting_window_popup";
}

void PopupCrossPromoGreeting::assignView() {
    BasePopupCrossPromo::assignView();
    const StepsVO done = step();
    const std::string name = ": #" + std::to_string(done.step_id) + ", " + secrets::maskedUrl(done.url);
    Log::log(LOG, this, "PopupCrossPromoGreeting :: assignView : _completedStep",
             arguments().steps.empty() ? "is null" : name);
    // A step without a picture of its own borrows the banner's.
    showPicture(done.image_icon.empty() ? getModel<InGameBanner>()->getBannerURL() : done.image_icon);
}

void PopupCrossPromoGreeting::updateTexts() {
    BasePopupCrossPromo::updateTexts();
    translate("tfTitle", "offer_done_title");
    translate("ButtonGoNext.txt", "alt_ok_btn");
    showText(step().complete_text_json);
}

// Without steps an empty one is returned, so the callers need no check of their own. Its url, if
// empty, is refused by Promotion::open().
StepsVO PopupCrossPromoGreeting::step() const {
    return arguments().steps.empty() ? StepsVO() : arguments().steps.back();
}

void PopupCrossPromoGreeting::gotoUrl() {
    Promotion::open(step().url);
    BasePopupCrossPromo::gotoUrl();
}

void PopupCrossPromoGreeting::onHideComplete() {
    OffersReward::showOthers(arguments());
}
