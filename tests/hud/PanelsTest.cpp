/*
 * Runs the top panel against an emulated server and a clock that the tests move, and checks the
 * lives, times and chest it shows; further tests cover the web page, the connection spinner and
 * the ring. The fixture registers the controllers and models, shows a lobby built from TOP_PANEL
 * and gives its view to the panel. A test then changes the server's answer, the model or the time,
 * and reads the parts by their path.
 */
#include "core/utils/DateUtil.h"
#include "framework/TestFramework.h"
#include "hud/dialogs/LoadingSpinners.h"
#include "hud/panels/LifePanel.h"
#include "hud/panels/MapInterfaces.h"
#include "hud/panels/TopPanel.h"
#include "hud/widgets/CircularProgressBar.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "server/offline/MobileServerManager.h"
#include "services/BackKey.h"
#include "services/MobileController.h"
#include "services/social/MobileWebBrowser.h"

#include <gtest/gtest.h>

namespace {

// Several parts share a name, such as tfCount and BtnAdd, and are told apart by the path through
// their parents, as in "PanelLifes.tfCount".
constexpr const char* TOP_PANEL = R"({"name": "TopPanel", "c": [
    {"name": "PanelCoins", "c": [{"name": "tfCount", "fontName": "Comfortaa", "width": 80, "height": 40},
                                 {"name": "BtnAdd", "width": 20, "height": 20}]},
    {"name": "PanelLifes", "c": [{"name": "tfCount", "fontName": "Comfortaa", "width": 80, "height": 40},
                                 {"name": "tfLifes", "fontName": "Comfortaa", "width": 80, "height": 40},
                                 {"name": "InfinityLifes", "width": 20, "height": 20},
                                 {"name": "BackElement", "width": 20, "height": 20},
                                 {"name": "BtnAdd", "width": 20, "height": 20}]},
    {"name": "BtnMailInPanel", "c": [{"name": "Paper", "width": 60, "height": 40},
        {"name": "MailCounter", "c": [
            {"name": "tfCount", "fontName": "Comfortaa", "width": 20, "height": 20}]}]},
    {"name": "BtnChest", "c": [{"name": "Paper", "width": 60, "height": 40}]}]})";

struct LobbyForTests : ScreenFor<Lobby> {
    LobbyForTests() { setViewClassName("TopPanel"); }
};

// A location of 0 means that no chest is ready, and the button is then hidden.
struct ChestsForTests : ITreasureChestModel {
    int getFirstPreparedChest() const override { return location; }
    bool canGive(int, bool) const override { return false; }
    int location = 0;
};

struct MapForTests : IMapController {
    int currentLocationId() const override { return 2; }
    void showLocationSafely(int location, bool) override { shown = location; }
    int shown = -1;
};

struct ServerForTests : MobileServerManager {
    using MobileServerManager::MobileServerManager;
    // While word is set, it answers each method alike and the save stays as it is; while it is
    // null, the real emulation answers. Both ways are counted in asked.
    Json emulate(const std::string& method, const Json& parameters, SaveEditor& save) override {
        ++asked;
        return word.is_null() ? MobileServerManager::emulate(method, parameters, save) : word;
    }
    Json word; // instead of every answer
    int asked = 0;
};

// A guest on the map, whose clock is that of the stage.
struct PanelsTest : testing::Test, TestFramework {
    PanelsTest() {
        // Milliseconds: a fixed start plus 1000 for each second of the stage, so stage.wait(10)
        // also moves the game's date by 10 seconds.
        DateUtil::now = [this] { return static_cast<int64_t>(1.7e12 + 1000 * stage->clock().now()); };
        systemManager.registerController(std::make_shared<ServerConnection>(manager));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<LifePanelController>(systemManager));
        systemManager.registerController(std::make_shared<BackKey>(systemManager));
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        // Registered under the interface and not under its own type, because the interface is what
        // the game's code asks for.
        systemManager.registerController<IMapController>(map);
        systemManager.registerModel<ITreasureChestModel>(chests);
        addPack("TopPanel", TOP_PANEL);
        screens().bind<LobbyForTests>();
        screens().show(Lobby{});
        stage.wait(0.5);
        // The panel was made as a member before any controller was registered, so it gets its view
        // only now, when they are there and the lobby has had time to appear.
        panel.setViewObject(screens().currentScreen()->viewObject());
    }
    // This runs before members and bases are destroyed, so the panel lets go while the controllers
    // still exist. The clock must be put back because its function holds this fixture.
    ~PanelsTest() override {
        panel.setViewObject(nullptr);
        DateUtil::now = realTime;
    }

    ServerConnection& server() { return *systemManager.getController<ServerConnection>(); }
    // The path starts at the panel's view and must lead to an existing part, since the result is
    // dereferenced at once.
    DisplayObject& part(const std::string& path) {
        return *std::static_pointer_cast<GUIView>(panel.viewObject())->getChildByPath(path);
    }
    // The lives and the time beside them, where they can be seen.
    std::string lives() {
        std::string seen;
        // Visible parts are joined by a space in this order, giving "5", "4 " and a time, or
        // "endless 01:30:00". InfinityLifes is a picture, so it becomes a word and is never cast
        // to Text.
        for (const char* name : {"tfLifes", "InfinityLifes", "tfCount"})
            if (auto& shown = part(std::string("PanelLifes.") + name); shown.visible())
                seen += (seen.empty() ? "" : " ") +
                        (name == std::string("InfinityLifes") ? "endless" : static_cast<Text&>(shown).text());
        return seen;
    }

    // Initialised before the constructor's body replaces DateUtil::now, so it holds the clock that
    // the destructor puts back.
    std::function<int64_t()> realTime = DateUtil::now;
    std::shared_ptr<ServerForTests> manager = std::make_shared<ServerForTests>(MobileConfigVO{});
    std::shared_ptr<MapForTests> map = std::make_shared<MapForTests>();
    std::shared_ptr<ChestsForTests> chests = std::make_shared<ChestsForTests>();
    TopPanel panel;
};

TEST_F(PanelsTest, ALifeThatWasLostComesBackByItself) {
    server().apiRequest("auth", {});
    EXPECT_EQ(lives(), "5");
    EXPECT_TRUE(part("PanelLifes.BtnAdd").visible() && !part("PanelLifes.BtnAdd").touchable());
    server().apiRequest("level/start", {{"id", 3}});
    // A level that ends with complete 0 costs a life, and the countdown to the next one starts at
    // the full lifeRecover().
    server().apiRequest("level/end", {{"id", 3}, {"complete", 0}});
    const int seconds = AppConfig::lifeRecover();
    EXPECT_EQ(lives(), "4 " + LifePanel::convertToHHMMSS(seconds));
    stage.wait(10);
    EXPECT_EQ(lives(), "4 " + LifePanel::convertToHHMMSS(seconds - 10));
    // With the 10 seconds before, this is one second more than the life needs.
    stage.wait(seconds - 9);
    EXPECT_EQ(lives(), "5");
}

// The server goes on saying that there are 0 lives and that one is due in 0 or 1 seconds. Within a
// minute the panel may ask 3 to 7 times; asking each second would make about 60.
TEST_F(PanelsTest, AServerThatIsLateWithALifeIsAskedLessAndLess) {
    for (const int seconds : {0, 1}) {
        manager->word = {
            {"data", {{"profile", {{"life", 0}, {"max_life", 5}}}, {"time_life_recover", seconds}}}};
        server().apiRequest("auth/getprofile", {});
        // The request just made was counted too, so counting starts anew here.
        manager->asked = 0;
        stage.wait(60);
        EXPECT_GT(manager->asked, 2) << "the life may be there now";
        EXPECT_LT(manager->asked, 8);
        manager->word = {{"data", {{"profile", {{"life", 5}}}, {"time_life_recover", 0}}}};
        stage.wait(1000);
    }
}

TEST_F(PanelsTest, EndlessLivesCountDownAndEnd) {
    server().apiRequest("auth", {});
    server().gameServerManager().saveOfflineSave(
        {{"profile", {{"life", 2}, {"max_life", 5}, {"infinite_life_expires", Timestamp::time() + 5400}}}});
    EXPECT_EQ(lives(), "endless 01:30:00");
    stage.wait(5390);
    EXPECT_EQ(lives(), "endless 00:10");
    stage.wait(10);
    // With 2 of 5 lives a countdown to the next one may stand beside the number, so only the first
    // character is compared.
    EXPECT_EQ(lives().substr(0, 1), "2");
}

// Hours appear from 3600 seconds on and do not wrap at a day: 360000 / 3600 = 100.
TEST_F(PanelsTest, TimesShowHoursOnlyWhereThereAreSome) {
    for (auto [seconds, text] :
         {std::pair(0, "00:00"), {3599, "59:59"}, {3600, "01:00:00"}, {360000, "100:00:00"}})
        EXPECT_EQ(LifePanel::convertToHHMMSS(seconds), text);
}

TEST_F(PanelsTest, AChestIsOpenedWhereItStands) {
    int opened = 0;
    Listener listener =
        chests->on(ITreasureChestModel::OPEN_CHEST_FROM_TOPMENU, [&](int at) { opened = at; });
    EXPECT_FALSE(part("BtnChest").visible());
    static_cast<Container&>(part("BtnChest")).add(std::make_shared<Quad>(60, 40));
    chests->location = 7;
    chests->dispatch(ITreasureChestModel::UPDATE_TREASURE_CHEST_DATA);
    panel.viewObject()->setX(0);
    panel.kernButtons();
    EXPECT_NEAR(part("BtnChest").bounds(&*stage).right(), 1024, 6);
    stage.tap(part("BtnChest"));
    // Chests count locations from 1 and the map from 0, so a chest at 7 leads to 6. The chest at 3
    // belongs to 2, where the player already is, so it is opened instead of moving the map.
    EXPECT_EQ(map->shown, 6);
    chests->location = 3;
    stage.tap(part("BtnChest"));
    EXPECT_EQ(opened, 3);
}

TEST_F(PanelsTest, ThePageOfANetworkCoversATurnedPhoneAndIsClosedByTheBackKey) {
    // The browser owns the page, so the page writes into variables of the test that outlive both.
    // An emptied shown tells that the page was destroyed.
    struct Page : WebView {
        Page(std::string& address, int& width) : shown(address), width(width) {}
        ~Page() override { shown.clear(); }
        bool supported() const override { return true; }
        void show(const std::string& address) override { shown = address; }
        void setViewport(int, int, int covered, int) override { width = covered; }
        std::string& shown;
        int& width;
    };
    std::string shown;
    int width = 0;
    machine.phone.services.webView = [&] { return std::make_unique<Page>(shown, width); };
    MobileWebBrowser browser(systemManager);
    bool isClosed = false;
    Listener closed = browser.on(MobileWebBrowser::CLOSED, [&] { isClosed = true; });
    EXPECT_FALSE(browser.show("file:///etc/passwd"));
    EXPECT_TRUE(browser.show("https://network.example/login"));
    EXPECT_EQ(shown, "https://network.example/login");
    // The window turns upright while the page is open, and the page must be given the new width of
    // the stage.
    stage->resizeWindow(768, 1024);
    EXPECT_EQ(width, stage->stageWidth());
    stage->key({.back = true});
    EXPECT_TRUE(isClosed && shown.empty());
}

TEST_F(PanelsTest, TheBarsOfALostConnectionFillUp) {
    addPack("CommonElements", R"({"name": "CommonElements", "c": [{"name": "WifiConnectionLost", "c": [
        {"name": "ConectionPower_1", "width": 9, "height": 9}, {"name": "ConectionPower_2", "width": 9, "height": 9},
        {"name": "ConectionPower_3", "width": 9, "height": 9}, {"name": "ConectionPower_4", "width": 9, "height": 9}]}]})");
    spinners().setInternetSpinnerType<LoadingInternetSpiner>();
    Hold wait = spinners().showInternetLoading("test");
    // bars() reads through this pointer after hide() as well, so the spinner has to live on
    // between two showings.
    const Spinner* spinner = spinners().currentSpinnerInstance();
    auto bars = [&] {
        int seen = 0;
        for (const auto& bar : static_cast<Container&>(*spinner->viewObject()).children())
            seen += bar->visible();
        return seen;
    };
    std::string story;
    for (int step = 0; step < 6; ++step) {
        stage.wait(step == 0 ? 0.1 : 0.71);
        story += std::to_string(bars());
    }
    // A bar is added about every 0.7 seconds, and after four it starts again at one. The last
    // count is 2, which is why the next showing has 3.
    EXPECT_EQ(story, "123412");
    spinners().hide();
    stage.wait(1);
    wait = spinners().showInternetLoading("test");
    stage.wait(0.1);
    EXPECT_EQ(bars(), 3); // it goes on
}

TEST_F(PanelsTest, ARingFillsClockwiseFromTheTop) {
    auto ring = std::make_shared<CircularProgressBar>(Texture::fromBitmap(Bitmap(200, 100, 0xff8800, 1)));
    // The lobby is cleared away, so that what the ring leaves open is read as 0. The middle of the
    // picture is {100, 50}, and each point lies inside one quarter.
    stage->removeAll();
    stage->add(ring);
    constexpr Color SEEN = 0xff8800, NOTHING = 0;
    // Upper right, lower right, lower left, upper left.
    auto expect = [&](float progress, std::array<Color, 4> colors) {
        ring->setProgress(progress);
        stage.expectPicture(
            "ring",
            {{{120, 10}, colors[0]}, {{120, 90}, colors[1]}, {{80, 90}, colors[2]}, {{80, 10}, colors[3]}});
    };
    expect(0, {NOTHING, NOTHING, NOTHING, NOTHING});
    expect(0.25f, {SEEN, NOTHING, NOTHING, NOTHING});
    expect(0.75f, {SEEN, SEEN, SEEN, NOTHING});
    expect(1, {SEEN, SEEN, SEEN, SEEN});
}

}
