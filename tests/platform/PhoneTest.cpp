/*
 * Checks the phone's alerts, its opening of addresses, its facts and its network state without a
 * real device. Handlers set by the tests stand in for the user and the browser, and the clock
 * delivers answers and changes in later steps.
 */
#include "platform/phone/Phone.h"
#include "tools/TestMachine.h"

#include <gtest/gtest.h>

namespace {

TEST(Phone, AnAlertAnswersOnceInALaterStep) {
    TestMachine test;
    Phone& phone = test.machine.phone;
    std::string heard;
    // The number returned is the index of the button pressed: 1 is "Leave".
    phone.setAlerts([&](const Alert& alert) {
        heard += alert.title;
        return 1;
    });
    phone.alert({.title = "Leave?", .buttons = {"Stay", "Leave"}, .done = [&](int button) {
                     heard += std::to_string(button);
                 }});
    // Nothing may be heard inside alert() itself, so a caller can finish its own step first. The
    // second advance below checks that the answer doesn't come again.
    EXPECT_EQ(heard, "");
    test.clock.advance(0.1);
    test.clock.advance(0.1);
    EXPECT_EQ(heard, "Leave?1");
}

TEST(Phone, OpensOnlyAddressesThatLeadToPagesStoresAndMail) {
    TestMachine test;
    Phone& phone = test.machine.phone;
    std::vector<std::string> opened;
    phone.setBrowser([&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    // The scheme counts without regard to case, as MAILTO shows.
    for (const char* address : {"https://example.com/a?b", "market://details?id=x", "MAILTO:a@example.com"})
        EXPECT_TRUE(phone.openAddress(address)) << address;
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "--help", "javascript:alert(1)", "http", ""})
        EXPECT_FALSE(phone.openAddress(address)) << address;
    // The refused addresses never got as far as the browser.
    EXPECT_EQ(opened.size(), 3u);
}

TEST(Phone, KnowsItselfTheSameAtEveryStart) {
    Clock clock;
    Phone first(clock), second(clock);
    EXPECT_EQ(first.facts.deviceId.size(), 16u);
    EXPECT_EQ(first.facts.deviceId, second.facts.deviceId);
    EXPECT_GT(first.facts.memory, 0u);
    EXPECT_EQ(first.facts.language.size(), 2u);
}

TEST(Network, TellsEachChangeOnce) {
    Clock clock;
    Network network(clock);
    // Fixes the state before anyone listens, so WIFI itself isn't heard.
    network.pretend(NetworkType::WIFI);
    std::vector<NetworkType> heard;
    auto listener = network.on(Network::CHANGED, [&](NetworkType type) { heard.push_back(type); });
    network.pretend(NetworkType::MOBILE);
    clock.advance(20);
    EXPECT_TRUE(network.reachable());
    network.pretend(NetworkType::NONE);
    clock.advance(20);
    EXPECT_FALSE(network.reachable());
    EXPECT_EQ(heard, (std::vector{NetworkType::MOBILE, NetworkType::NONE}));
}

}
