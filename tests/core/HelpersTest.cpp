#include "core/Lock.h"
#include "core/TestCore.h"
#include "core/net/ResourceLoader.h"
#include "core/types/SerializationObject.h"
#include "core/utils/ArrayUtil.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "tools/FakePage.h"
#include "tools/TestServer.h"

#include "core/FactoryManager.h"
#include "core/GameManager.h"
#include "core/SystemManager.h"

#include <gmock/gmock.h>

TEST(Lock, EndsWithItsLastHold) {
    std::vector<bool> told;
    Lock lock([&](bool isHeld) { told.push_back(isHeld); });
    Hold curtain = lock.hold("curtain"), login = lock.hold("login");
    curtain.reset();
    EXPECT_EQ(lock.holders(), "login");
    lock.releaseAll();
    curtain = lock.hold("curtain");
    login.reset(); // it was released before, and must not end the new hold
    EXPECT_THAT(told, testing::ElementsAre(true, false, true));
}

TEST(SerializationObject, TakesHooksBeforePropertiesAndWritesOnlyWhatIsSet) {
    struct Cell : SerializationObject {
        Cell() {
            property("row", row);
            property("column", column);
            property("movable", movable);
            onDeserialize("movable", [this](const JsonReader& value) { movable = value.text() == "yes"; });
            onSerialize("place", [] { return "far"; });
            _skipList = {"column", "movable"};
        }
        int row = 0, column = 0;
        bool movable = false;
    } cell;
    const Json record = {{"row", 2.7}, {"column", 3}, {"movable", "yes"}, {"other", 1}};
    EXPECT_THAT(cell.modify(JsonReader(record, "cell")), testing::ElementsAre("movable", "row"));
    EXPECT_EQ(cell.serialize({"row", "column", "movable", "place", "other"}),
              (Json{{"row", 2}, {"movable", true}, {"place", "far"}}));
}

TEST(Helpers, FindAndShortenPlainData) {
    Json list = Json::parse(R"([{"id": "1", "n": 1}, null, {"id": "1", "n": 2}, null])");
    EXPECT_EQ(ArrayUtil::getNearestNullIndex(list, 2), 3);
    EXPECT_EQ(ArrayUtil::getItemByProperty(list, "id", 1)["n"], 1);
    EXPECT_TRUE(ArrayUtil::removeItemByProperty(list, "id", 1, true).is_null());
    EXPECT_EQ(ArrayUtil::removeItemByProperty(list, "id", 1)["n"], 2);
    EXPECT_EQ(StringUtil::limitStringLength("Кот в сапогах", 8), "Кот в...");
    EXPECT_TRUE(ObjectUtil::empty("") && !ObjectUtil::empty(0));
    EXPECT_EQ(DateUtil::getSecondInTimeStampString("1970-01-02 00:00:05"), 86405);
    EXPECT_EQ(Log::toString(3), "3.000");
}

TEST(Helpers, KeepListsUnderKeys) {
    Json record = {{"one", 1}, {"text", "1"}, {"list", 0}};
    for (int value : {7, 8, 7})
        ObjectUtil::pushToPropertyArray(record, "list", value, true);
    ObjectUtil::removeFromPropertyArray(record, "list", 7);
    ObjectUtil::deleteByValue(record, 1);
    EXPECT_EQ(ArrayUtil::toArray(record), Json::parse(R"([[8], "1"])"));
    ObjectUtil::deleteByValue(record, 1, false);
    EXPECT_EQ(ArrayUtil::getSubArrayByProperty(Json::array({record, 0}), "list"), Json::parse("[[8], null]"));
    EXPECT_FALSE(record.contains("text"));
}

TEST(Helpers, DrawWithinRangesAndFollowCurves) {
    std::set<int> drawn;
    for (int draw = 0; draw < 200; ++draw) {
        drawn.insert(MathUtil::randomRangeInt(3, 5));
        EXPECT_NEAR(MathUtil::randomRangeNumber(2, 4), 3, 1);
    }
    EXPECT_THAT(drawn, testing::ElementsAre(3, 4, 5));
    EXPECT_EQ(MathUtil::getBezierQuadraticPoints({0, 0}, {0, 8}, {8, 8}).size(), 100u);
    EXPECT_EQ(MathUtil::getBezierQuadraticPoints({0, 0}, {0, 8}, {8, 8}, 0.25)[2], (Point{2, 6}));
    EXPECT_NEAR(MathUtil::getAngleBetweenPoints({1, 1}, {1, 3}), M_PI / 2, 1e-6);
}

TEST(Device, KeepsItsFirstDecisionAndBelievesTheLaterRowOfATable) {
    TestCore core;
    Device::initialize(true);
    Device::initialize(false);
    EXPECT_TRUE(Device::isHD());
    EXPECT_STREQ(Device::artPlatformType(), "WEB");
    Device::initialize(true);

    BaseDevicesDatabase table;
    table.addDevice({"unknown", 0, 1});
    table.addDevice({"UNKNOWN", -1, 0});
    const DeviceQualityIdentifier identifier(true, table);
    EXPECT_TRUE(identifier.isTablet() && !identifier.isHD() && !identifier.isIphoneHD());
    EXPECT_EQ(identifier.APP_SD_HEIGHT(), 637);
}

TEST(PageBridge, CarriesCallsBothWays) {
    TestCore core;
    EXPECT_EQ(Device::browserName(), "Unavailable to know browser info");
    FakePage page;
    for (auto [agent, browser] :
         {std::pair{"Mozilla Chrome/38.0.2125.104 Safari/537.36", "chrome 38.0.2125.104"},
          {"Opera/9.80 Version/12.16", "opera 12.16"},
          {"Lynx", "unknown 0.0.0.0"}}) {
        page.answers["window.navigator.userAgent.toString"] = agent;
        EXPECT_EQ(Device::browserName() + " " + Device::browserVersion(), browser);
    }
    Listener offer = core.machine.page.offer("first", [](const Json& arguments) { return arguments[0]; });
    EXPECT_TRUE(page.callGame("first", Json::array({7})).value() == 7);
    offer.stop();
    EXPECT_FALSE(page.callGame("first").has_value());
}

TEST(ResourceLoader, IsAtOneBeforeEveryEnd) {
    TestCore core;
    TestServer server;
    server.answer("/logo.png", {.body = std::string(ByteView(Bitmap(3, 2).toPng()).text())});
    ResourceLoader loader;
    for (auto [path, width] : {std::pair{"/logo.png", 3}, {"/gone.png", 0}}) {
        double ratio = 0;
        int found = -1;
        const auto done = [&](const ResourceLoader::Content& content) {
            EXPECT_EQ(ratio, 1);
            found = content.picture ? content.picture->width() : 0;
        };
        loader.load(server.address(path), done, [&](double now) { ratio = now; });
        core.settle();
        EXPECT_EQ(found, width);
    }
}

TEST(InternetMonitor, StandsInWhereTheDeviceTellsNothing) {
    TestCore core;
    TestServer server;
    core.machine.phone.facts.hasReachability = false;
    AppConfig::initialize({{"mobile_check_internet_url", server.address("/check")}}, Json::object());
    EXPECT_TRUE(InternetChecker::checkInternetConnection());
    core.settle();
    EXPECT_FALSE(InternetChecker::isInternetAvailable());
    server.answer("/check", {.body = "1"});
    core.clock.advance(5);
    core.settle();
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
}

TEST(Destroyable, CleansUpOnceEvenWhenAskedWhileItDoes) {
    struct Thing : Destroyable {
        int cleanUps = 0;
        void destroyExt() override {
            EXPECT_FALSE(isDestroyed());
            ++cleanUps;
            destroy();
        }
    } thing;
    thing.destroy();
    thing.destroy();
    EXPECT_TRUE(thing.isDestroyed() && thing.cleanUps == 1);
}

TEST(OptionalManagers, WorkThoughTheGameDoesWithout) {
    TestCore core;
    SystemManager system(core.clock);
    system.addManager(std::make_shared<GameManager>());
    system.addManager(std::make_shared<FactoryManager>());
    system.initialize();

    GameManager& game = *system.getManager<GameManager>();
    std::string story;
    const Listener started = game.on(GameManager::START, [&] { story += "start "; }),
                   paused = game.on(GameManager::PAUSE, [&] { story += "pause "; }),
                   resumed = game.on(GameManager::RESUME, [&] { story += "resume"; });
    game.start(), game.pause(), game.resume();
    EXPECT_EQ(story, "start pause resume");

    FactoryManager& factories = *system.factoryManager();
    factories.registerFactory(std::make_shared<int>(1));
    factories.registerFactory(std::make_shared<int>(2));
    EXPECT_EQ(*factories.getFactory<int>(), 2);
    factories.unregisterFactory<int>();
    factories.unregisterFactory<int>();
    EXPECT_EQ(core.logged.count("Override registered factory") + core.logged.count("is not registered"), 2);

    system.setIsDebug(true);
    system.lock();
    system.setIsDebug(false);
    EXPECT_TRUE(system.isDebug());
}

TEST(URLRequester, StaysBusyWhileRequestsAreSwitchedOff) {
    TestCore core;
    TestServer server;
    URLRequester requester;
    URLRequester::enabled = false;
    requester.load({.http = {.url = server.address("/any")}});
    URLRequester::enabled = true;
    core.settle();
    EXPECT_TRUE(requester.busy() && server.requests().empty());
}
