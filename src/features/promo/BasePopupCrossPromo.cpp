/*
 * The common part of the dialogs that advertise another game: it fills the view, turns touches
 * into actions and reports them to the statistics. A tap on the stage and the button both end in
 * gotoUrl, while swipes go to two methods meant to be overridden. The base class opens no link
 * itself; a derived class adds that to gotoUrl. Paging dots are optional and need pagingDotsCount
 * set before initPagingDots.
 */
#include "features/promo/BasePopupCrossPromo.h"

#include "core/Log.h"
#include "core/utils/DisplayTreeUtil.h"
#include "features/promo/offers/OfferRecords.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "statistics/Statistics.h"

#include <algorithm>
#include <cmath>

static constexpr const char* PICTURE = "ContainerImage";

void BasePopupCrossPromo::assignView() {
    // Reports windowName and popupName as they are now, so a derived class has to set its own
    // before this runs.
    track("show_popup", "show");
    attach<ZButton>("ButtonGoNext").click([this] { gotoUrl(); });
    _picture = hasPart(PICTURE) ? &attach<ImageLoader>(PICTURE) : nullptr;
    // Without a place for the picture no swiper is made either, and only the button leads on.
    if (!_picture)
        return;
    _picture->clipToSquare = false;
    _picture->setFit(true);

    // The picture lets touches through to the stage behind it, which is there also while the picture loads.
    part(PICTURE).setTouchable(false);
    DisplayTreeUtil::makeAllContainersTouchable(container("Stage"));
    _swiper.emplace(part("Stage"), [this](int gesture) { onGesture(gesture); });
}

void BasePopupCrossPromo::updateTexts() {
    translate("tfTitle", "win_redirect_other_games");
    translate("txt", "win_redirect_other_games_text");
    translate("ButtonGoNext.txt", "challenge_button");
}

void BasePopupCrossPromo::showPicture(const std::string& address) {
    part("Stage.Cat").setVisible(address.empty());
    part(PICTURE).setVisible(!address.empty());
    if (_picture && !address.empty())
        _picture->setUrl(address);
}

// In the player's language; without words of its own the advert keeps the usual ones.
void BasePopupCrossPromo::showText(const std::string& texts) {
    // An empty result leaves the words that updateTexts put there. So this has to run after
    // updateTexts, which would otherwise write the usual text over the advert's own.
    if (std::string words = StepsVO::getText(texts, languageManager()->currentLanguageCode()); !words.empty())
        text("txt").setText(std::move(words));
}

void BasePopupCrossPromo::onGesture(int gesture) {
    if (gesture == PromoDialogMobileSwipeController::TAP)
        gotoUrl();
    else if (gesture == PromoDialogMobileSwipeController::LEFT)
        mobileSwipeLeft();
    else
        mobileSwipeRight();
}

void BasePopupCrossPromo::mobileSwipeLeft() {
    Log::warn(LOG, this, "Override mobileSwipeLeft() !");
}

void BasePopupCrossPromo::mobileSwipeRight() {
    Log::warn(LOG, this, "Override mobileSwipeRight() !");
}

void BasePopupCrossPromo::gotoUrl() {
    track("click", "go_to_url");
    hide();
}

void BasePopupCrossPromo::baseCloseButton_onClick() {
    track("click", "close");
    hide();
}

void BasePopupCrossPromo::track(const char* action, const char* type) const {
    Statistics::trackUIInteraction(action, type, windowName, popupName);
}

// The dots must be the only children at this path and be named IconPage1, IconPage2 and so on,
// because the number of children is taken as the number of dots. Call it once for a view: the
// shift is added to where the dots stand.
void BasePopupCrossPromo::initPagingDots(const std::string& path) {
    _dotsPath = path;
    const int drawn = container(path).count();
    float right = 0;
    for (int index = 0; index < drawn; ++index)
        right = std::max(right, part(dot(index)).x() + part(dot(index)).width());
    // With more pages than drawn dots nothing is hidden or moved, and the last pages have no dot.
    const int unused = std::max(0, drawn - pagingDotsCount);
    for (int index = 0; index < drawn; ++index) {
        DisplayObject& one = part(dot(index));
        one.setVisible(index < pagingDotsCount);
        // Moves the row by half the width of the unused dots. With 5 drawn, 3 pages and a right
        // edge at 100, each dot moves by floor(2 * 100 / 5 / 2) = 20.
        one.setX(one.x() + std::floor(static_cast<float>(unused) * right / static_cast<float>(drawn) / 2));
    }
    pagingDotsSelect(0);
}

void BasePopupCrossPromo::pagingDotsSelect(int index) {
    // The inner max keeps the upper bound at 0 when there are no pages, since clamp needs a range
    // that isn't reversed.
    const int selected = std::clamp(index, 0, std::max(0, pagingDotsCount - 1));
    for (int other = 0; other < container(_dotsPath).count(); ++other) {
        part(dot(other) + ".IconPageBeigeActive").setVisible(other == selected);
        part(dot(other) + ".IconPageBeigeInactive").setVisible(other != selected);
    }
}
