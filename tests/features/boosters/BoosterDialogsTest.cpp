// The dialogs that give and sell boosters and charges, with the game's own drawings.
#include "features/boosters/BoosterDialogs.h"
#include "features/GuestWithHeroes.h"
#include "features/boosters/ChargingHeroSkillDialog.h"
#include "game/boosters/BoostersController.h"
#include "game/boosters/NewBoosters.h"
#include "social/SocialPostings.h"

namespace {

// Adds the boosters controller, which needs the game play controller that TestDialogs has already
// registered, and the dialogs for charging, discovering and buying.
struct BoosterDialogsTest : testing::Test, GuestWithHeroes {
    BoosterDialogsTest() {
        systemManager.registerController(std::make_shared<BoostersController>(
            systemManager, *systemManager.getController<TQSwapGamePlayController>()));
        dialogs().bind<ChargingHeroSkillDialog>();
        dialogs().bind<BoosterDiscoveredDialog>();
        dialogs().bind<BuyBoosterDialog>();
    }
};

}

TEST_F(BoosterDialogsTest, ASkillIsChargedForCoins) {
    heroes().setActivatedHero("girl");
    skills().setCurrentHeroActiveSkillsCount(HeroTypes::USEFUL_SKILL, 20);
    open(ChargeHeroSkill{true});
    look("charge");
    EXPECT_EQ(words("BtnChargingMoney.txt"), "29");
    // The dialog is already open when the new list comes, so its price has to follow without being
    // opened again.
    systemManager.getController<ShopController>()->stuffShopModel().update(
        Json::array({{{"type", "skills"}, {"id", 4}, {"name", "redhat_2"}, {"price", 45}}}));
    EXPECT_EQ(words("BtnChargingMoney.txt"), "45") << "a new price list has come";
    press("BtnChargingMoney");
    // 100 coins less the new price of 45, not the 29 shown at first.
    EXPECT_EQ(coins(), 55);
    EXPECT_EQ(skills().currentHeroActiveSkillsCount(HeroTypes::USEFUL_SKILL),
              skills().currentHeroActoveSkillsData(HeroTypes::USEFUL_SKILL)->count);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(BoosterDialogsTest, EachNewBoosterIsAnnouncedAndGivenOnce) {
    auto& boosters = *systemManager.getController<BoostersController>();
    // The check goes by the player's present level: at 20 it announces nothing, at 3 it announces
    // the Magic Bow.
    NewBoosters::checkForOpenedBooster(systemManager, boosters.shopItems());
    EXPECT_FALSE(dialogs().currentDialog());
    know(3, 100);
    NewBoosters::checkForOpenedBooster(systemManager, boosters.shopItems());
    wait(2);
    ASSERT_TRUE(sees<BoosterDiscovered>());
    look("booster");
    EXPECT_EQ(words("tfBooster"), "Magic Bow");
    press("BtnClose");
    const int given = boosters.getBoosterByID("1").amount();
    EXPECT_GT(given, 0);
    NewBoosters::checkForOpenedBooster(
        systemManager,
        boosters.shopItems()); // the game was killed before the player had read this
    EXPECT_EQ(boosters.getBoosterByID("1").amount(), given);
}

TEST_F(BoosterDialogsTest, BoostersThatOpenTogetherAreAnnouncedOneAfterTheOther) {
    const auto& items = systemManager.getController<BoostersController>()->shopItems();
    // The request carries the booster to show and those still waiting; each press of BtnClose
    // brings the next until none is left.
    open(BoosterDiscovered{items[0], {items[1], items[2]}});
    for (const char* name : {"Magic Bow", "Magic Mirror", "Magic Lamp"}) {
        ASSERT_TRUE(sees<BoosterDiscovered>()) << name;
        EXPECT_EQ(words("tfBooster"), name);
        press("BtnClose");
    }
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(BoosterDialogsTest, BoostersAreOfferedInTurn) {
    // The turn moves on with each offer, even when nothing is bought, and begins again after
    // three: the fourth offer is the Magic Mirror once more.
    for (const char* name : {"Magic Mirror", "Magic Lamp", "Magic Bow", "Magic Mirror"}) {
        open(BuyBooster{});
        EXPECT_EQ(words("tfTitle"), name);
        press("BtnClose");
    }
    open(BuyBooster{});
    look("buy_booster");
    // Adds up all three boosters, so that the check does not depend on whose turn it is.
    const auto stock = [this] {
        auto& boosters = *systemManager.getController<BoostersController>();
        return boosters.getBoosterByID("1").amount() + boosters.getBoosterByID("2").amount() +
               boosters.getBoosterByID("3").amount();
    };
    const int before = stock();
    press("BtnChargingMoney");
    EXPECT_EQ(stock(), before + 1);
    // The booster in turn cost 49 of the 100 coins.
    EXPECT_EQ(coins(), 51);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(BoosterDialogsTest, WhoeverLeavesTheCoinShopCanTryAgain) {
    // Without coins, the button that pays has to lead to the coin shop.
    know(20, 0);
    heroes().setActivatedHero("girl");
    for (const ShowRequest& offer : {ShowRequest(BuyBooster{}), ShowRequest(ChargeHeroSkill{true})}) {
        open(offer);
        // Two rounds are needed: a button that stayed locked after its first press would pass the
        // first round and fail in the second.
        for (int times = 0; times < 2; ++times) {
            press("BtnChargingMoney");
            ASSERT_TRUE(sees<CashShop>()) << offer.type().name();
            dialogs().hide<CashShop>();
            wait(1);
        }
        // The offer still stands after the shop has been left twice, and closes in the ordinary
        // way.
        press("BtnClose");
        EXPECT_FALSE(dialogs().currentDialog());
    }
}

TEST_F(BoosterDialogsTest, AGuestConnectsAndTellsFriendsOfANewBooster) {
    systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
    systemManager.getController<MobileController>()->initialize();
    know(3, 100);
    NewBoosters::checkForOpenedBooster(systemManager,
                                       systemManager.getController<BoostersController>()->shopItems());
    wait(2);
    // The same dialog first lets the guest connect and then offers to tell friends, so the two
    // presses must come in this order.
    press("ButtonEnerSocial");
    press("ButtonTellSocial");
    // The title comes from plainPostings: the key of the posting, then its needs filled with bow
    // and Magic Bow.
    EXPECT_EQ(told(), "discover_booster key=bow booster=Magic Bow");
}
