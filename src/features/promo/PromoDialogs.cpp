#include "features/promo/PromoDialogs.h"

#include "core/DisplayUtil.h"
#include "core/InternetConnectionManager.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/Offers.h"
#include "features/promo/OffersReward.h"
#include "features/promo/XPromoDialogController.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Touch.h"
#include "platform/text/Text.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

static constexpr const char *STAGE = "Stage", *PICTURE = "Stage.ContainerImage", *CLICK = "click";

void BasePopupCrossPromo::assignView() {
    track("show_popup", "show");
    attach<ZButton>("ButtonGoNext").click([this] { gotoUrl(); });
    _picture = nullptr;
    _swipeStart.reset();
    DisplayUtil::makeAllContainersTouchable(container(STAGE));
    keep(part(STAGE).on(DisplayObject::TOUCH, [this](const Touch& touch) { onTouch(touch); }));
}

void BasePopupCrossPromo::updateTexts() {
    translate("tfTitle", "win_redirect_other_games");
    translate("txt", "win_redirect_other_games_text");
    translate("ButtonGoNext.txt", "challenge_button");
}

void BasePopupCrossPromo::showPicture(const std::string& address) {
    part("Stage.Cat").setVisible(address.empty());
    part(PICTURE).setVisible(!address.empty());
    if (address.empty())
        return;
    if (!_picture)
        _picture = &attach<ImageLoader>(PICTURE);
    _picture->clipToSquare = false;
    _picture->setFit(true);
    _picture->setUrl(address);
}

// In the player's language; without words of its own the advert keeps the usual ones.
void BasePopupCrossPromo::showText(const std::string& texts) {
    if (std::string words = StepsVO::getText(texts, languageManager()->currentLanguageCode()); !words.empty())
        text("txt").setText(std::move(words));
}

// A swipe goes over a quarter of the picture; anything shorter is a tap.
void BasePopupCrossPromo::onTouch(const Touch& touch) {
    constexpr float SWIPE = 0.25f;
    if (touch.phase == TouchPhase::BEGAN)
        _swipeStart = touch.global.x;
    const bool isEnded = touch.phase == TouchPhase::ENDED;
    if (!_swipeStart || !(isEnded || touch.phase == TouchPhase::MOVED))
        return;
    const float way = touch.global.x - *_swipeStart;
    const bool isSwipe = std::abs(way) >= SWIPE * part(STAGE).bounds(part(STAGE).root()).width;
    if (!isSwipe && !isEnded)
        return;
    _swipeStart.reset();
    if (isSwipe)
        swiped(way < 0);
    else if (!touch.cancelled)
        gotoUrl();
}

void BasePopupCrossPromo::gotoUrl() {
    track(CLICK, "go_to_url");
    hide();
}

void BasePopupCrossPromo::baseCloseButton_onClick() {
    track(CLICK, "close");
    hide();
}

void BasePopupCrossPromo::track(const char* action, const char* type) const {
    if (!windowName.empty())
        Statistics::track(
            StatisticsEvents::UI_INTERACTION,
            {{"UIAction", action}, {"UIType", type}, {"UIName", windowName}, {"UILocation", popupName}});
}

// The banner

PopupCrossPromo2::PopupCrossPromo2() {
    windowName = "ingamebanner_window";
    popupName = "ingamebanner_window_popup";
}

void PopupCrossPromo2::assignView() {
    BasePopupCrossPromo::assignView();
    showPicture(getModel<InGameBanner>()->getBannerURL());
}

void PopupCrossPromo2::onHideComplete() {
    if (arguments().isAtStart)
        getModel<InGameBanner>()->incrementShoPromoCounter();
}

void PopupCrossPromo2::gotoUrl() {
    getModel<InGameBanner>()->gotoUrl();
    BasePopupCrossPromo::gotoUrl();
}

// The offers

PopupCrossPromo3::PopupCrossPromo3() {
    setViewClassName("PopupsPack_1.PopupCrossPromoReward");
    windowName = "Offer_window";
    popupName = "Offer_offers_window_popup";
}

void PopupCrossPromo3::assignView() {
    BasePopupCrossPromo::assignView();
    const OfferVO* offer = getModel<Offers>()->offer();
    _steps = offer ? offer->openSteps() : std::vector<StepsVO>();
    for (const auto& [arrow, pages] : {std::pair("BtnLeft", -1), std::pair("BtnRight", 1)}) {
        attach<ZButton>(arrow).click([this, pages] { turn(pages); });
        part(arrow).setVisible(_steps.size() > 1);
    }
    if (_steps.empty())
        clock().call(0, forView([this] { hide(); }));
    else
        turn(0);
}

void PopupCrossPromo3::updateTexts() {
    BasePopupCrossPromo::updateTexts();
    if (!_steps.empty())
        showText(_steps[_page].text);
}

void PopupCrossPromo3::onHideComplete() {
    if (arguments().isAtStart)
        getModel<Offers>()->incrementShoPromoCounter();
}

void PopupCrossPromo3::turn(int pages) {
    if (_steps.empty())
        return;
    _page = (_page + _steps.size() + pages) % _steps.size();
    const StepsVO& step = _steps[_page];
    showPicture(step.imageIcon);
    OffersReward::showPrize(step, container("Prize"));
    updateTexts();
}

void PopupCrossPromo3::gotoUrl() {
    getModel<Offers>()->gotoUrl();
    BasePopupCrossPromo::gotoUrl();
}

// What was reached

PopupCrossPromoGreeting::PopupCrossPromoGreeting() {
    windowName = "Offer_window";
    popupName = "Offer_greeting_window_popup";
}

void PopupCrossPromoGreeting::assignView() {
    BasePopupCrossPromo::assignView();
    const std::string& picture = step().imageIcon;
    showPicture(picture.empty() ? getModel<InGameBanner>()->getBannerURL() : picture);
}

void PopupCrossPromoGreeting::updateTexts() {
    BasePopupCrossPromo::updateTexts();
    translate("tfTitle", "offer_done_title");
    if (step().url.empty())
        translate("ButtonGoNext.txt", "ok_btn");
    showText(step().completeText);
}

StepsVO PopupCrossPromoGreeting::step() const {
    return arguments().steps.empty() ? StepsVO() : arguments().steps.back();
}

void PopupCrossPromoGreeting::gotoUrl() {
    Promotion::open(step().url);
    BasePopupCrossPromo::gotoUrl();
}

void PopupCrossPromoGreeting::onHideComplete() {
    std::vector<StepsVO> others = arguments().steps;
    if (others.size() < 2)
        return;
    others.pop_back();
    dialogManager()->show(OffersGreeting{std::move(others)});
}

// The end of the map

void LocationPromoDialog::assignView() {
    BasePopupCrossPromo::assignView();
    auto& sister = *getController<XPromoDialogController>();
    sister.isLocationPromoSeen = true;
    showPicture(sister.firstPromo().imageUrl);
}

void LocationPromoDialog::updateTexts() {
    BasePopupCrossPromo::updateTexts();
    const std::string& name = getController<XPromoDialogController>()->firstPromo().textKey;
    translate("ButtonGoNext.txt", name.empty() ? "game_redirect_zf" : name);
}

void LocationPromoDialog::gotoUrl() {
    internetManager()->check([] { dialogManager()->showConnectionErrorDialogServer(); },
                             [this] {
                                 Promotion::open(getController<XPromoDialogController>()->firstPromo().url);
                                 BasePopupCrossPromo::gotoUrl();
                             });
}
