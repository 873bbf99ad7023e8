// The way from the end of a secret path through its treasure to a hero's first upgrade, in the real program.
#include "plays/level/Veteran.h"
#include "plays/map/Traveller.h"

#include "features/home/NotEnoughResourcesDialog.h"
#include "framework/layouts/GUIView.h"
#include "framework/texts/LanguageManager.h"
#include "platform/text/Text.h"

TEST(Home, TheFirstTreasureLeadsToTheCatsFirstUpgrade) {
    constexpr int LAST_OF_PATH = 10005;
    Veteran robot;
    Json heroes = robot.server().getOfflineSave()["heroes"], won;
    // Only the level of each hero is overwritten, while the rest of the record stays as the
    // offline save gave it. The upgrade at the end must therefore lead from 1 to exactly 2.
    for (Json& hero : heroes)
        hero["level"] = 1;
    // The loop stops one short of LAST_OF_PATH: 10001 to 10004 are saved as won, and 10005 is left
    // to be played here.
    for (int level = 10001; level < LAST_OF_PATH; ++level)
        won.push_back({{"level", level}, {"score", 5000}, {"stars", 1}});
    robot.save({{"profile", {{"level", 9}, {"coins", 500}, {"life", 5}, {"max_life", 5}}},
                {"heroes", heroes},
                {"user_levels", won}});
    robot.addPractice(
        {{"id", LAST_OF_PATH}, {"count", 2}, {"objectives", {{{"type", 0}, {"requirementCount", 3}}}}});
    robot.begin(LAST_OF_PATH);
    robot.score();
    robot.until("the level is won", [&] { return robot.sees<Victory>(); });
    robot.press("BtnClose");
    // The lobby may already be shown while something still moves on it, so both conditions must
    // hold before the next picture and press.
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
    robot.look("treasure"); // the chest opens by itself
    robot.until("the lesson shows the way", [&] { return robot.lessons().isActivated(); });
    robot.stage.wait(1);
    robot.look("way_home");
    robot.press("BtnHome");
    // The tutorial is dereferenced without a check. That works because the wait above for
    // isActivated() has already made sure that there is one.
    robot.until("the cat is shown", [&] { return robot.lessons().getCurrentTutorial()->currentStep() == 2; });
    robot.stage.wait(2);
    robot.look("lesson_cat");
    robot.press("ItemPers_1");
    robot.until("his skills are shown",
                [&] { return robot.lessons().getCurrentTutorial()->currentStep() == 3; });
    robot.stage.wait(1);
    robot.look("lesson_upgrade");
    robot.press("BtnSkillUp");
    robot.until("he is proud", [&] { return robot.sees<HeroLevelUp>(); });
    robot.stage.wait(0.5);
    robot.look("proud");
    EXPECT_EQ(robot.heroes().getHeroByName("cat")->level, 2);
    EXPECT_FALSE(robot.lessons().hasAnyTutorial());

    robot.press("BtnClose");
    // The proud dialog and the skills beneath it both close by a BtnClose. Without this wait the
    // second press could meet the first dialog again.
    robot.until("his skills are shown again", [&] { return robot.sees<HeroSkills>(); });
    robot.press("BtnClose");
    robot.stage.wait(1);
    robot.press("BtnBackHomelocation");
    robot.until("the map is there", [&] { return robot.screens().shows<Lobby>() && robot.isResting(); });
}

// Chests open once for guests, and fill again for others; the first one gives fish only the first time.
TEST(Home, TellsWhereThereReallyIsMoreOfWhatAHeroNeeds) {
    // The same three records serve a guest and a friend, so wherever the hint differs between
    // those rows, only the login can be the cause.
    const Json ALL_OPENED = {{{"location", 1}, {"timeout", -1}},
                             {{"location", 2}, {"timeout", -1}},
                             {{"location", 3}, {"timeout", -1}}};
    // The cat gets the event hint as soon as all is opened, logged in or not. For the girl the
    // login decides: the guest hint without it, the plain one with it. The first row is the
    // contrast, with no chest opened yet.
    const struct {
        bool isLoggedIn;
        int hero;
        Json opened;
        const char* hint;
    } CASES[] = {
        {false, HeroTypes::CAT_ID, Json::array(), "main_resource_hint"},
        {false, HeroTypes::CAT_ID, ALL_OPENED, "main_resource_hint_event"},
        {false, HeroTypes::GIRL_ID, ALL_OPENED, "main_resource_hint_guest"},
        {true, HeroTypes::CAT_ID, ALL_OPENED, "main_resource_hint_event"},
        {true, HeroTypes::GIRL_ID, ALL_OPENED, "main_resource_hint"},
    };
    for (const auto& [isLoggedIn, hero, opened, hint] : CASES) {
        // Each row gets a robot of its own, so no save, login or dialog of one case can colour the
        // next.
        Veteran robot({.isLoggedIn = isLoggedIn});
        robot.save({{"resources", {{"6", 500}}}, {"open_chests", opened}});
        robot.open(NotEnoughResources{hero});
        // A cast to a reference throws when the type is wrong, so a changed layout fails the test
        // here and isn't read through a null pointer.
        const auto& view = dynamic_cast<GUIView&>(*robot.dialogs().currentDialog()->viewObject());
        // The expected words are looked up by their key, so the test holds whatever the language
        // and wording are.
        EXPECT_EQ(dynamic_cast<Text&>(*view.getChildByPath("ResourcesNeed_1.txt")).text(),
                  robot.system().languageManager()->get(hint))
            << hint << (isLoggedIn ? " of a friend" : " of a guest");
        robot.look(hint);
    }
}

TEST(Home, HasADrawingOfItsOwnInABrowser) {
    Traveller robot({.level = 20});
    robot.openMap();
    // The change comes before BtnHome is pressed, so that the home is opened when the browser's
    // conditions already hold.
    robot.becomeBrowser({"ScreenHomelocation", "BgHomelocationH"},
                        {"CommonElements", "HeroSkins", "Tutorial", "AnimPersAndSkill_1",
                         "AnimPersAndSkill_2", "AnimPersAndSkill_3"});
    robot.press("BtnHome");
    robot.arrive<Home>("the home is there");
    robot.press("BtnSettings");
    robot.stage.wait(1);
    robot.look("home_browser");
    EXPECT_TRUE(robot.isInWindow("BtnFullscreen"));
    EXPECT_TRUE(robot.isInWindow("BtnBackHomelocation"));
    EXPECT_FALSE(robot.part("ScreenHomelocationV"));

    robot.press("BtnFullscreen");
    EXPECT_TRUE(robot.stage->fullScreen());
    // Both icons are checked, since a button that shows the new one without hiding the old would
    // pass with either check alone.
    EXPECT_TRUE(robot.part("IconFullscreenOff")->visible() && !robot.part("IconFullscreen")->visible());
}

TEST(Home, AWonLevelBringsTheCatAndTheBow) {
    Traveller robot({.level = 2});
    robot.openMap();
    robot.press("Point_2");
    robot.win();
    robot.press("BtnClose");
    // The news comes one dialog at a time, and each must be closed before the next is awaited:
    // first the cat, then the bow.
    robot.await<HeroLevelUp>("the cat joins");
    robot.look("cat_joins");
    robot.press("BtnClose");
    robot.await<BoosterDiscovered>("the bow is announced");
    robot.look("bow_discovered");
    robot.press("BtnClose");
    // This reads the save and not the screen: an announced bow must also be owned. An empty list
    // makes at(0) throw, which fails the test as well.
    EXPECT_EQ(robot.server().getOfflineSave()["user_boosters"].at(0)["name"], "bow");
}
