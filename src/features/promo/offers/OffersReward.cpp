/*
 * Fills the dialog from the last step of its request: the prize, then either a loaded picture or
 * the cat, and the step's own words. Once the dialog has hidden, the request goes on without that
 * step, so steps A, B, C are shown as C, B, A. A request without steps gives an empty StepsVO
 * instead of a failure.
 */
#include "features/promo/offers/OffersReward.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "match3/match/BoosterTypes.h"
#include "platform/text/Text.h"

// The name of its picture. Every kind that has none of its own is shown as coins.
static std::string_view pictureOf(std::string_view prize) {
    // The rest after the prefix is the key of the search, so "booster_2" looks for "2". A key that
    // is not found ends at the coins too.
    constexpr std::string_view BOOSTER = "booster_";
    const BoosterTypes::Booster* booster =
        prize.starts_with(BOOSTER) ? BoosterTypes::find(prize.substr(BOOSTER.size())) : nullptr;
    return booster ? booster->picture : prize == OfferType::PRIZE_TYPE_LIVES ? "ImageHeart" : "ImageCoins2";
}

void OffersReward::showPrize(const StepsVO& step, Container& plate) {
    plate.setVisible(!step.prize.empty());
    if (step.prize.empty())
        return;
    const PrizeVO& prize = step.prize.front();
    // The plate may hold several of these pictures at once, so each one found is switched on or
    // off. Names that the plate lacks are passed over.
    std::vector<std::string_view> pictures{"ImageHeart", "ImageCoins2"};
    for (const BoosterTypes::Booster& booster : BoosterTypes::BOOSTERS)
        pictures.emplace_back(booster.picture);
    for (const std::string_view name : pictures)
        if (const auto picture = plate.find(name))
            picture->setVisible(name == pictureOf(prize.type));
    if (const auto count = std::dynamic_pointer_cast<Text>(plate.find("txt")))
        count->setText(std::to_string(prize.count));
}

void OffersReward::assignView() {
    constexpr float HEART_SCALE = 1.01f;
    const StepsVO shown = step();
    attach<ZButton>("BtnTake").click([this] { hide(); });
    showPrize(shown, container("Pack"));
    DisplayObject& heart = part("Pack.ImageHeart");
    // The factor applies to the scale that the drawing gave the heart: 0.5 becomes 0.505.
    heart.setScale(heart.scaleX() * HEART_SCALE);
    part("Stage.Cat").setVisible(shown.image_icon.empty());
    if (shown.image_icon.empty())
        return;
    auto& picture = attach<ImageLoader>("ContainerImage");
    picture.clipToSquare = false;
    picture.setFit(true);
    picture.setUrl(shown.image_icon);
}

void OffersReward::updateTexts() {
    translate("tfTitle", "offer_reward_title");
    translate("BtnTake.txt", "gift_take_btn");
    text("txt").setText(StepsVO::getText(step().text_json, languageManager()->currentLanguageCode()));
}

void OffersReward::onHideComplete() {
    showOthers(arguments());
}
