/*
 * Builds the table of deeds: for each the server call to watch, the change expected in the sums of
 * a save, and the function that begins it. Small factories bind a level, a product or a request
 * and return a function on the robot, so that a row reads as data. Where a deed needs a certain
 * state, the row's prepare makes it first, in the phone's save, in the server's record or by
 * entering a level, and what that changes is not part of the expected sums. The amounts fit a save
 * as makeVeteran leaves it.
 */
#include "plays/ledger/Deeds.h"

#include "features/event/EventLocationController.h"
#include "features/presents/DailyRewardModel.h"
#include "features/presents/ViralQuest.h"
#include "features/promo/offers/OffersHelper.h"
#include "game/boosters/BoostersController.h"
#include "heroes/HeroesController.h"
#include "shop/WheelModel.h"
#include "social/MailModel.h"

namespace {

using Act = std::function<void(Bookkeeper&)>;

// Level 5 is the one for which the veteran has power against a villain, so beginning it takes
// "power in 5" from 20 to 0. Level 12 is the first one not yet won, so winning it raises both the
// wins and the level.
constexpr int LEVEL = 5, NEXT_LEVEL = 12, EVENT_LEVEL = 1'000'010'001, EVENT_REWARD = 1'000'010'005;

// ---- Levels

Act enter(int level) {
    return [level](Bookkeeper& robot) { robot.enter(level); };
}

Act enterEvent() {
    // The level may be entered once the controller knows a final level, and the player has to be
    // marked as being in the event before that.
    return [](Bookkeeper& robot) {
        robot.until("the event's levels are there", [&] {
            return robot.system().getController<EventLocationController>()->finalLevel() > 0;
        });
        robot.system().getModel<EventLocationModel>()->setIsInEventLocation(true);
        robot.enter(EVENT_LEVEL);
    };
}

// Ends the level that the row's prepare has entered, without playing a move. That entry has cost a
// life before the sums are taken, so the row expects it back as 1: from 5 to 4 in prepare, and to
// 5 again here.
void win(Bookkeeper& robot) {
    constexpr int SCORE = 5000, STARS = 2;
    robot.game().keepWin();
    robot.game().gameWin(SCORE, STARS);
}

// Losing and leaving both bring nothing, because the life was already spent when prepare entered
// the level.
Act leave(bool isLost) {
    return [isLost](Bookkeeper& robot) { robot.game().exitGame(isLost); };
}

// ---- The shop

Act buyForCoins(const char* type, int id, PurchasePlace place = PurchasePlace::GENERAL) {
    // The item is looked up when the deed runs, since the shop belongs to the robot. Of the type
    // just the pointer is kept, so it must be a literal or something else that outlives the table.
    return [=](Bookkeeper& robot) {
        const StuffShopModel& shop = robot.shop().stuffShopModel();
        robot.shop().buyStuff({.item = shop.getStuffItemVOByIDFromArrayByType(id, type), .place = place});
    };
}

// The level goes along as text and decides whose power grows: the row expects "power in 15". Its
// prepare empties the veteran's boss_power beforehand.
void buyPowerAgainstAVillain(Bookkeeper& robot) {
    robot.shop().buyStuff(
        {.item = robot.shop().stuffShopModel().getStuffItemVOByNameFromServiceArray("damage_2"),
         .userLevel = "15"});
}

// Two kinds in a single call, for 23 coins together. The viral resource is the one that the row
// counts as "resource 6".
void buyAnAcornAndTwoYarns(Bookkeeper& robot) {
    const StuffShopModel& shop = robot.shop().stuffShopModel();
    robot.shop().buyStuffMultiple({.items = {{shop.getStuffItemVOByIDFromArrayByType(1, "resource"), 1},
                                             {shop.getViralResourceStuffItemVO(), 2}}});
}

// If the store's sheet doesn't appear within five seconds, payInStore gives up quietly and nothing
// is paid, so this also ends where a disturbance keeps the store away.
Act buyForMoney(const char* product) {
    return [product](Bookkeeper& robot) {
        robot.shop().buyForCash(product);
        robot.payInStore();
    };
}

// Leaves 3 of 5 lives, which is room for the two of BuyLives and the one of Video.
void loseTwoLives(Bookkeeper& robot) {
    robot.changeAll([](Json& save) { save["profile"]["life"] = 3; });
}

// ---- Presents

Act ask(const char* method, const Json& values = Json::object()) {
    // Sends the bare request, past the models that the game would use for it, and doesn't wait for
    // the answer.
    return [=](Bookkeeper& robot) {
        robot.system().getController<ServerConnection>()->apiRequest(method, values);
    };
}

// Changes the server's record alone. Unlike changeAll, no reload follows, so the phone isn't told
// of it here.
Act onServer(const std::function<void(Json& record)>& change) {
    return [change](Bookkeeper& robot) { robot.changeOnServer(change); };
}

void takeDailyPresent(Bookkeeper& robot) {
    robot.system().getModel<DailyRewardModel>()->fetchRewardList([](const ServerAnswer&) {});
}

// The prize is made up here and not fetched, so 33 coins and 5 of booster 2 must agree with the
// row OffersPresent.
void giveOffersPresent(Bookkeeper& robot) {
    const StepsVO step{.step_id = 3, .offer_id = 1, .prize = {{"coins", 33}, {"booster_2", 5}}};
    robot.system().getController<OffersHelper>()->giveReward({step});
}

// Works on the reward that the row's prepare has put into the server's record under the same
// number.
void takeEventReward(Bookkeeper& robot) {
    robot.system().getModel<EventLocationModel>()->acceptReward(EVENT_REWARD, [](const ServerAnswer&) {});
}

// Replaces the whole mail by two letters whose id equals their type, because the row accepts them
// as 1 and 52. They end a day from now, so they are still valid when the deed runs.
void addLetters(Json& record) {
    constexpr int GIFT = 1, RESOURCE = 52;
    record["mail"] = Json::array();
    for (const int type : {GIFT, RESOURCE})
        record["mail"].push_back({{"id", type},
                                  {"type", type},
                                  {"user_from", "gretel"},
                                  {"soc_request_id", "0"},
                                  {"back_reward", 0},
                                  {"ends", DateUtil::unixTime() + 86400}});
}

// A guest who has some of everything, on the phone of somebody whose account is new.
void leaveAllToTheGuest(Bookkeeper& robot) {
    // The order matters, as changeAll works on whoever plays: the guest must be playing both when
    // the guest's save is emptied and when it is filled. In between the account plays once on this
    // phone. The login then brings it the veteran less the newcomer: 1000 coins, 11 wins, and 12 -
    // 1 = 11 levels.
    robot.playAs("no");
    robot.changeAll(makeNewcomer);
    robot.changeOnServer([](Json& record) { makeNewcomer(record["save"]); });
    robot.playAs("fb");
    robot.playAs("no");
    robot.changeAll(makeVeteran);
}

// Uses up the turn that prepare has put into owed_spins. The prize depends on who answers: 30
// coins from the server, or a bow where the game answers itself, which is why the row has two sets
// of sums.
void turnWheel(Bookkeeper& robot) {
    robot.system().getModel<WheelModel>()->rollWheel();
}

}

const std::vector<Deed>& allDeeds() {
    using enum Deed::Needs;
    // The fields are given by position, so a row that needs a prepare has to spell out needs and
    // isFinal before it, even where they have their default values. Connect also fills the last
    // field: the guest loses what can be handed over, but not the level or the wins.
    static const std::vector<Deed> DEEDS = {
        {"Begin", "level/start", {{"lives", -1}, {"power in 5", -20}}, enter(LEVEL)},
        {"Win",
         "level/end",
         {{"lives", 1}, {"wins", 1}, {"level", 1}},
         win,
         NOTHING,
         true,
         enter(NEXT_LEVEL)},
        {"Lose", "level/end", {}, leave(true), NOTHING, true, enter(LEVEL)},
        {"Leave", "level/end", {}, leave(false), NOTHING, true, enter(LEVEL)},
        {"BeginInEvent", "event/startlevel", {{"lives", -1}}, enterEvent()},
        {"WinInEvent", "event/endlevel", {{"lives", 1}, {"wins", 1}}, win, NOTHING, true, enterEvent()},
        {"LeaveInEvent", "event/endlevel", {}, leave(false), NOTHING, true, enterEvent()},

        {"BuyMirror", "shop/buy", {{"coins", -59}, {"booster 2", 1}}, buyForCoins("booster", 2)},
        {"BuyLives",
         "shop/buy",
         {{"coins", -29}, {"lives", 2}},
         buyForCoins("service", 2),
         NOTHING,
         false,
         loseTwoLives},
        {"BuyEndlessLives", "shop/buy", {{"coins", -39}, {"endless lives", 1}}, buyForCoins("service", 6)},
        {"BuyVip", "shop/buy", {{"coins", -49}, {"VIP", 3}}, buyForCoins("service", 4)},
        {"BuyCharge", "shop/buy", {{"coins", -29}, {"skill 5", 270}}, buyForCoins("skills", 5)},
        {"BuyPower",
         "shop/buy",
         {{"coins", -35}, {"power in 15", 20}},
         buyPowerAgainstAVillain,
         NOTHING,
         false,
         [](Bookkeeper& robot) { robot.changeAll([](Json& save) { save["boss_power"] = Json::object(); }); }},
        {"BuyMoves",
         "shop/buy",
         {{"coins", -29}},
         buyForCoins("service", 1, PurchasePlace::LEVEL),
         NOTHING,
         false,
         enter(LEVEL)},
        {"BuyResources",
         "shop/buymultiple",
         {{"coins", -23}, {"resource 1", 1}, {"resource 6", 2}},
         buyAnAcornAndTwoYarns},
        {"UseBow",
         "main/removebooster",
         {{"booster 1", -1}},
         [](Bookkeeper& robot) {
             robot.system().getController<BoostersController>()->withdrawBooster("1", [](bool) {});
         }},
        {"RaiseHero",
         "heroes/levelup",
         {{"hero 3", 1}, {"resource 3", -5}, {"resource 6", -1}},
         [](Bookkeeper& robot) { robot.system().getController<HeroesController>()->levelUpHero("cat"); }},

        {"PayCoins", "payment/pay", {{"coins", 25}}, buyForMoney("coins_pack_25"), CONNECTION, true},
        {"PayStarterPack",
         "payment/pay",
         {{"coins", 135}, {"booster 1", 2}, {"booster 2", 2}, {"booster 3", 2}, {"starter packs", 1}},
         buyForMoney("starter_pack"),
         CONNECTION,
         true},
        {"PayTurn", "payment/pay", {{"turns", 1}}, buyForMoney("wheel"), CONNECTION, true},

        {"TurnWheel",
         "wheel-fortune/rollwheel",
         {{"turns", -1}, {"coins", 30}},
         turnWheel,
         NOTHING,
         false,
         [](Bookkeeper& robot) { robot.changeAll([](Json& save) { save["owed_spins"] = 1; }); },
         {{"turns", -1}, {"booster 1", 1}}},
        {"TakePrize",
         "wheel-fortune/takeprize",
         {{"prizes", -1}, {"coins", 60}},
         ask("wheel-fortune/takeprize"),
         NOTHING,
         true,
         [](Bookkeeper& robot) {
             // A prize counts as 1 while wheel_prize is an object, so taking it shows as -1. The
             // coins follow the count of 60, not the id.
             robot.changeAll(
                 [](Json& save) { save["wheel_prize"] = {{"type", "coins"}, {"id", 15}, {"count", 60}}; });
         }},
        {"DailyPresent", "main/acceptdailybonus", {{"coins", 10}}, takeDailyPresent, SERVER},
        {"NewsGift", "main/acceptgift", {{"coins", 10}}, ask("main/acceptgift", {{"id", 1}}), SERVER},
        {"Quest",
         "quest/setreward",
         {{"coins", 50}},
         [](Bookkeeper& robot) { robot.system().getModel<ViralModel>()->acceptReward(); },
         SERVER,
         false,
         onServer([](Json& record) { record["invited"] = {"kai", "alice"}; })},
        {"Letters",
         "mail/accept",
         {{"coins", 5}, {"resource 6", 1}},
         [](Bookkeeper& robot) { robot.system().getModel<MailModel>()->acceptMultiplyMails({1, 52}); },
         SERVER,
         false,
         onServer(addLetters)},
        {"Chest",
         "resource/openchest",
         {{"resource 3", 5}, {"resource 6", 1}, {"chest 1", 1}},
         ask("resource/openchest", {{"location", 1}}),
         NOTHING,
         false,
         [](Bookkeeper& robot) {
             robot.changeAll([](Json& save) {
                 // This win is added before the sums are taken, so the row lists the chest and its
                 // contents but no win.
                 save["user_levels"].push_back({{"level", 10005}, {"score", 5000}, {"stars", 1}});
             });
         }},
        {"EventReward",
         "event/acceptreward",
         {{"booster 1", 2}, {"booster 3", 1}, {"resource 3", 30}},
         takeEventReward,
         SERVER,
         false,
         onServer([](Json& record) {
             // The key is the reward's number as text, the same that takeEventReward asks for.
             record["event"] = {{std::to_string(EVENT_REWARD), Json::array({{{"type", "booster"}}})}};
         })},
        {"OffersPresent",
         "mobile-sync/online",
         {{"coins", 33}, {"booster 2", 5}},
         giveOffersPresent,
         NOTHING,
         true},
        {"Connect",
         "auth",
         {{"coins", 1000},
          {"level", 11},
          {"wins", 11},
          {"booster 1", 4},
          {"booster 2", 4},
          {"booster 3", 4},
          {"resource 1", 20},
          {"resource 2", 20},
          {"resource 3", 20},
          {"resource 6", 20},
          {"power in 5", 20}},
         [](Bookkeeper& robot) { robot.mobile().socialLogIn("fb"); },
         NOTHING,
         false,
         leaveAllToTheGuest,
         {},
         {{"coins", -1000},
          {"booster 1", -4},
          {"booster 2", -4},
          {"booster 3", -4},
          {"resource 1", -20},
          {"resource 2", -20},
          {"resource 3", -20},
          {"resource 6", -20},
          {"power in 5", -20}}},
        {"Video", "main/addLifeAdv", {{"lives", 1}}, ask("main/addLifeAdv"), NOTHING, false, loseTwoLives},
    };
    return DEEDS;
}
