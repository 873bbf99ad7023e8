// The heroes at home, what they learn and what it costs, with the game's own drawings.
#include "features/GuestWithHeroes.h"
#include "features/home/HeroLevelUpDialog.h"
#include "features/home/HeroSkillsDialog.h"
#include "features/home/HomeScreen.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "services/BackKey.h"

namespace {

// Drives the home screen and the hero dialogs on a test stage by taps and presses, then reads back
// words, hero levels and coins. The fixture registers the controllers and binds the screens and
// dialogs, know() sets the player's level, coins and resources, and a test then walks in through
// goHome() or opens a dialog directly. The upgrade button leads to the level-up window when the
// resources suffice, and otherwise to the window that sells what is lacking. The plain map starts
// the lesson once it is fully shown, so beginLesson() has to create the lesson before it shows the
// map.
struct PlainMap : ScreenFor<Lobby> {
    PlainMap() { setViewClassName("PlainMap"); }
    void onShowComplete() override { HeroLevelUpTutorial::begin(*this); }
};

struct HomeTest : testing::Test, GuestWithHeroes {
    HomeTest() {
        systemManager.registerController(std::make_shared<BackKey>(systemManager));
        systemManager.registerController(std::make_shared<HeroSkillsDialogController>(systemManager));
        screens().bind<HomeScreen>();
        screens().bind<PlainMap>();
        dialogs().bind<HeroSkillsDialog>();
        dialogs().bind<NotEnoughResourcesDialog>();
        dialogs().bind<HeroLevelUpDialog>();
        // The pack bears the view class name that PlainMap sets, so the map is built from this
        // layout of one button.
        addPack("PlainMap",
                R"({"w": 2048, "h": 1536, "c": [{"n": "BtnHome", "x": 0.9, "y": 0.9, "w": 100, "h": 100,
                                "c": []}]})");
    }
    void goHome() {
        screens().show(Home{});
        // Gives up after 5000 steps of 0.1 without failing by itself. shows<Home>() is asked
        // first, so isShown() is put to the home screen and not to the one that is leaving.
        for (int step = 0; step < 5000 && !(screens().shows<Home>() && screens().currentScreen()->isShown());
             ++step)
            wait(0.1);
        wait(2);
    }
    DisplayObject& ofScreen(const std::string& path) {
        // The path has to exist, because its result is dereferenced unchecked; a screen whose view
        // is no GUIView throws at the cast.
        return *dynamic_cast<GUIView&>(*screens().currentScreen()->viewObject()).getChildByPath(path);
    }
    const TutorialController& beginLesson() {
        auto& lessons = *systemManager.getController<TutorialController>();
        lessons.createTutorial(std::make_shared<HeroLevelUpTutorial>(lessons));
        screens().show(Lobby{});
        wait(2);
        return lessons;
    }
    int levelOf(const char* hero) { return heroes().getHeroByName(hero)->level; }
};

}

TEST_F(HomeTest, OnlyHeroesWhoAreOpenTellOfTheirSkills) {
    goHome();
    look("home");
    stage.tap(ofScreen("ItemPersAll.ItemPers_2"));
    wait(1);
    EXPECT_FALSE(dialogs().currentDialog()) << "the pigs open at level 32";
    stage.tap(ofScreen("ItemPersAll.ItemPers_3"));
    wait(2);
    ASSERT_TRUE(sees<HeroSkills>());
    EXPECT_EQ(words("tfNamePers"), "Little Red Riding Hood");
    look("skills_girl");
    press("BtnClose");

    // The home screen is already up when the level rises, so the model has to be told to look at
    // the heroes again. Tests that call know() before goHome() do without this.
    know(32, 100);
    systemManager.getModel<HeroesModel>()->updateHero();
    stage.tap(ofScreen("ItemPersAll.ItemPers_2"));
    wait(2);
    ASSERT_TRUE(sees<HeroSkills>());
    EXPECT_EQ(words("tfNamePers"), "Three Little Pigs");
}

TEST_F(HomeTest, TheArrowsPassHeroesWhoAreNotOpen) {
    // The cat and the girl are open here and the pigs are not, so right from the girl passes the
    // pigs and comes round to the cat, and left goes back the same way.
    open(HeroSkills{HeroTypes::CAT_ID});
    press("BtnRight");
    EXPECT_EQ(words("tfNamePers"), "Little Red Riding Hood");
    press("BtnRight");
    EXPECT_EQ(words("tfNamePers"), "Puss in Boots");
    press("BtnLeft");
    EXPECT_EQ(words("tfNamePers"), "Little Red Riding Hood");
    press("BtnClose");
    // At level 5 the girl is closed too: asking for her shows the cat, and with no other open hero
    // the arrow goes.
    know(5, 100);
    open(HeroSkills{HeroTypes::GIRL_ID});
    EXPECT_EQ(words("tfNamePers"), "Puss in Boots");
    EXPECT_FALSE(part("BtnRight").visible());
}

TEST_F(HomeTest, AHeroWithAllThatItTakesLearns) {
    // Exactly the price of the cat's second level: 5 of "3" and 1 of "6". The stock therefore
    // falls to 0, and the 130 read below is what the next level asks for.
    know(20, 100, {{"3", 5}, {"6", 1}});
    open(HeroSkills{HeroTypes::CAT_ID});
    look("skills_cat");
    press("BtnSkillUp");
    wait(2);
    ASSERT_TRUE(sees<HeroLevelUp>());
    EXPECT_EQ(levelOf("cat"), 2);
    look("cat_learnt");
    press("BtnClose");
    wait(2);
    ASSERT_TRUE(sees<HeroSkills>());
    EXPECT_EQ(words("ItemResource_2.tfResourceCount"), "0/130");
}

TEST_F(HomeTest, AnUpgradeThatIsHeldWhileTheHeroChangesIsNobodys) {
    // Plenty of everything, so that a girl who stays at level 1 cannot be explained by a lack of
    // resources.
    know(20, 100, {{"2", 100}, {"3", 100}, {"6", 100}});
    open(HeroSkills{HeroTypes::CAT_ID});
    const Point finger = StageForTests::middle(part("BtnSkillUp"));
    // Finger 1 goes down on the cat's button and is lifted when the same spot already belongs to
    // the girl. The upgrade must be dropped then, not passed on to her.
    stage->touch(1, TouchPhase::BEGAN, finger);
    press("BtnRight");
    ASSERT_EQ(words("tfNamePers"), "Little Red Riding Hood");
    stage->touch(1, TouchPhase::ENDED, finger);
    wait(2);
    EXPECT_EQ(levelOf("girl"), 1);
}

TEST_F(HomeTest, WhatIsMissingCanBeBought) {
    // The upgrade takes 5 of "3" and 1 of "6". With 3 and 4 in stock, two of the first are
    // lacking, hence "x2", and the second place stays hidden.
    know(20, 100, {{"3", 3}, {"6", 4}});
    open(HeroSkills{HeroTypes::CAT_ID});
    press("BtnSkillUp");
    wait(1);
    ASSERT_TRUE(sees<NotEnoughResources>());
    look("one_missing");
    EXPECT_EQ(words("ResourcesNeed_1.tfCount"), "x2");
    EXPECT_FALSE(part("ResourcesNeed_2").visible());
    // Read before the press, since the button is gone once the purchase is through.
    const int price = std::stoi(words("BtnSkillUpMoney.tfCoin"));
    press("BtnSkillUpMoney");
    wait(2);
    EXPECT_EQ(coins(), 100 - price);
    EXPECT_EQ(levelOf("cat"), 2);
    EXPECT_TRUE(sees<HeroLevelUp>());
}

TEST_F(HomeTest, WhoeverCannotPayMayThinkItOver) {
    know(20, 0);
    open(NotEnoughResources{HeroTypes::GIRL_ID});
    look("both_missing");
    press("BtnSkillUpMoney");
    ASSERT_TRUE(sees<CashShop>());
    dialogs().hide<CashShop>();
    wait(1);
    ASSERT_TRUE(sees<NotEnoughResources>());
    press("BtnSkillUpMoney");
    EXPECT_TRUE(sees<CashShop>()) << "the button works again";
    dialogs().hide<CashShop>();
    wait(1);
    press("BtnClose");
    wait(2);
    EXPECT_TRUE(sees<HeroSkills>());
    EXPECT_EQ(levelOf("girl"), 1);
}

TEST_F(HomeTest, FriendsAreAskedOnlyForTheirResource) {
    // Here "3" is lacking and "6" suffices, so there is nothing to ask friends for. Below it is
    // the other way round, and the button appears.
    know(20, 0, {{"3", 0}, {"6", 1}});
    open(NotEnoughResources{HeroTypes::CAT_ID});
    EXPECT_FALSE(part("BtnAsk").visible());
    dialogs().hide<NotEnoughResources>(true);

    know(20, 0, {{"3", 5}, {"6", 0}});
    open(NotEnoughResources{HeroTypes::CAT_ID});
    EXPECT_TRUE(part("ButtonEnerSocial").visible());
    EXPECT_TRUE(part("BtnAsk").visible());
}

TEST_F(HomeTest, AGuestWhoConnectsForResourcesIsShownTheWayToFriends) {
    systemManager.getController<MobileController>()->initialize();
    // Both buttons connect a guest. Logging out at the end of a round makes the player a guest
    // again, without which the second button would be tried by someone already connected.
    for (const char* button : {"ButtonEnerSocial", "BtnAsk"}) {
        know(20, 0, {{"3", 0}, {"6", 0}});
        open(NotEnoughResources{HeroTypes::CAT_ID});
        press(button);
        ASSERT_TRUE(sees<NotEnoughResources>()) << button;
        EXPECT_FALSE(part("ButtonEnerSocial").visible());
        EXPECT_TRUE(part("BtnAsk").visible());
        dialogs().hide<NotEnoughResources>(true);
        systemManager.getController<MobileController>()->mobile().socialLogOut();
        wait(0.5);
    }
}

TEST_F(HomeTest, AnUpgradeThatTheServerRefusesCanBeAskedForAgain) {
    connect({}, 0);
    // This local name hides the fixture's heroes() until the end of the test; levelOf() still
    // reaches the method.
    std::ifstream heroes("content/configs/hero_config.json");
    save(Json::parse(heroes));
    know(20, 100, {{"3", 5}, {"6", 1}});
    http.answer("/heroes/levelup", {.body = R"({"error": "busy"})"});
    open(HeroSkills{HeroTypes::CAT_ID});
    press("BtnSkillUp");
    ASSERT_TRUE(sees<HeroSkills>());
    press("BtnSkillUp");
    // A button that stayed locked after the refusal would leave the count at 1.
    EXPECT_EQ(std::ranges::count(http.requests(), "/heroes/levelup", &TestRequest::path), 2);
    EXPECT_EQ(levelOf("cat"), 1);
}

TEST_F(HomeTest, TheBackKeyLeadsToTheMap) {
    goHome();
    systemManager.getController<BackKey>()->press();
    wait(2);
    EXPECT_TRUE(screens().shows<Lobby>());
}

// The lesson

TEST_F(HomeTest, ALessonLeadsFromTheMapToTheCatsFirstUpgrade) {
    // Enough for the cat's first upgrade, so the lesson can run to its end instead of breaking off
    // for want of resources.
    know(20, 100, {{"3", 5}, {"6", 1}});
    const TutorialController& lessons = beginLesson();
    EXPECT_EQ(lessons.getCurrentTutorial()->currentStep(), HeroLevelUpTutorial::MAP);
    goHome();
    look("lesson_home");
    EXPECT_EQ(lessons.getCurrentTutorial()->currentStep(), HeroLevelUpTutorial::HOME);
    stage.tap(ofScreen("ItemPersAll.ItemPers_3"));
    wait(1);
    EXPECT_FALSE(dialogs().currentDialog()) << "it is about the cat";
    stage.tap(ofScreen("ItemPersAll.ItemPers_1"));
    wait(2);
    look("lesson_skills");
    // The lesson holds the window open: closing it has no effect until the upgrade is done.
    press("BtnClose");
    EXPECT_TRUE(sees<HeroSkills>());
    press("BtnSkillUp");
    wait(2);
    EXPECT_EQ(levelOf("cat"), 2);
    EXPECT_FALSE(lessons.getCurrentTutorial());
}

TEST_F(HomeTest, TheLessonEndsWhereTheChestBroughtTooLittle) {
    // Nothing of "6" is there, so the upgrade cannot be paid. The lesson has to let go at that
    // point, or it would hold a player who cannot do what it asks.
    know(20, 0, {{"3", 5}});
    const TutorialController& lessons = beginLesson();
    goHome();
    stage.tap(ofScreen("ItemPersAll.ItemPers_1"));
    wait(2);
    press("BtnSkillUp");
    wait(1);
    EXPECT_TRUE(sees<NotEnoughResources>());
    EXPECT_FALSE(lessons.getCurrentTutorial());
}

TEST_F(HomeTest, TheHeroesStayWhenThePhoneIsTurned) {
    know(32, 100);
    goHome();
    // First upright, then wide and low. The dialog is closed in each round so that the next tap
    // reaches the home screen again.
    for (const Point window : {Point{720, 1280}, Point{1280, 600}}) {
        stage->resizeWindow(int(window.x), int(window.y));
        wait(3);
        look("home_" + std::to_string(int(window.x)));
        stage.tap(ofScreen("ItemPersAll.ItemPers_1"));
        wait(2);
        EXPECT_TRUE(sees<HeroSkills>());
        press("BtnClose");
    }
}

TEST_F(HomeTest, OnlyAnOpenHeroHasLockedSkills) {
    auto& skills = *systemManager.getController<HeroSkillsDialogController>();
    // The controller is asked without any window. A closed hero reports no locked skill; once
    // level 32 opens the pig, its second skill counts as locked.
    skills.setHero(HeroTypes::getId("pig"));
    EXPECT_FALSE(skills.isSkillLockedForHeroLevel(2));
    know(32, 100);
    EXPECT_TRUE(skills.isSkillLockedForHeroLevel(2));
}
