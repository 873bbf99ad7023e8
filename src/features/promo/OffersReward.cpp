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
#include "server/Timestamp.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

#include <charconv>

namespace {

constexpr std::string_view BOOSTER = "booster_";
constexpr const char *COINS = "coins", *LIVES = "lives", *STOCK = "user_boosters";
constexpr std::pair<std::string_view, const char*> PICTURES[] = {{"booster_1", "ImagesBooster_1"},
                                                                 {"booster_2", "ImagesBooster_2"},
                                                                 {"booster_3", "ImagesBooster_3"},
                                                                 {LIVES, "ImageHeart"},
                                                                 {COINS, "ImageCoins2"}};

// None: infinitely many, for a while.
void addLives(int count, const StuffShopModel& shop, Json& save) {
    constexpr int HALF_AN_HOUR = 1800;
    Json& profile = saveSections::object(save, saveSections::PROFILE);
    const int lives = ObjectUtil::integer(profile, "life"), most = ObjectUtil::integer(profile, "max_life");
    if (count == 0) {
        const StuffItem item = shop.getInfiniteLifeStuffItemVO();
        profile["infinite_life_expires"] = Timestamp::time() + (item ? item->durationSec : HALF_AN_HOUR);
    }
    profile["life"] = std::max(lives, count == 0 ? most : std::min(most, lives + count));
    if (ObjectUtil::integer(profile, "life") >= most)
        saveSections::setNextLife(save, 0);
}

void addBoosters(const StuffItemVO& item, int count, Json& save) {
    Json& stock = saveSections::list(save, STOCK);
    const std::string id = std::to_string(item.id);
    for (Json& record : stock)
        if (ObjectUtil::text(record, "booster_id") == id) {
            record["amount"] = ObjectUtil::integer(record, "amount") + count;
            return;
        }
    stock.push_back({{"booster_id", item.id}, {"amount", count}, {"name", item.name}});
}

void addPrize(const PrizeVO& prize, const StuffShopModel& shop, Json& save) {
    if (prize.type == COINS) {
        Json& profile = saveSections::object(save, saveSections::PROFILE);
        profile["coins"] = ObjectUtil::integer(profile, "coins") + prize.count;
    } else if (prize.type == LIVES) {
        addLives(prize.count, shop, save);
    } else if (prize.type.starts_with(BOOSTER)) {
        const std::string_view number = std::string_view(prize.type).substr(BOOSTER.size());
        int id = 0;
        std::from_chars(number.data(), number.data() + number.size(), id);
        if (const StuffItem item = shop.getBoosterStuffItemVOByID(id))
            addBoosters(*item, prize.count, save);
    }
}

}

void OffersReward::give(SystemManager& systemManager, const std::vector<StepsVO>& steps) {
    GameServerManager& server = systemManager.getController<ServerConnection>()->gameServerManager();
    const StuffShopModel& shop = systemManager.getController<ShopController>()->stuffShopModel();
    Json save = server.getOfflineSave();
    for (const StepsVO& step : steps) {
        Log::log(LOG, "presents for step", step.id);
        for (const PrizeVO& prize : step.prizes)
            addPrize(prize, shop, save);
    }
    Json changed = {{saveSections::PROFILE, saveSections::object(save, saveSections::PROFILE)},
                    {STOCK, saveSections::list(save, STOCK)}};
    if (!server.isGuest())
        changed["lost_connection"] = "1"; // the network's server has to hear of this save
    server.saveOfflineSave(changed, true);
    if (server.isGuest())
        server.synchronize();
    else
        server.syncOnline();
    systemManager.dialogManager()->show(OffersPresent{steps});
}

void OffersReward::showPrize(const StepsVO& step, Container& plate) {
    plate.setVisible(!step.prizes.empty());
    if (step.prizes.empty())
        return;
    const PrizeVO& prize = step.prizes.front();
    const auto known =
        std::ranges::find(PICTURES, prize.type, &std::pair<std::string_view, const char*>::first);
    const std::string_view shown = known == std::end(PICTURES) ? "ImageCoins2" : known->second;
    for (const auto& [type, name] : PICTURES)
        if (const auto picture = plate.find(name))
            picture->setVisible(name == shown);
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
    picture.fit = true;
    picture.setUrl(step.imageIcon);
}

void OffersReward::updateTexts() {
    translate("tfTitle", "offer_reward_title");
    translate("BtnTake.txt", "take_btn_1");
    text("txt").setText(
        StepsVO::getText(arguments().steps.back().text, languageManager()->currentLanguageCode()));
}

void OffersReward::onHideComplete() {
    std::vector<StepsVO> others = arguments().steps;
    others.pop_back();
    if (!others.empty())
        dialogManager()->show(OffersPresent{std::move(others)});
}
