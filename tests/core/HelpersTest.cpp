/*
 * Checks small core services, mostly one to a test: locks, value helpers, device facts, calls to
 * and from the web page, the internet check, optional managers and switched-off requests. Much of
 * their state is global, so most tests begin with a TestCore that starts it afresh. Where a server
 * is involved, clock.advance() makes timers due and settle() lets the requests finish.
 */
#include "core/Lock.h"
#include "core/TestCore.h"
#include "tools/FakePage.h"
#include "tools/TestServer.h"

#include "core/FactoryManager.h"
#include "core/SystemManager.h"

#include <gmock/gmock.h>

TEST(Lock, EndsWithItsLastHold) {
    // Declared before the lock, so that it still exists if a report comes while the lock and its
    // holds are destroyed.
    std::vector<bool> told;
    Lock lock([&](bool isHeld) { told.push_back(isHeld); });
    // Only the first hold and the end of the last one are reported. Taking login and ending
    // curtain change nothing, releaseAll() reports false, and the new curtain hold reports true.
    Hold curtain = lock.hold("curtain"), login = lock.hold("login");
    curtain.reset();
    EXPECT_EQ(lock.holders(), "login");
    lock.releaseAll();
    curtain = lock.hold("curtain");
    login.reset(); // it was released before, and must not end the new hold
    EXPECT_THAT(told, testing::ElementsAre(true, false, true));
}

TEST(Helpers, JudgeAndWriteValues) {
    EXPECT_TRUE(ObjectUtil::empty("") && !ObjectUtil::empty(0));
    EXPECT_EQ(Log::toString(3), "3.000");
}

TEST(Device, KeepsItsFirstDecision) {
    TestCore core;
    Device::initialize(true);
    // The first call decides, so this one has no effect.
    Device::initialize(false);
    EXPECT_TRUE(Device::isHD());
    EXPECT_STREQ(Device::artPlatformType(), "WEB");
}

TEST(PageBridge, CarriesCallsBothWays) {
    TestCore core;
    EXPECT_EQ(Device::browserName(), "Unavailable to know browser info");
    FakePage page;
    // Chrome also names Safari, and chrome must win. Opera's version is read from Version/12.16
    // and not from Opera/9.80. An agent that isn't recognised gives unknown and zeros.
    for (auto [agent, browser] :
         {std::pair{"Mozilla Chrome/38.0.2125.104 Safari/537.36", "chrome 38.0.2125.104"},
          {"Opera/9.80 Version/12.16", "opera 12.16"},
          {"Lynx", "unknown 0.0.0.0"}}) {
        page.answers["window.navigator.userAgent.toString"] = agent;
        EXPECT_EQ(Device::browserName() + " " + Device::browserVersion(), browser);
    }
    Listener offer = core.machine.page.offer("first", [](const Json& arguments) { return arguments[0]; });
    EXPECT_TRUE(page.callGame("first", Json::array({7})).value() == 7);
    // Once the offer is stopped the page's call finds nobody and gets no value, rather than an
    // empty answer.
    offer.stop();
    EXPECT_FALSE(page.callGame("first").has_value());
}

TEST(InternetMonitor, StandsInWhereTheDeviceTellsNothing) {
    TestCore core;
    TestServer server;
    // Without reachability facts from the device, the state has to come from asking the configured
    // address.
    core.machine.phone.facts.hasReachability = false;
    AppConfig::initialize({{"mobile_check_internet_url", server.address("/check")}}, Json::object());
    EXPECT_TRUE(InternetChecker::checkInternetConnection());
    core.settle();
    // The server has no answer for /check yet, so the game counts as offline.
    EXPECT_FALSE(InternetChecker::isInternetAvailable());
    server.answer("/check", {.body = "1"});
    core.clock.advance(5);
    core.settle();
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
}

TEST(OptionalManagers, WorkThoughTheGameDoesWithout) {
    TestCore core;
    SystemManager system(core.clock);
    system.addManager(std::make_shared<FactoryManager>());
    system.initialize();

    FactoryManager& factories = *system.factoryManager();
    factories.registerFactory(std::make_shared<int>(1));
    factories.registerFactory(std::make_shared<int>(2));
    EXPECT_EQ(*factories.getFactory<int>(), 2);
    factories.unregisterFactory<int>();
    factories.unregisterFactory<int>();
    // One line comes from the second registration, which replaces the first, and one from the
    // second unregistering, which finds nothing.
    EXPECT_EQ(core.logged.count("Override registered factory") + core.logged.count("is not registered"), 2);

    system.setIsDebug(true);
    system.lock();
    // After lock() the debug flag can't be changed any more.
    system.setIsDebug(false);
    EXPECT_TRUE(system.isDebug());
}

TEST(URLRequester, StaysBusyWhileRequestsAreSwitchedOff) {
    TestCore core;
    TestServer server;
    URLRequester requester;
    URLRequester::enabled = false;
    requester.load({.http = {.url = server.address("/any")}});
    // Switched on again before settle(), which shows that the refused request isn't sent later
    // either. The requester stays busy with it.
    URLRequester::enabled = true;
    core.settle();
    EXPECT_TRUE(requester.busy() && server.requests().empty());
}
