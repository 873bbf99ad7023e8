/*
 * Brings presents from the offers server into the player's save and tells under which id the
 * player is known there. checkRewards() runs after an answer and after a change of the shop's
 * table: it collects the done steps, giveReward() puts their prizes into the save, and one dialog
 * shows them together. checkDoneOffer() goes the other way: it reports what the player has reached
 * here and shows only a greeting. When the player changes, the offers are forgotten.
 */
#include "features/promo/offers/OffersHelper.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersReward.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "server/offline/SaveEditor.h"
#include "services/MobileController.h"
#include "services/MobileDeviceModel.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

// A prize of 0 lives stands for endless ones, for a while.
static void addPrize(const PrizeVO& prize, SaveEditor& save) {
    using namespace OfferType;
    // In seconds, and used only where the shop has no such item.
    constexpr int HALF_AN_HOUR = 1800;
    if (prize.type == PRIZE_TYPE_COINS) {
        save.addCoins(prize.count);
    } else if (prize.type == PRIZE_TYPE_LIVES && prize.count == 0) {
        const Json& item = save.shopItem("infinite_life_30");
        save.addEndlessLives(item.is_null() ? HALF_AN_HOUR : ObjectUtil::integer(item, "duration"));
    } else if (prize.type == PRIZE_TYPE_LIVES) {
        save.addLives(prize.count);
    } else if (prize.type.starts_with(PRIZE_TYPE_BOOSTER)) {
        // The number after the prefix names the booster: "booster_2" with a count of 5 adds five
        // of number 2. A type that fits no branch adds nothing.
        save.addBoosters(ObjectUtil::toInteger(prize.type.substr(PRIZE_TYPE_BOOSTER.size())), prize.count);
    }
}

// The answer and the shop's table can come in either order, so both lead to checkRewards(), and
// the later one gives the presents.
OffersHelper::OffersHelper(SystemManager& systemManager)
    : _systemManager(systemManager),
      _offers(*systemManager.getModel<Offers>()),
      _answerListener(_offers.on(Offers::ANSWERED, [this] { checkRewards(); })),
      _playerListener(systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                          [this] { _offers.forget(); })),
      // The table is one section of an answer, whose other sections would overwrite a present given at once.
      _tableListener(
          systemManager.getController<ShopController>()->stuffShopModel().on(StuffShopModel::CHANGE, [this] {
              _systemManager.clock().call(0, _alive.guard([this] { checkRewards(); }));
          })) {}

// Any named network counts here except "no" and "vk".
bool OffersHelper::isMobileFacebook() {
    const std::string& network = AppConfig::socialNetwork();
    return !network.empty() && network != "no" && network != "vk";
}

// The network's id comes first, unless that of the phone is asked for. On an iPhone whose player
// isn't signed in to the game service the result is "", so callers must be ready for that.
std::string OffersHelper::getUserId(bool isOfPhone) const {
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    if (!isOfPhone && isMobileFacebook())
        return mobile.social().fbGetTokenForBusiness();
    // An iPhone tells its games no id of its own; there the phone's network of players has one.
    if (!Device::isIOS())
        return MobileDeviceModel::tovuUniqueID();
    return mobile.gameService().authenticated() ? mobile.gameService().uid() : "";
}

int OffersHelper::getUserLevel() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level();
}

void OffersHelper::checkDoneOffer() {
    if (auto steps = _offers.checkDoneOffer(getUserLevel()); !steps.empty())
        giveGreeting(std::move(steps));
}

void OffersHelper::giveGreeting(std::vector<StepsVO> steps) {
    // Logged first, as the next line moves the steps away.
    Log::log(LOG, this, "OffersHelper :: giveReward (giveGreeting)", steps.size(), "steps");
    _systemManager.dialogManager()->show(OffersGreeting{std::move(steps)});
}

// Step 2 of offer 7 becomes "7:2". Presents are remembered under this key with "offer-" before it,
// so another format would let old presents be given again.
static std::string presentOf(const StepsVO& step) {
    return std::to_string(step.offer_id) + ":" + std::to_string(step.step_id);
}

// Presents wait for the shop's table, without which there are no boosters. The offers server never hears that
// one was given and may name it again at the next start, so the save remembers.
void OffersHelper::checkRewards() {
    // This test must come before getRewardSteps(), which marks the steps as rewarded: without the
    // table they would be used up there, and the next call wouldn't bring them again.
    if (!_systemManager.getController<ShopController>()->stuffShopModel().isLoaded())
        return;
    // Earlier versions remembered it for all players of the phone.
    const Json& older = Machine::current().store.group(Offers::STORE).get("rewarded");
    std::vector<StepsVO> steps = _offers.model().getRewardSteps();
    // The older record has the bare key, without "offer-", and may be absent.
    std::erase_if(steps,
                  [&](const StepsVO& step) { return older.is_object() && older.contains(presentOf(step)); });
    giveReward(steps);
}

void OffersHelper::giveReward(const std::vector<StepsVO>& steps) {
    GameServerManager& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    std::vector<StepsVO> given;
    for (const StepsVO& step : steps) {
        const std::string present = "offer-" + presentOf(step);
        const auto addPrizes = [&](SaveEditor& save) {
            Log::log(LOG, this, "MobileServerManager :: giveOffersReward, step_id =", step.step_id);
            for (const PrizeVO& prize : step.prize)
                addPrize(prize, save);
        };
        // hasGot() keeps a present from being given twice, also when the list itself names a step
        // again. Only what give() accepted reaches the dialog.
        if (!server.hasGot(present) && server.give(present, addPrizes))
            given.push_back(step);
    }
    if (!given.empty())
        _systemManager.dialogManager()->show(OffersPresent{given});
}

void OffersHelper::debugCheckRewards() {
    constexpr const char* TEXT = "<RU>Test text</RU>";
    StepsVO sample{.step_id = 2,
                   .quest = StepsVO::LEVEL,
                   .quest_count = 5,
                   .image_icon = "https://cdn.paper-theatre.example/cdn/offers/quests/2.png",
                   .text_json = TEXT,
                   .complete_text_json = TEXT,
                   .prize = {{"booster_2", 5}, {OfferType::PRIZE_TYPE_COINS, 333}}};
    // Each is a new one, also in the next run.
    GameServerManager& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    // The id starts at the default of -1 and goes down until the key is free: if "offer--1:2" is
    // taken, "offer--2:2" is tried next.
    while (server.hasGot("offer-" + presentOf(sample)))
        --sample.offer_id;
    giveReward({sample});
}
