/*
 * Checks what the statistics services receive when the game reports an event, a posting or a
 * loading step, and how the device is named. Two services are registered for each test: one throws
 * at every event, the other writes it down. The tests then read the written lines and the log,
 * where the first one's errors end up.
 */
#include "statistics/Statistics.h"

#include "core/TestCore.h"
#include "core/config/AppConfig.h"
#include "statistics/DeviceInfo.h"
#include "tools/TestServer.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace {

struct Notebook : StatisticsService {
    void track(const std::string& event, const Json& fields) override {
        lines.push_back(event + fields.dump());
    }
    std::vector<std::string> lines;
};

struct Broken : StatisticsService {
    void track(const std::string&, const Json&) override { throw std::runtime_error("no such table"); }
};

struct StatisticsTest : testing::Test, TestCore {
    // The notebook is declared further down, yet its initializer runs before this body, so it can
    // already be handed over. The throwing service is added first.
    StatisticsTest() {
        Statistics::addService(std::make_shared<Broken>());
        Statistics::addService(notebook);
    }
    std::shared_ptr<Notebook> notebook = std::make_shared<Notebook>();
};

}

TEST_F(StatisticsTest, ReachEveryServiceAndNeverDisturbTheGame) {
    Statistics::track(StatisticsEvents::UI_INTERACTION, {{"UIAction", "CLICK"}, {"UIType", "BUTTON"}});
    EXPECT_THAT(notebook->lines,
                testing::ElementsAre(R"(uiInteraction{"UIAction":"CLICK","UIType":"BUTTON"})"));
    // A missing field is only a warning: the event above went out without its UIName.
    EXPECT_TRUE(logged.has("lacks UIName")) << "whoever forgets a fact hears of it";
    EXPECT_TRUE(logged.has("no such table"));
}

TEST_F(StatisticsTest, NamePostingsByTheirKey) {
    Statistics::trackPostSent({{"error", "no_internet"}, {"postingKey", "boss_defeat"}});
    Statistics::trackPostSent({{"postingKey", "boss_defeat"}, {"postingID", "7"}});
    Statistics::trackPostSent({{"postingKey", "hero_levelup"}});
    Statistics::trackPostSent({{"postingKey", "level_complete_new_year"}});
    Statistics::trackPostSent({{"postingKey", "odd"}});
    // Five postings leave four lines: of the two for boss_defeat, one with an error and one with
    // an ID, a single line is kept.
    ASSERT_EQ(notebook->lines.size(), 4u);
    // The parts of a key have no fixed roles: boss_defeat gives its second part as the action,
    // hero_levelup its first. For level_complete_new_year the ending is dropped.
    EXPECT_THAT(notebook->lines[0], testing::HasSubstr(R"("eventAction":"DEFEAT","eventObject":"BOSS")"));
    EXPECT_THAT(notebook->lines[1], testing::HasSubstr(R"("eventAction":"HERO","eventObject":"LEVELUP")"));
    EXPECT_THAT(notebook->lines[2], testing::HasSubstr(R"("eventAction":"LEVEL","eventObject":"COMPLETE")"));
}

TEST_F(StatisticsTest, NameTheDeviceAlsoWhereItIsSilent) {
    PhoneFacts& facts = machine.phone.facts;
    facts.system = facts.systemVersion = facts.model = "";
    // With the system's own fields empty, name and version are taken from this text: "Mac" becomes
    // OSX and "os10" becomes OS10. It says nothing of the model, which stays UNKNOWN.
    facts.systemText = "Mac os10";
    EXPECT_EQ(DeviceInfo::operatingSystem() + " " + DeviceInfo::operatingSystemVersion() + " " +
                  DeviceInfo::deviceName(),
              "OSX OS10 UNKNOWN");
    // The text still says Mac, but it is consulted only where the system is empty. A filled,
    // unfamiliar name gives UNKNOWN.
    facts.system = "Toaster";
    EXPECT_EQ(DeviceInfo::operatingSystem(), "UNKNOWN");
}

TEST_F(StatisticsTest, TellAHostingPageOfTheStepsOfLoading) {
    Json told;
    machine.page.connect([&](const std::string&, const Json& arguments) { return told = arguments; });
    Statistics::trackPreloadStep("preload05/parse_levels_complete");
    EXPECT_EQ(told[0], "preload05/parse_levels_complete");
}
