// The start screen and the lands as the real program shows them.
#include "hud/dialogs/Curtain.h"
#include "plays/map/Traveller.h"

namespace {

// Brings a player of the given level to the map and to rest: the lobby is shown, news that would
// cover the land is closed, and a second passes so that a test measures parts that have stopped
// moving.
struct OnTheMap : Traveller {
    explicit OnTheMap(int level, int width = 1024, int height = 768)
        : Traveller({.hasBackstage = false, .level = level, .width = width, .height = height}) {
        screens().show(Lobby{});
        arrive<Lobby>("the map is there");
        closeDialogs();
        stage.wait(1);
    }
};

}

TEST(Scenery, TheTitleIsWholeAndUncoveredInEveryWindow) {
    Traveller robot({.hasBackstage = false});
    robot.stage.wait(2);
    // Two usual shapes and two extreme ones, 4 to 1 and 1 to 4, where a layout made for usual
    // phones breaks first.
    for (const auto& [width, height] : {std::pair{1280, 720}, {2000, 500}, {500, 2000}, {720, 1280}}) {
        SCOPED_TRACE(width);
        robot.turn(width, height);
        // The title is looked up again after each turn, because the layout may have been built
        // anew.
        robot.until("the title is there", [&] { return robot.part("Title") != nullptr; });
        robot.stage.wait(0.5);
        robot.look("start_" + std::to_string(width));
        // Bounds are taken relative to the stage, so they can be compared with its edges and with
        // the button, whatever containers lie between.
        const Rect title = robot.part("Title")->bounds(&*robot.stage);
        EXPECT_GE(title.x, 0);
        EXPECT_LE(title.right(), robot.stage->stageWidth());
        // The title must end above the upper edge of the button, which is what uncovered means
        // here.
        EXPECT_LT(title.bottom(), robot.part("BtnPlay")->bounds(&*robot.stage).y);
    }
}

TEST(Scenery, TheLandTheCurtainAndADialogFitWindowsOfEveryShape) {
    OnTheMap robot(12);
    // Follows the pointer without a test, so the part has to be there. The waits before each use
    // see to that.
    const auto placeOf = [&](const char* name) { return robot.part(name)->bounds(&*robot.stage); };
    // With the least share of the window's width that the dialog takes.
    for (const auto& [width, height, share] :
         {std::tuple{2000, 500, 0.15}, {500, 2000, 0.85}, {720, 1280, 0.85}, {768, 1024, 0.6}}) {
        SCOPED_TRACE(width);
        robot.turn(width, height);
        robot.closeDialogs();
        // Read after each turn, because the size of the stage follows the window.
        const Rect window{0, 0, robot.stage->stageWidth(), robot.stage->stageHeight()};
        // Two opposite corners are enough: if both lie in the window, so does the rectangle
        // between them.
        const auto isWhole = [&](Rect place) {
            return window.contains(Point{place.x, place.y}) &&
                   window.contains(Point{place.right(), place.bottom()});
        };
        // One unit of tolerance for rounding; a wider gap at the right would show bare background.
        EXPECT_GE(placeOf("Location1Bg").right(), window.width - 1);
        EXPECT_TRUE(isWhole(placeOf("Point_12")));

        robot.dialogs().show(EnterLevel{12});
        robot.until("the level is offered", [&] { return robot.sees<EnterLevel>(); });
        EXPECT_TRUE(isWhole(placeOf("SheetTall")) && isWhole(placeOf("StarsPanel")));
        // With a share of 0.85 and a stage 500 wide the sheet must be at least 425 wide. Being
        // whole is not enough, as a tiny dialog would be whole too.
        EXPECT_GE(placeOf("SheetTall").width, share * window.width);
        robot.closeDialogs();

        robot.dialogs().show(Curtain{});
        robot.until("the curtain is down", [&] { return robot.sees<Curtain>(); });
        EXPECT_TRUE(isWhole(placeOf("Emblem")) && isWhole(placeOf("tfLoading")));
        // Shown by hand and so hidden by hand, before the next window is measured.
        robot.dialogs().hide<Curtain>(true);
    }
}

TEST(Scenery, EveryLandHasAPlaceForEachOfItsLevels) {
    for (const int land : {1, 2, 3}) {
        // The last level of the land, so the map opens with the whole land reached: 15, 30 or 45.
        OnTheMap robot(land * 15, 1280, 720);
        robot.look("land_" + std::to_string(land));
        // Fifteen levels to a land: land 2 has 16 to 30.
        for (int level = land * 15 - 14; level <= land * 15; ++level)
            EXPECT_TRUE(robot.part("Point_" + std::to_string(level))) << level;
        // Five more places with numbers of their own: land 2 has 20001 to 20005.
        for (int level = land * 10000 + 1; level <= land * 10000 + 5; ++level)
            EXPECT_TRUE(robot.part("Point_S_" + std::to_string(level))) << level;

        robot.system().getController<GameController>()->startGame(land * 15);
        robot.until("the villain is there", [&] { return robot.level() && robot.isResting(); });
        robot.stage.wait(3);
        robot.look("land_villain_" + std::to_string(land));
        // The first land has its background under another name than the other two.
        EXPECT_TRUE(robot.part(land == 1 ? "ImageScreenGameBg" : "ImageLandBg")) << land;
    }
}
