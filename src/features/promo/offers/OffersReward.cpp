#include "features/promo/offers/OffersReward.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"

#include <algorithm>

namespace {

struct PrizePicture {
    std::string_view type, name;
};

// The last one also stands for every kind that has no picture of its own.
constexpr PrizePicture PRIZE_PICTURES[] = {{"booster_1", "ImagesBooster_1"},
                                           {"booster_2", "ImagesBooster_2"},
                                           {"booster_3", "ImagesBooster_3"},
                                           {OfferType::PRIZE_TYPE_LIVES, "ImageHeart"},
                                           {OfferType::PRIZE_TYPE_COINS, "ImageCoins2"}};

}

void OffersReward::showPrize(const StepsVO& step, Container& plate) {
    plate.setVisible(!step.prize.empty());
    if (step.prize.empty())
        return;
    const PrizeVO& prize = step.prize.front();
    const PrizePicture* shown = std::ranges::find(std::begin(PRIZE_PICTURES), std::end(PRIZE_PICTURES) - 1,
                                                  prize.type, &PrizePicture::type);
    for (const PrizePicture& kind : PRIZE_PICTURES)
        if (const auto picture = plate.find(kind.name))
            picture->setVisible(&kind == shown);
    if (const auto count = std::dynamic_pointer_cast<Text>(plate.find("txt")))
        count->setText(std::to_string(prize.count));
}

void OffersReward::assignView() {
    constexpr float HEART_SCALE = 1.01f;
    const StepsVO shown = step();
    attach<ZButton>("BtnTake").click([this] { hide(); });
    showPrize(shown, container("Pack"));
    DisplayObject& heart = part("Pack.ImageHeart");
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
