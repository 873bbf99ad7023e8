/*
 * Builds one list that pairs a name with a ready request for each kind of dialog, so that a panel
 * can make a button of every pair. The few values the requests need are fetched first from the
 * shop and the player's friends; the rest are fixed examples or the defaults of the request's
 * type. Nothing is shown here: a dialog appears when the caller hands its request to the dialog
 * manager.
 */
#include "developer/DialogsList.h"

#include "core/SystemManager.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/presents/ViralQuest.h"
#include "features/prompts/StartPopupController.h"
#include "features/shop/UpdatedCashShopDialog.h"
#include "framework/dialogs/ConnectionError.h"
#include "hud/SystemDialogs.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

// Call it once ShopController and PlayerController are registered, since both are used without a
// test for null. Each call makes the list anew, so its shop items are those of that moment.
std::vector<DialogExample> dialogExamples(SystemManager& systemManager) {
    const StuffShopModel& shop = systemManager.getController<ShopController>()->stuffShopModel();
    const auto& friends = systemManager.getController<PlayerController>()->appFriendIDVec();
    // A player may have no friends in the game, and front() must not be called on an empty list.
    const std::string someFriend = friends.empty() ? "" : friends.front();
    // Fetched once as a copy, because two entries below show the same booster.
    const StuffItem booster = shop.getBoosterStuffItemVOByID(1);
    // An empty list of scores, held by a shared pointer as the request expects it.
    const auto scores = std::make_shared<const Json>(Json::array());
    // The labels have to be literals, as DialogExample keeps only the pointer. Disconnected stands
    // here twice, once with isConnected set and once with its default.
    return {
        {"DisconnectDialog True", Disconnected{.isConnected = true}},
        {"DisconnectDialog False", Disconnected{}},
        {"AskLifeFriendDialog", AskLives{}},
        {"ViralDialog", ViralQuest{}},
        {"InviteFriendDialog", InviteFriends{}},
        {"AskResourceFriendDialog", AskResources{}},
        {"LOSINGDIALOGMOVES", OutOfMoves{2, "plus5"}},
        {"DefeatDialog", Defeat{1}},
        {"ExitGameDialog", ExitGame{}},
        {"OverCombinationsDialog", OverCombinations{}},
        {"UpdatedMailDialog", Mail{}},
        {"MailDialog", EventMail{}},
        {"ExitDialog", LeaveLevel{}},
        {"BuyLifesDialog", BuyLife{}},
        {"FirstPaidDialog", FirstPurchase{}},
        {"VIPDialog", BuyVip{shop.getVIP30DayStuffItemVO()}},
        {"BuyGoodsDialog", BuyGoods{shop.getAdditionalMovesStuffItemVO()}},
        {"FbConnectDialog", FbConnect{}},
        {"DailyDialog", DailyReward{}},
        {"BeatFriendRecordDialog", BeatFriendRecord{1, scores}},
        {"RateGameDialog", RateGame{}},
        {"ActionDialog", ShopSale{}},
        {"PermissionDialog", AskPermission{}},
        {"CashShopDialog", CashShop{}},
        {"UpdatedCashShopDialog", PagedCashShop{}},
        {"FinishLocationDialog", FinishLocation{1}},
        {"OvertakeFriend", OvertakeFriend{someFriend, 1}},
        {"winDialog", Victory{1, 4200, 2}},
        {"EnterToPointDialog", EnterLevel{1}},
        {"EnterToPointEpochDialog", EnterBossLevel{1}},
        {"HeroLevelUpDialog", HeroLevelUp{}},
        {"HeroSkillsDialog", HeroSkills{}},
        {"NotEnoughResourcesDialog", NotEnoughResources{}},
        {"ChargingHeroSkillDialog", ChargeHeroSkill{}},
        {"BoosterDiscoveredDialog", BoosterDiscovered{booster}},
        {"BuyBoosterDialog", BuyBooster{booster}},
        {"StarterPackSaleDialog", StarterPack{}},
        {"PayPromoDialog", PromotionPack{}},
        {"EventDialog", EventInvitation{}},
        {"InfoDialog", EventInformation{}},
        {"AwardDialog", EventAward{}},
        {"WheelOfFortuneDialog", WheelOfFortune{}},
        {"NewsDialog", News{}},
        {"ReferrerRewardDialog", ReferrerReward{}},
        {"LikeUsDialog", LikeUs{}},
        {"LocationPromoDialog", LocationPromo{}},
        {"PopupCrossPromo2", BannerPromo{}},
        {"PopupCrossPromo3", OffersPromo{}},
        {"LoadOriginContentDialog", LoadOriginContent{}},
        {"ConnectionErrorDialog", ConnectionError{}},
        {"DuplicateGameStartedDialog", DuplicateGameStarted{}},
    };
}
