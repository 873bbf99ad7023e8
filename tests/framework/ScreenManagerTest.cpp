/*
 * Shows screens one after another, with and without a curtain dialog between them, and checks the
 * order in which views are assigned, shown and unassigned. The screens write into the shared
 * story, told() lets time pass and takes it, and seen() reads the layer for what is visible. A
 * change of screens needs time to pass after show(), so a look right after the call still finds
 * the old one.
 */
#include "framework/TestFramework.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Lobby {
    int hero = 0;
};
struct Game {
    int level = 0;
};
struct Home {};
struct Curtain {};

std::vector<std::string> story;

template <class Place> class TestScreen : public ScreenFor<Place> {
public:
    TestScreen() { this->setViewClassName("Screens." + name()); }
    // The name of the type with its namespaces cut off. Without a colon rfind gives npos, and npos
    // + 1 is 0, so the whole name stays.
    static std::string name() {
        std::string_view type = TypeKey::of<Place>().name();
        return std::string(type.substr(type.rfind(':') + 1));
    }

    // In the story "+" marks a view that was assigned, the bare name a screen that is fully shown,
    // and "-" a view that was taken away.
    void assignView() override { story.push_back("+" + name()); }
    void onShowComplete() override { story.push_back(name()); }
    void unassignView() override { story.push_back("-" + name()); }
};

// Covers the change of screens, and goes when the next one is there.
class CurtainDialog : public DialogFor<Curtain> {
public:
    CurtainDialog() { setViewClassName("Screens.Curtain"); }
    int displayLevel() const override { return 10; }
    bool isModal() const override { return false; }
    bool isSpinnerEnabled() const override { return false; }

private:
    // The curtain takes itself away as soon as the screen manager tells that a screen has been
    // shown.
    void assignView() override {
        keep(screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] { hide(); }));
    }
};

struct ScreenManagerTest : testing::Test, TestFramework {
    ScreenManagerTest() {
        addPack("Screens", R"({"name": "Screens", "c": [{"name": "Lobby", "cn": "gui::Container"},
            {"name": "Game", "cn": "gui::Container"}, {"name": "Home", "cn": "gui::Container"},
            {"name": "Curtain", "cn": "gui::Container"}]})");
        screens().bind<TestScreen<Lobby>>();
        screens().bind<TestScreen<Game>>();
        screens().bind<TestScreen<Home>>();
        dialogs().bind<CurtainDialog>();
        // The story is global and would carry over from the test before.
        story.clear();
    }
    // Empties the story as it returns it, so the next call tells just what came since.
    std::vector<std::string> told(double seconds = 3) {
        stage.wait(seconds);
        return std::exchange(story, {});
    }
    // What can be seen, the lowest first.
    std::vector<std::string> seen() {
        std::vector<std::string> names;
        for (auto& view : static_cast<Container&>(*systemManager.screensLayer()->at(0)).children())
            if (view->visible())
                names.push_back(view->name());
        return names;
    }
};

}

TEST_F(ScreenManagerTest, TheOldScreenStaysUntilTheNextIsThere) {
    screens().showPreviousScreen();
    EXPECT_FALSE(screens().currentScreen());
    screens().show(Lobby{3});
    EXPECT_THAT(told(), ElementsAre("+Lobby", "Lobby"));
    // The same screen with other arguments is no change, so no view is assigned or taken away.
    screens().show(Lobby{4});
    EXPECT_THAT(told(), IsEmpty());

    screens().show(Game{7});
    EXPECT_THAT(seen(), testing::Contains("Lobby"));
    EXPECT_THAT(told(), ElementsAre("+Game", "-Lobby", "Game"));
    EXPECT_EQ(screens().currentScreen()->request().arguments<Game>().level, 7);
    EXPECT_THAT(seen(), ElementsAre("Game"));

    screens().showPreviousScreen();
    EXPECT_THAT(told(), ElementsAre("+Lobby", "-Game", "Lobby"));
    // Going back does not bring the old arguments with it: hero is the default 0, neither 3 nor 4.
    EXPECT_EQ(screens().currentScreen()->request().arguments<Lobby>().hero, 0);
    // Game is the previous screen now, so going back twice swaps the two instead of walking
    // further back.
    screens().showPreviousScreen();
    EXPECT_THAT(told(), ElementsAre("+Game", "-Lobby", "Game"));
}

TEST_F(ScreenManagerTest, AScreenMayTakeItselfAway) {
    screens().show(Lobby{});
    told();
    screens().currentScreen()->hide(true);
    EXPECT_THAT(told(), ElementsAre("-Lobby"));
    screens().show(Game{});
    EXPECT_THAT(told(), ElementsAre("+Game", "Game"));
    EXPECT_THAT(seen(), ElementsAre("Game"));
}

TEST_F(ScreenManagerTest, WhoChangesHisMindSeesOnlyTheLastScreen) {
    screens().show(Lobby{});
    told();
    // The next wish comes at once or after the change has had a little time, so that it is broken
    // off at different points.
    for (double pause : {0.0, 0.005, 0.02}) {
        SCOPED_TRACE(pause);
        screens().show(Game{});
        stage.wait(pause);
        screens().show(Home{});
        stage.wait(pause);
        screens().show(Lobby{});
        told();
        EXPECT_THAT(seen(), ElementsAre("Lobby"));
        EXPECT_TRUE(screens().currentScreen()->isShown());
    }
}

TEST_F(ScreenManagerTest, ScreensChangeBehindTheCurtain) {
    screens().show(Lobby{});
    told();
    screens().preScreenHolder = TypeKey::of<Curtain>();
    screens().show(Game{});
    // Nothing has changed behind the curtain after 0.3 seconds, so Home can still take the place
    // of Game, whose view is never assigned. Game counts as the previous screen all the same.
    EXPECT_THAT(told(0.3), IsEmpty());
    screens().show(Home{});
    EXPECT_THAT(told(), ElementsAre("+Home", "-Lobby", "Home"));
    EXPECT_FALSE(dialogs().currentDialog());
    EXPECT_EQ(screens().previousScreenType(), TypeKey::of<Game>());

    // While the curtain goes up again, nobody would tell that it is down.
    screens().show(Game{});
    stage.wait(0.75);
    ASSERT_TRUE(dialogs().currentDialog()->isHiding());
    screens().show(Lobby{});
    told();
    EXPECT_THAT(seen(), ElementsAre("Lobby"));
}

TEST_F(ScreenManagerTest, AScreenThatIsHiddenWithoutANextOneStaysCurrentAndInSight) {
    screens().show(Lobby{});
    told();
    // Game is not the current screen, so this leaves Lobby alone.
    screens().hide<Game>();
    EXPECT_TRUE(screens().currentScreen()->isShown());
    screens().hide<Lobby>();
    EXPECT_FALSE(screens().currentScreen()->isShown());
    EXPECT_THAT(seen(), ElementsAre("Lobby"));
}
