/*
 * Pays out the prizes of completed offer steps and shows them to the player, with one dialog for
 * each step. give() first books the prizes into the save and then opens the dialog with the whole
 * list. The dialog shows the last step, and once it has closed it opens another with that step
 * taken off, until none is left. The button that takes the present thus only closes the dialog.
 * showPrize() is also used by the offers dialog, which has the same kind of plate.
 */
#include "features/promo/OffersReward.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

namespace {

constexpr std::string_view BOOSTER = "booster_";
constexpr const char *COINS = "coins", *LIVES = "lives";
constexpr std::pair<std::string_view, const char*> PICTURES[] = {{"booster_1", "ImagesBooster_1"},
                                                                 {"booster_2", "ImagesBooster_2"},
                                                                 {"booster_3", "ImagesBooster_3"},
                                                                 {LIVES, "ImageHeart"},
                                                                 {COINS, "ImageCoins2"}};

// No lives at all stand for endless ones, for a while.
void addPrize(const PrizeVO& prize, SaveEditor& save) {
    constexpr int HALF_AN_HOUR = 1800;
    if (prize.type == COINS) {
        save.addCoins(prize.count);
    } else if (prize.type == LIVES && prize.count == 0) {
        // The shop's item sets how long the endless lives last; without it they last 1800 seconds.
        const Json& item = save.shopItem("infinite_life_30");
        save.addEndlessLives(item.is_null() ? HALF_AN_HOUR : ObjectUtil::integer(item, "duration"));
    } else if (prize.type == LIVES) {
        save.addLives(prize.count);
    } else if (prize.type.starts_with(BOOSTER)) {
        // The number follows the prefix: "booster_2" leaves "2", so boosters of kind 2 are added.
        // A type that fits no branch adds nothing.
        save.addBoosters(ObjectUtil::toInteger(prize.type.substr(BOOSTER.size())), prize.count);
    }
}

}

void OffersReward::give(SystemManager& systemManager, const std::vector<StepsVO>& steps) {
    GameServerManager& server = systemManager.getController<ServerConnection>()->gameServerManager();
    server.change([&](SaveEditor& save) {
        for (const StepsVO& step : steps) {
            Log::log(LOG, "MobileServerManager :: giveOffersReward, step_id =", step.id);
            for (const PrizeVO& prize : step.prizes)
                addPrize(prize, save);
        }
        // The mark is set inside the same change as the prizes, and a guest's save goes without
        // it.
        if (!server.isGuest())
            save.sections()[saveSections::AUTONOMIC] = 1;
    });
    systemManager.dialogManager()->show(OffersPresent{steps});
}

void OffersReward::showPrize(const StepsVO& step, Container& plate) {
    plate.setVisible(!step.prizes.empty());
    if (step.prizes.empty())
        return;
    // Only the first prize is drawn, while give() goes through all those of a step.
    const PrizeVO& prize = step.prizes.front();
    const auto known =
        std::ranges::find(PICTURES, prize.type, &std::pair<std::string_view, const char*>::first);
    // A type missing from the table is drawn as coins.
    const std::string_view shown = known == std::end(PICTURES) ? "ImageCoins2" : known->second;
    // The other pictures are hidden as well, because the offers dialog reuses one plate for page
    // after page.
    for (const auto& [type, name] : PICTURES)
        if (const auto picture = plate.find(name))
            picture->setVisible(name == shown);
    // As in addPrize(), 0 lives mean endless ones; 5 coins read "x5".
    if (const auto count = std::dynamic_pointer_cast<Text>(plate.find("txt")))
        count->setText(prize.type == LIVES && prize.count == 0 ? "∞" : "x" + std::to_string(prize.count));
}

void OffersReward::assignView() {
    attach<ZButton>("BtnTake").click([this] { hide(); });
    const StepsVO& step = arguments().steps.back();
    showPrize(step, container("Prize"));
    part("Stage.Cat").setVisible(step.imageIcon.empty());
    if (step.imageIcon.empty())
        return;
    auto& picture = attach<ImageLoader>("Stage.ContainerImage");
    picture.clipToSquare = false;
    picture.setFit(true);
    picture.setUrl(step.imageIcon);
}

void OffersReward::updateTexts() {
    translate("tfTitle", "offer_reward_title");
    translate("BtnTake.txt", "take_btn_1");
    text("txt").setText(
        StepsVO::getText(arguments().steps.back().text, languageManager()->currentLanguageCode()));
}

// Steps 4, 5 and 6 come up as 6, 5 and 4, each after the former dialog has gone.
void OffersReward::onHideComplete() {
    std::vector<StepsVO> others = arguments().steps;
    others.pop_back();
    if (!others.empty())
        dialogManager()->show(OffersPresent{std::move(others)});
}
