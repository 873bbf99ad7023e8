// What is heard on the maps, whichever way the player came and however the phone was turned meanwhile.
#include "plays/map/Traveller.h"

#include "features/event/EventLocationController.h"
#include "framework/audio/AudioManager.h"

namespace {

// A Traveller that remembers which music began last and how often any has begun.
struct Listening : Traveller {
    Listening() : Traveller({.isLoggedIn = true, .level = 12, .programme = {.event = true}}) {
        // A stop clears the name but not the count, so the same piece stopped and begun again
        // still shows, as one more.
        _listeners.push_back(system().audioManager()->on(
            AudioManager::MUSIC_PLAY, [this](const std::string& name) { heard = name, ++count; }));
        _listeners.push_back(system().audioManager()->on(AudioManager::MUSIC_STOP,
                                                         [this](const std::string&) { heard = ""; }));
    }

    template <class Shown> void go() {
        screens().show(Shown{});
        arrive<Shown>("the next screen is there");
        closeDialogs();
    }

    std::string heard;
    int count = 0;

private:
    // Members of this class go before its base does, so these are gone before the game whose audio
    // manager they listen to.
    std::vector<Listener> _listeners;
};

}

TEST(Music, IsHeardAfterEveryWayToAMapAndPlaysOnWhileThePhoneTurns) {
    Listening robot;
    robot.openMap();
    // The name alone could not tell music that plays on from music begun again, as both end with
    // "lobby". So the count is taken before the two turns: if it was 3, it must still be 3 after
    // them.
    const auto check = [&](const char* way) {
        EXPECT_EQ(robot.heard, "lobby") << way;
        const int count = robot.count;
        robot.turn(768, 1024);
        robot.turn(1024, 768);
        robot.until("it has turned", [&] { return robot.isResting(); });
        EXPECT_EQ(robot.heard, "lobby") << way << ", turned";
        EXPECT_EQ(robot.count, count) << "it does not begin anew";
    };
    check("from the start");
    robot.go<EventLocation>();
    check("from map to map");
    robot.go<Lobby>();
    check("and back");
    robot.go<Home>();
    check("home");
    robot.go<Lobby>();
    check("from home");

    robot.screens().show(PlayLevel{11});
    robot.arrive<PlayLevel>("the level begins");
    // Only the name is compared for the level, not the count.
    EXPECT_EQ(robot.heard, "level");
    robot.turn(768, 1024);
    robot.until("it has turned", [&] { return robot.isResting(); });
    EXPECT_EQ(robot.heard, "level") << "another pack has the upright screen";
}

TEST(Music, IsHeardOnAMapThatWasTurnedBeforeItAppeared) {
    Listening robot;
    robot.until("everything rests", [&] { return robot.isResting(); });
    robot.screens().show(Lobby{});
    // Stops in the short time between the building of the view and the arrival of the screen. The
    // type is asked first, so that the pointer is used only when the map is the current screen.
    robot.until("its view is built", [&] {
        const Dialog* screen = robot.screens().currentScreen();
        return robot.screens().shows<Lobby>() && screen->isShowing() && screen->viewObject();
    });
    // Goes straight to the stage, so that the window changes at this very moment and the map has
    // yet to appear.
    robot.stage->resizeWindow(768, 1024);
    robot.arrive<Lobby>("the map is there");
    robot.stage.wait(1);
    EXPECT_EQ(robot.heard, "lobby");
}
