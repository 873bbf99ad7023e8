/*
 * Shows the ladder of daily presents and takes today's as soon as the dialog has come in, without
 * waiting for a button. assignView() draws the plates from DailyRewardModel, onShowComplete()
 * sends the request, and rewardTaken() ticks the plate once the server has agreed. The buttons
 * merely close the dialog, with or without a post to friends. A dialog opened because a present
 * was due checks this again before it comes in and before it asks the server.
 */
#include "features/presents/DailyRewardDialog.h"

#include "core/Log.h"
#include "features/presents/DailyRewardModel.h"
#include "hud/friends/ShareBox.h"
#include "hud/friends/Sharing.h"
#include "match3/match/BoosterTypes.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

std::string plateOf(const RewardItemVO& reward) {
    return "ItemBonus" + std::to_string(reward.day);
}

}

void DailyRewardDialog::assignView() {
    const auto& model = *getModel<DailyRewardModel>();
    // Both buttons do the same; close() looks at the tick box to know whether to share.
    attach<ZButton>("BtnTake").click([this] { close(); });
    attach<ZButton>("ButtonTellSocial").click([this] { close(); });
    _share = &attach<ShareBox>("CheckTell");
    keep(_share->on(CheckBox::CHANGE, [this] { showButtons(); }));
    showButtons();

    // The marks are cleared first, since without an active reward the loop below touches no plate.
    // A day the drawing has no plate for is passed over.
    for (int day = DailyRewardModel::FIRST_DAY; day <= DailyRewardModel::LAST_DAY; ++day)
        for (const char* mark : {".CheckBox", ".Today"})
            part("ItemBonus" + std::to_string(day) + mark).setVisible(false);
    if (const RewardItemVO* active = model.activeReward())
        for (const RewardItemVO& reward : model.rewardItemVOArray())
            if (hasPart(plateOf(reward)))
                showReward(reward, active->day, model.timeUnlockBonus() > 0);
}

// With today 3 and its present taken, days 1 to 3 are ticked and day 3 is also marked as today.
// Before it is taken, only days 1 and 2 are ticked.
void DailyRewardDialog::showReward(const RewardItemVO& reward, int today, bool isTodayTaken) {
    const std::string plate = plateOf(reward);
    part(plate + ".Today").setVisible(reward.day == today);
    part(plate + ".CheckBox").setVisible(reward.day < today || (reward.day == today && isTodayTaken));
    text("tfCount" + std::to_string(reward.day) + ".txt").setText("x" + std::to_string(reward.count));
    showIcon(reward);
}

void DailyRewardDialog::showIcon(const RewardItemVO& reward) {
    const bool isCoins = reward.type == "coins";
    // An unknown type or booster is logged and leaves its plate without a picture; the day, the
    // count and the marks stand nevertheless.
    if (!isCoins && reward.type != "booster")
        return Log::error(LOG, this, "(setIcon) Unknown reward type", reward.type);
    const BoosterTypes::Booster* booster = BoosterTypes::find(reward.id);
    const char* picture = isCoins ? "ImageResourceCoin" : booster ? booster->picture : "";
    const auto texture = assetManager()->getTexture(picture);
    if (!texture)
        return Log::error(LOG, this, "(setIcon} Unknown booster id", reward.id);
    Container& box = container("ContainerImage" + std::to_string(reward.day));
    const Rect room = box.ownBounds();
    const auto icon = std::make_shared<Image>(texture);
    // With the pivot in its middle, the icon stays centred in the box when it is scaled. Only the
    // height is fitted: an icon 160 high in a box of 80 gets the scale 0.5.
    icon->setPivot({icon->width() / 2, icon->height() / 2});
    icon->setPosition(room.center());
    icon->setScale(room.height / icon->height());
    box.add(icon);
}

void DailyRewardDialog::updateTexts() {
    translate("tfTitle", "daily_bonus_1");
    translate("txt", "daily_bonus_3");
    translate("IconPrize.tfPrize.tfPrize", "super_prize");
    translate("BtnTake.txt", "next_btn");
    translate("ButtonTellSocial.txt", "share_btn");
    translate("CheckTell.tfCheckBox", "share_btn");
    const RewardItemVO* active = getModel<DailyRewardModel>()->activeReward();
    for (int day = DailyRewardModel::FIRST_DAY; day <= DailyRewardModel::LAST_DAY; ++day) {
        const std::string label = "ItemBonus" + std::to_string(day) + ".tfDay.txt";
        if (active && active->day == day)
            translate(label, "duration_today");
        else
            translate(label, "day_number_text", {day});
    }
}

// Whoever shares leaves by sharing.
void DailyRewardDialog::showButtons() {
    part("ButtonTellSocial").setVisible(_share->checked());
    part("BtnTake").setVisible(!_share->checked());
    part("BtnClose").setVisible(!_share->checked());
}

// While it waited for its turn another player may have come, who has no present.
bool DailyRewardDialog::isTooLate() const {
    // Only a request with isDue is held to this. Once the dialog has come in the answer is no, so
    // taking the present does not make it too late.
    return !hasComeIn() && arguments().isDue && !getModel<DailyRewardModel>()->canShow();
}

void DailyRewardDialog::callShowStart() {
    if (isTooLate())
        return hide(true);
    // From here on isPossible() is false, so the present is not offered again until the player
    // changes.
    getModel<DailyRewardModel>()->isShowed = true;
    DialogFor::callShowStart();
}

void DailyRewardDialog::onShowComplete() {
    // A dialog that has come in before does not ask for the present a second time.
    if (hasComeIn() || isTooLate())
        return;
    getModel<DailyRewardModel>()->fetchRewardList(forShowing([this](const ServerAnswer& answer) {
        if (answer.ok())
            rewardTaken();
    }));
}

// activeReward() is asked anew, yet names the same day whether or not the model has moved on. If
// day 3 was due, the server may now speak of day 4 with a wait, and the day before that is 3
// again.
void DailyRewardDialog::rewardTaken() {
    const RewardItemVO* reward = getModel<DailyRewardModel>()->activeReward();
    if (!reward || !hasPart(plateOf(*reward)))
        return;
    part(plateOf(*reward) + ".CheckBox").setVisible(true);
    Statistics::track(StatisticsEvents::DAILY_BONUS_COLLECTED,
                      {{"userXP", 0},
                       {"itemAmount", reward->count},
                       {"itemType", reward->type},
                       {"itemName", "x" + std::to_string(reward->count)}});
}

void DailyRewardDialog::close() {
    // The tick is read before hide(), so that the choice does not depend on what becomes of the
    // view.
    const bool isShared = _share->checked();
    hide();
    if (isShared)
        Sharing::post("daily_bonus", Json::object());
}
