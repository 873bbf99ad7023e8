// Boosters, charges and heroes' levels are paid for at a server, which may be slow or refuse.
#include "plays/level/Veteran.h"

#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/layouts/GUIView.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"
#include "statistics/TrackedEvents.h"

#include <fstream>

namespace {

// A logged-in player with a chosen number of coins, a single piece of booster 1 and two empty
// charges. Phone and server start from the same state, so a balance may be checked on either side.
struct Payer : Veteran {
    explicit Payer(int coins) : Veteran(RobotSetup{.isLoggedIn = true}) {
        save({{"profile", {{"level", 44}, {"coins", coins}, {"life", 5}, {"max_life", 5}}},
              {"user_boosters", Json::array({{{"booster_id", 1}, {"amount", 1}}})},
              {"color_skills", {{"5", 0}, {"6", 0}}}});
        // This must follow save(), whose result it copies. Each top-level key of the offline save
        // replaces its namesake in the server's record, and keys that only the server has stay as
        // they are.
        changeOnServer([&](Json& record) { record["save"].update(server().getOfflineSave()); });
    }

    // Says whether the gem was hit.
    bool shoot(const std::function<void()>& whilePaying = [] {}) {
        // The gem is remembered before the shot, because afterwards the cell may be empty or hold
        // another gem.
        const GemPtr gem = cellAt({0, 0}).gemPtr();
        press("BtnBoostersBow");
        touch({0, 0});
        press("BtnAccept");
        // This runs after the booster is accepted and before the robot rests, so a caller can deal
        // with a dialog that the payment brings up.
        whilePaying();
        rest();
        // What a refusal leaves open is cleared away here, so that the next shot can start from
        // the bare board.
        closeDialogs();
        return gem->isDestroyed();
    }
};

}

TEST(Paying, ABoosterActsOnlyWhenItIsPaidFor) {
    Payer robot(40);
    const auto tracked = TrackedEvents::begin();
    robot.practise();
    // The only booster in stock is asked for, but the server's call is cancelled, so the gem must
    // stay. The same booster then works after mend().
    robot.spoil("main/removebooster", {Fault::CANCELLED});
    EXPECT_FALSE(robot.shoot());
    robot.mend();

    EXPECT_TRUE(robot.shoot());
    const Json withdrawal = robot.calls("main/removebooster").back();
    for (const char* key : {"booster_id", "amount", "social_id", "level"})
        EXPECT_TRUE(withdrawal.contains(key)) << key;
    // The shot was covered by the stock, so the 40 coins are untouched.
    EXPECT_EQ(robot.me().coins(), 40);

    EXPECT_TRUE(robot.shoot()) << "the second is bought";
    // 40 - 11 = 29 coins were paid for the second booster. The 11 left can't pay for a third at
    // that price, which is why the next shot ends in the cash shop.
    EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 11);

    EXPECT_FALSE(robot.shoot([&] {
        robot.until("coins are offered", [&] { return robot.sees<CashShop>(); });
        robot.press("BtnClose");
    }));
    EXPECT_EQ(robot.me().coins(), 11);
    const auto& uses = tracked->events["EVENT_BOOSTER_USED"];
    // Four shots were tried but only two hit, and just those are tracked. An ASSERT is needed
    // because uses[1] is read next.
    ASSERT_EQ(uses.size(), 2u);
    EXPECT_EQ(uses[1]["goldBalance"], 11);
    // The count of moves is still full after two boosters, so using one costs no move.
    EXPECT_EQ(uses[1]["movesRemaining"], Veteran::MOVES);
}

TEST(Paying, WaitsWhileASecondFingerMovesTheBoosterOrThePriceChanges) {
    Veteran robot;
    robot.practise();
    robot.press("BtnBoostersBow");
    robot.touch({0, 0});
    const Point apply = StageForTests::middle(*Robot::find(*robot.stage, "BtnAccept"));
    // Holds finger 0 on the button, makes the change and then lifts the finger. The result says
    // whether a bow was spent, which shows as an amount below 2, so the player must start with at
    // least two.
    const auto pressWhile = [&](const std::function<void()>& change) {
        robot.stage->touch(0, TouchPhase::BEGAN, apply);
        change();
        robot.stage->touch(0, TouchPhase::ENDED, apply);
        robot.stage.wait(0.2);
        return robot.boosters().getBoosterByID(BoosterTypes::BOOSTER_MAGIC_BOW).amount() < 2;
    };
    EXPECT_FALSE(pressWhile([&] { robot.stage->touch(1, TouchPhase::BEGAN, robot.middle({3, 3})); }));
    // The second finger has to leave the board before the next try, or that one would be disturbed
    // by it too and prove nothing about the price.
    robot.stage->touch(1, TouchPhase::ENDED, robot.middle({3, 3}));
    EXPECT_FALSE(pressWhile([&] {
        std::ifstream file("content/configs/mobile_shop.json");
        Json items = Json::parse(file)["shop_items"];
        for (Json& item : items)
            item["price"] = 7;
        // The new price of 7 arrives while the finger is still down, so the player would pay
        // something other than what was shown when the press began.
        robot.system().getController<ServerConnection>()->dispatchSections({{"shop_items", items}});
    }));
    // The counterpart of the two tries above: the same gesture without a change does spend a bow,
    // so they didn't fail for missing the button.
    EXPECT_TRUE(pressWhile([] {}));
}

TEST(Paying, AChargeIsBoughtOnceThoughTheWindowChangesMeanwhile) {
    Payer robot(100);
    robot.practise();
    robot.press("ItemSpell1");
    robot.until("the charge is offered", [&] { return robot.sees<ChargeHeroSkill>(); });
    // The three seconds of delay leave room to turn the window and tap again while the first
    // purchase is still under way.
    robot.spoil("shop/buy", {.kind = Fault::SLOW, .seconds = 3});
    robot.press("BtnChargingMoney");
    robot.turn(768, 1024);
    // The button is looked up anew, since the turn may have moved or rebuilt it.
    robot.stage.tap(*Robot::find(*robot.stage, "BtnChargingMoney"));
    robot.until("the dialog has gone", [&] { return !robot.dialogs().currentDialog(); });
    EXPECT_FALSE(robot.skills().cantUseSkill(HeroTypes::DESTROY_SKILL));
    EXPECT_EQ(robot.calls("shop/buy").size(), 1u);
}

TEST(Paying, WhatAHeroLacksIsBoughtAndHeLearns) {
    Payer robot(100'000);
    robot.screens().show(Home{});
    robot.until("the home is there", [&] { return robot.screens().shows<Home>() && robot.isResting(); });
    robot.closeDialogs();
    robot.turn(768, 1024);
    robot.press("ItemPers_3");
    EXPECT_EQ(robot.calls("heroes/get").size(), 1u) << "a turned phone asks nothing again";
    robot.press("BtnSkillUp");
    robot.until("something is missing", [&] { return robot.sees<NotEnoughResources>(); });
    const auto& dialog = dynamic_cast<GUIView&>(*robot.dialogs().currentDialog()->viewObject());
    const auto price = std::dynamic_pointer_cast<Text>(dialog.getChildByPath("BtnSkillUpMoney.tfCoin"));
    // The text is copied, because the label itself is read again after the purchase. The shared
    // pointer keeps that label alive even when its dialog has gone.
    const std::string paid = price->text();
    robot.press("BtnSkillUpMoney");
    robot.until("she is proud", [&] { return robot.sees<HeroLevelUp>(); });
    EXPECT_EQ(price->text(), paid) << "the next level's price flashes up";
    EXPECT_EQ(robot.heroes().getHeroByName("girl")->level, 3);
    EXPECT_EQ(robot.calls("shop/buymultiple").size(), 1u);
    EXPECT_TRUE(robot.logged.has("[ACHIEVEMENTS] /unlock Achievement GIRL_LEVEL_3"));

    robot.press("ButtonTellSocial");
    robot.until("her friends know", [&] { return robot.logged.has("Post was delivered successfully"); });
    robot.until("her skills are shown again", [&] { return robot.sees<HeroSkills>(); });
    EXPECT_FALSE(Robot::find(*robot.stage, "BtnSkillUp"));
}

// The answer that the last player waited for never comes to the next one.
TEST(Paying, WhoeverFollowsAPlayerWhoseHeroWasLearningCanTeachTheirOwn) {
    // With no coins the lesson can't be bought, so only the resources added on the server below
    // can pay for it.
    Payer robot(0);
    Mobile& phone = robot.system().getController<MobileController>()->mobile();
    robot.server().change([](SaveEditor& save) {
        for (int resource : {HeroTypes::PIG_ID, HeroTypes::GIRL_ID, HeroTypes::VIRAL_RESOURCE_ID})
            save.addResource(resource, 1000);
    });
    robot.stage.wait(3);
    robot.open(HeroSkills{HeroTypes::GIRL_ID});
    robot.spoil("heroes/levelup", {.kind = Fault::SLOW, .seconds = 5});
    robot.press("BtnSkillUp");
    phone.socialLogOut();
    // Six seconds outlast the five of the delay, so the answer to the first levelup falls due
    // while nobody is logged in.
    robot.stage.wait(6);
    robot.mend();
    phone.socialLogIn("fb");
    robot.until("a player is back", [&] { return robot.isLoggedIn(); });
    robot.closeDialogs();
    robot.open(HeroSkills{HeroTypes::PIG_ID});
    robot.press("BtnSkillUp");
    robot.await<HeroLevelUp>("they are proud");
}

TEST(Paying, WhatAHeroLacksIsBoughtOnceThoughTheDialogIsClosedAndOpenedMeanwhile) {
    Payer robot(100'000);
    robot.open(HeroSkills{HeroTypes::GIRL_ID});
    robot.press("BtnSkillUp");
    robot.await<NotEnoughResources>();
    robot.spoil("shop/buymultiple", {.kind = Fault::SLOW, .seconds = 5});
    robot.press("BtnSkillUpMoney");
    robot.press("BtnClose");
    robot.press("BtnSkillUp");
    robot.await<NotEnoughResources>();
    // The second tap falls within the five seconds of the first purchase, on a dialog that was
    // opened after it began.
    robot.stage.tap(*Robot::find(*robot.stage, "BtnSkillUpMoney"));
    robot.await<HeroLevelUp>();
    // The wait gives a second purchase time to show itself before the calls are counted.
    robot.stage.wait(6);
    EXPECT_EQ(robot.calls("shop/buymultiple").size(), 1u);
}

// The account that a guest connects in the middle of a level has its own progress.
TEST(Paying, NobodyIsSoldTheSkillOfAHeroWhomTheyLack) {
    Veteran robot(RobotSetup{});
    // The account has won level 1 only, so its progress is smaller than that of the guest who is
    // playing.
    robot.changeOnServer([](Json& record) {
        record["save"]["profile"]["level"] = 2;
        record["save"]["user_levels"] = {{{"level", 1}, {"score", 5000}, {"stars", 1}}};
    });
    robot.practise();
    // Without this the last check would pass even if the button had never been there.
    ASSERT_TRUE(Robot::find(*robot.stage, "ItemSpell1"));
    robot.system().getController<MobileController>()->mobile().socialLogIn("fb");
    robot.until("the account plays on", [&] { return robot.me().level() == 2; });
    // The level must still be running, or the button could be missing simply because the board has
    // gone.
    EXPECT_TRUE(robot.level());
    EXPECT_FALSE(Robot::find(*robot.stage, "ItemSpell1"));
}
