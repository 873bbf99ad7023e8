/*
 * Checks what happens at the border of the locations that are installed first, while the rest has
 * still to be loaded. The fixture starts a game with that limit, and each event it listens to adds
 * a word to one string, so that a test compares both which events came and in what order. win()
 * and loadRest() empty the string before they act and return what was told since. The dialog that
 * asks for the rest is looked up separately, through isAsked().
 */
#include "map/MobileBackloadAssetsHelper.h"

#include "core/config/AppConfig.h"
#include "game/TestGame.h"
#include "hud/dialogs/SystemDialogs.h"
#include "player/DialogRequests.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/MobileController.h"

namespace {

// All screens and dialogs here share the view class "Plain", which the fixture's pack of that name
// describes as an empty box, so that they can be shown without their real art.
template <class Shown, class Base> struct Plain : DialogFor<Shown, Base> {
    Plain() { this->setViewClassName("Plain"); }
};

using Updater = MobileBackloadAssetsUpdater;
using Helper = MobileBackloadAssetsHelper;

constexpr const char* SERVER = "http://theatre.example/version.json"; // nobody asks it here

// The first locations end with level 30, and the rest is not there yet.
struct BaseContent : testing::Test, TestGame {
    BaseContent() {
        AppConfig::initialize({{"max_base_content_level", "30"}, {"version_url", SERVER}}, Json::object());
        // The flag is static and outlives a test: loadRest() leaves it false, so each fixture has
        // to set it again.
        Updater::setIsBaseContentUsed(true);
        plain = addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
        screens().bind<Plain<Lobby, Screen>>();
        dialogs().bind<Plain<LoadOriginContent, Dialog>>();
        dialogs().bind<Plain<Victory, Dialog>>();
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<Helper>(systemManager));
        listeners.push_back(game().on(GameController::UPDATE_MAP, [this] { told += "map "; }));
        listeners.push_back(helper().on(Helper::UPDATE_LOCATIONS, [this] { told += "locations "; }));
        listeners.push_back(helper().on(Helper::SHOW_DIALOG_CONNECT_TO_FB, [this] { told += "connect "; }));
        listeners.push_back(mobile().on(Mobile::SOCIAL_CONNECT_BEGIN, [this] { told += "login "; }));
        screens().show(Lobby{});
        stage.wait(0.5);
    }

    Helper& helper() { return *systemManager.getController<Helper>(); }
    Mobile& mobile() { return systemManager.getController<MobileController>()->mobile(); }
    // Plays the message that follows a won level. An empty result means that the update of the map
    // was held back.
    std::string win(int level) {
        told.clear();
        game().dispatch(GameController::UPDATE_MAP, {{"user_level", {{{"level", level}}}}});
        return told;
    }
    std::string loadRest() {
        told.clear();
        // The flag changes before the event, so that whoever hears CONTENT_COMPLETE already finds
        // the whole content in use.
        Updater::setIsBaseContentUsed(false);
        Updater::getInstance().dispatch(Updater::CONTENT_COMPLETE, Json::object());
        stage.wait(1);
        EXPECT_FALSE(isAsked());
        return told;
    }
    bool isAsked() { return dialogs().checkShowing<LoadOriginContent>(); }

    Pack plain;
    std::vector<Listener> listeners;
    std::string told;
};

}

TEST_F(BaseContent, EndsWithItsLastLevel) {
    EXPECT_EQ(win(29), "map ");
    EXPECT_FALSE(isAsked());
    dialogs().show(Victory{30});
    // Level 30 is the last one there, so its update doesn't reach the map, whereas that of 29 did.
    // Once the victory dialog has gone, the question is on the screen.
    EXPECT_EQ(win(30), "");
    dialogs().hide<Victory>();
    stage.wait(1);
    EXPECT_TRUE(isAsked());
    EXPECT_EQ(loadRest(), "locations ");
    EXPECT_EQ(win(30), "map ");
}

TEST_F(BaseContent, ComesBeforeALogin) {
    // The login is refused for now but not forgotten: when the rest has come, it begins by itself,
    // after the locations were updated.
    EXPECT_FALSE(mobile().socialLogIn("fb"));
    stage.wait(0.5);
    EXPECT_TRUE(isAsked());
    EXPECT_EQ(loadRest(), "locations login ");
    EXPECT_EQ(win(1), "map ");

    // Who doesn't want it now is asked again after the next level.
    Updater::setIsBaseContentUsed(true);
    mobile().socialLogIn("fb");
    stage.wait(0.5);
    // Hiding the dialog without loading is how a player declines. The next win then tells
    // "connect" ahead of the map, and the one after it doesn't repeat this.
    dialogs().hide<LoadOriginContent>();
    stage.wait(0.5);
    EXPECT_EQ(win(1), "connect map ");
    EXPECT_EQ(win(1), "map ");
}

TEST_F(BaseContent, MustBeLeftBehindWhereTheRestCanBeLoaded) {
    const struct {
        int level;
        NetworkType network;
        const char* server;
        bool isAsked;
    } cases[] = {
        {30, NetworkType::WIFI, SERVER, false}, // this level is there
        {31, NetworkType::WIFI, SERVER, true},
        {31, NetworkType::NONE, SERVER, false}, // on a plane
        {31, NetworkType::WIFI, "", false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.level);
        AppConfig::initialize({{"version_url", one.server}}, Json::object()); // not where the lands end
        // The saved level is what the authorization below finds, so it must be written first.
        // Level 31 lies just beyond the installed content, and the question then needs both a
        // network and a server's address.
        server->saveOfflineSave({{"profile", {{"level", one.level}, {"life", 5}, {"max_life", 5}}}});
        machine.network.pretend(one.network);
        // The pretended network counts only once it has been checked, and the answer needs a
        // moment to arrive.
        InternetChecker::checkInternetConnection();
        stage.wait(0.5);
        mobile().dispatch(Mobile::MOBILE_AUTHORIZED, Json::object());
        stage.wait(0.5);
        EXPECT_EQ(isAsked(), one.isAsked);
        // The cases share one game, so a question left open would be taken for that of the next
        // case.
        dialogs().hide<LoadOriginContent>();
        stage.wait(1);
    }
}
