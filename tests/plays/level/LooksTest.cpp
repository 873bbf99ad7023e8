// With FILMS=1: pictures of a level, the home and their dialogs in every shape of window.
#include "plays/level/Veteran.h"

#include "features/home/NotEnoughResourcesDialog.h"

struct Window {
    int width, height;
    const char* language;
};

// The robot is optional because its window comes from GetParam(), which is known only in SetUp,
// and because nothing should be started when the test is skipped.
struct Looks : testing::TestWithParam<Window> {
    void SetUp() override {
        // A skip in SetUp also keeps the test's body from running, so the bodies may use the robot
        // without asking whether it is there.
        if (!std::getenv("FILMS"))
            GTEST_SKIP() << "only with FILMS=1";
        robot.emplace(RobotSetup{.hasBackstage = false,
                                 .width = GetParam().width,
                                 .height = GetParam().height,
                                 .launchParameters = {{"language", GetParam().language}}});
    }
    void look(const std::string& name) {
        robot->stage.wait(1);
        // Only the width goes into the name, so two windows of the same width would overwrite each
        // other's pictures.
        robot->look("looks_" + std::to_string(GetParam().width) + "_" + name);
    }
    // The type of the request does two things: the request opens the dialog, and its type tells
    // whether that dialog is the one on the screen.
    template <class Request> void lookAt(const std::string& name, Request request) {
        robot->dialogs().show(request);
        robot->until("the dialog is there", [&] { return robot->sees<Request>(); });
        look(name);
        robot->closeDialogs();
    }

    std::optional<Veteran> robot;
};

TEST_P(Looks, OfALevel) {
    robot->practise("pig");
    robot->press("BtnBoostersMirror");
    robot->touch({2, 2});
    look("booster");
    // The booster is put back and the board has come to rest before the skill is taken, so that
    // each picture shows one of them alone.
    robot->press("BtnCancel");
    robot->rest();
    robot->stage.wait(1);
    robot->press("ItemSpell1");
    look("skill");
    robot->skills().cancelCurrentActiveSkill();
    robot->rest();
    lookAt("charge", ChargeHeroSkill{true});
    lookAt("buy_booster", BuyBooster{});
    robot->game().exitGame();
    robot->until("the map is there", [&] { return !robot->level() && robot->isResting(); });
    robot->closeDialogs();
    robot->begin(30, "girl");
    look("boss");
}

TEST_P(Looks, OfTheHome) {
    robot->save({{"profile", {{"level", 9}, {"coins", 500}, {"life", 5}, {"max_life", 5}}}});
    robot->screens().show(Home{});
    robot->until("the home is there", [&] { return robot->screens().shows<Home>() && robot->isResting(); });
    robot->closeDialogs();
    look("home");
    // The same home for a player of level 44 with three of five lives, to compare with level 9
    // above.
    robot->save({{"profile", {{"level", 44}, {"coins", 500}, {"life", 3}, {"max_life", 5}}}});
    robot->closeDialogs();
    look("home_later");
    lookAt("skills", HeroSkills{HeroTypes::GIRL_ID});
    lookAt("not_enough", NotEnoughResources{HeroTypes::GIRL_ID});
    lookAt("level_up", HeroLevelUp{HeroTypes::PIG_ID, 2});
}

TEST_P(Looks, OfTheLessonOfSkills) {
    robot->save({{"color_skills", {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}}}});
    robot->begin(3);
    for (int step = 1; robot->isLearning(); ++step) {
        look("lesson_" + std::to_string(step));
        if (step != 3) // the coins are only looked at
            robot->learn();
        // Step 3 gets no touch and is simply waited through; the end of the lesson also ends the
        // wait.
        robot->until("the next step",
                     [&] { return !robot->isLearning() || robot->board().currentTutorialStep > step; });
    }
}

INSTANTIATE_TEST_SUITE_P(InEveryWindow, Looks,
                         testing::Values(Window{1024, 768, "ru"}, Window{1280, 720, "en"},
                                         Window{720, 1280, "ru"}));
