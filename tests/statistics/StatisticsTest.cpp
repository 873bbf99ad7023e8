#include "statistics/Statistics.h"

#include "core/TestCore.h"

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
    StatisticsTest() {
        Statistics::reset();
        Statistics::addService(std::make_shared<Broken>());
        Statistics::addService(notebook);
    }
    ~StatisticsTest() override { Statistics::reset(); }
    std::shared_ptr<Notebook> notebook = std::make_shared<Notebook>();
};

}

TEST_F(StatisticsTest, ReachEveryServiceAndNeverDisturbTheGame) {
    Statistics::track(StatisticsEvents::UI_INTERACTION, {{"UIAction", "CLICK"}, {"UIType", "BUTTON"}});
    EXPECT_THAT(notebook->lines,
                testing::ElementsAre(R"(EVENT_UI_INTERACTION{"UIAction":"CLICK","UIType":"BUTTON"})"));
    EXPECT_TRUE(logged.has("lacks UIName")) << "whoever forgets a fact hears of it";
    EXPECT_TRUE(logged.has("no such table"));
}

TEST_F(StatisticsTest, NamePostingsByTheirKey) {
    Statistics::trackPostSent({{"error", "no_internet"}, {"postingKey", "boss_defeat"}});
    Statistics::trackPostSent({{"postingKey", "boss_defeat"}, {"postingID", "7"}});
    Statistics::trackPostSent({{"postingKey", "hero_levelup"}});
    Statistics::trackPostSent({{"postingKey", "odd"}});
    ASSERT_EQ(notebook->lines.size(), 3u);
    EXPECT_THAT(notebook->lines[0], testing::HasSubstr(R"("eventAction":"DEFEAT","eventObject":"BOSS")"));
    EXPECT_THAT(notebook->lines[1], testing::HasSubstr(R"("eventAction":"HERO","eventObject":"LEVELUP")"));
}
