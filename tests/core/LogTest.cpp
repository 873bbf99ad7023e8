#include "core/TestCore.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::ElementsAre;
using testing::EndsWith;
using testing::MatchesRegex;

namespace {

int writtenPriorities(int channelPriority, int blockPriority) {
    TestCore core;
    LoggedLines& logged = core.logged;
    Log::setChannelPriority("map", channelPriority);
    Log::setBlockChannelPriority("map", blockPriority);
    Log::info("map", "i");
    Log::log("map", "l");
    Log::request("map", "r");
    Log::user("map", "u");
    Log::warn("map", "w");
    Log::error("map", "e");
    Log::fatal("map", "f");
    return static_cast<int>(logged.lines.size());
}

}

TEST(Log, AChannelsPrioritiesDecideWhatIsWritten) {
    EXPECT_EQ(writtenPriorities(0, 0), 6) << "the default lets all but info through";
    EXPECT_EQ(writtenPriorities(1, 0), 7);
    EXPECT_EQ(writtenPriorities(1, 1), 6);
    EXPECT_EQ(writtenPriorities(1, 5), 2) << "errors and fatal lines pass";
    EXPECT_EQ(writtenPriorities(Log::DEBUG_PRIORITY, 0), 2);
    EXPECT_EQ(writtenPriorities(std::numeric_limits<int>::max(), 0), 0);
}

TEST(Log, ALineNamesItsLevelTimeChannelAndSpeaker) {
    TestCore core;
    LoggedLines& logged = core.logged;
    Log::log("framework.system.manager", &logged, "(lock) prev-isLocked:", false);
    Log::warn("map", "stars:", 3, 0.5, std::vector<int>{1, 2}, nullptr);
    Log::isShowChannel = false;
    Log::error("map", "lost");
    Log::error("only a channel");

    std::string time = "[0-9][0-9]:[0-9][0-9]:[0-9][0-9]\\.[0-9][0-9][0-9] » ";
    EXPECT_THAT(
        logged.lines,
        ElementsAre(MatchesRegex("\\[LOG\\] " + time +
                                 "\\[framework\\.system\\.manager\\]          \\[object LoggedLines\\]"
                                 "       \\(lock\\) prev-isLocked: false"),
                    EndsWith("[map]                               stars: 3 0.5 1,2 null"),
                    MatchesRegex("\\[ERROR\\]!!! " + time + "lost"),
                    MatchesRegex("\\[ERROR\\]!!! " + time + "\\[only a channel\\] +")));
}

TEST(Log, SecretsInsideDataAreMasked) {
    TestCore core;
    LoggedLines& logged = core.logged;
    Log::log("AppConfig", "config:", nlohmann::json::parse(R"({
        "language": "ru", "level_id": 7, "api_key": "k1", "first": {"userID": 4711, "tokens": ["t1", "t2"]}})"));
    EXPECT_THAT(
        logged.lines.at(0),
        EndsWith(
            R"(config: {"api_key":"***","first":{"tokens":"***","userID":"***"},"language":"ru","level_id":7})"));
}

namespace {

struct Files : Log::Writer, Log::Sender {
    std::string steps;
    bool free = true;

    void write(const std::string&) override {}
    void writeBufferToFile() override { steps += "flush "; }
    std::optional<Log::Texts> getLogsData() override { return Log::Texts{"now", "before"}; }
    bool isLogSent() const override { return free; }
    void sendLog(const Log::Texts& logs, std::function<void()>) override {
        steps += "send " + *logs.log + " " + *logs.oldLog;
    }
};

}

TEST(Log, TheFilesAreSentOnceAtATime) {
    TestCore core;
    LoggedLines& logged = core.logged;
    auto files = std::make_shared<Files>();
    Log::mobileLogWriter = files;
    Log::logSender = files;
    files->free = false;
    Log::sendMobileLog();
    EXPECT_EQ(files->steps, "");
    files->free = true;
    Log::sendMobileLog();
    EXPECT_EQ(files->steps, "flush send now before");
}
