#include "core/TestCore.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::ElementsAre;
using testing::EndsWith;
using testing::MatchesRegex;

namespace {

// Writes one line at each of the seven levels, from info up to fatal, and returns how many got
// through. Both priorities are set on each call, as the LoggedLines inside TestCore doesn't reset
// those of a channel.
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
    // A block stops levels up to and including its own number: 1 stops only info, while 5 stops
    // everything from info to warn and leaves two lines.
    EXPECT_EQ(writtenPriorities(1, 1), 6);
    EXPECT_EQ(writtenPriorities(1, 5), 2) << "errors and fatal lines pass";
    EXPECT_EQ(writtenPriorities(Log::DEBUG_PRIORITY, 0), 2);
    // No level reaches this priority, so even fatal lines are dropped.
    EXPECT_EQ(writtenPriorities(std::numeric_limits<int>::max(), 0), 0);
}

TEST(Log, ALineNamesItsLevelTimeChannelAndSpeaker) {
    TestCore core;
    LoggedLines& logged = core.logged;
    // The object pointer after the channel is written as a second bracketed name, the speaker, and
    // not as part of the message.
    Log::log("framework.system.manager", &logged, "(lock) prev-isLocked:", false);
    Log::warn("map", "stars:", 3, 0.5, std::vector<int>{1, 2}, nullptr);
    // Leaves out the channel of the next line. The line after that has nothing but a channel, so
    // the channel is written all the same.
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
    // Masking goes by key and reaches into nested objects. A list such as tokens is replaced as a
    // whole, while level_id and language stay readable. The keys come out in alphabetical order
    // because the JSON library sorts them.
    Log::log("AppConfig", "config:", nlohmann::json::parse(R"({
        "language": "ru", "level_id": 7, "api_key": "k1", "user_to": "12;13", "first": {"userID": 4711, "tokens": ["t1", "t2"]}})"));
    EXPECT_THAT(
        logged.lines.at(0),
        EndsWith(
            R"(config: {"api_key":"***","first":{"tokens":"***","userID":"***"},"language":"ru","level_id":7,"user_to":"***"})"));
}

namespace {

// Plays writer and sender at once, so that steps shows the order of calls across both roles.
struct Files : Log::Writer, Log::Sender {
    std::string steps;
    bool free = true;

    void write(const std::string&) override {}
    void writeBufferToFile() override { steps += "flush "; }
    std::optional<Log::Texts> getLogsData() override { return Log::Texts{"now", "before"}; }
    // False means that an earlier sending is still under way.
    bool isLogSent() const override { return free; }
    // The callback is dropped, so the end of a sending is never reported here and only free
    // decides whether the next may start.
    void sendLog(const Log::Texts& logs, std::function<void()>) override {
        steps += "send " + *logs.log + " " + *logs.oldLog;
    }
};

}

TEST(Log, TheFilesAreSentOnceAtATime) {
    TestCore core;
    auto files = std::make_shared<Files>();
    Log::mobileLogWriter = files;
    Log::logSender = files;
    files->free = false;
    Log::sendMobileLog();
    // Nothing is even flushed while a sending is under way.
    EXPECT_EQ(files->steps, "");
    files->free = true;
    Log::sendMobileLog();
    // The buffer has to be flushed first, or the files sent would lack the newest lines.
    EXPECT_EQ(files->steps, "flush send now before");
}

TEST(Log, TellsItsSettingsAndKeepsBlocksWhenPrioritiesAreReset) {
    TestCore core;
    Log::setChannelsPriorityByData({{"map", 1}, {"shop", 7}});
    Log::setBlockChannelPriority("map", 3);
    Log::setBlockChannelPriority("mail", 5);
    // A dash stands for a value that was never set: shop has no block and mail has only a block.
    EXPECT_EQ(Log::logChannelInfo(), "channel(priority,blockPriority) map(1,3) shop(7,-) mail(-,5) ");
    // map lets through 1 and above but blocks up to 3, so request is stopped and user is the
    // lowest level left.
    EXPECT_TRUE(Log::isLogUserEnabled("map") && !Log::isLogRequestEnabled("map") &&
                !Log::isInfoEnabled("map"));
    EXPECT_TRUE(Log::isErrorEnabled("shop") && Log::isFatalEnabled("shop") && !Log::isWarnEnabled("shop"));

    Log::resetChannelsPriority();
    // shop falls back to the default priority, which lets log lines through. The block of 3 on map
    // outlives the reset and still stops them.
    EXPECT_TRUE(Log::isLogEnabled("shop") && !Log::isLogEnabled("map"));
    EXPECT_THAT(Log::logInfo(), testing::StartsWith("defaultPriority: 2 isShowChannel: true"));
    EXPECT_THAT(Log::capabilitiesInfo(), EndsWith("resolution@dpi: 2048x1536@264"));
    // The address differs from run to run, so only its form is checked.
    EXPECT_THAT(Log::getClassMemory(&core), MatchesRegex("\\[object TestCore\\]\\{[0-9a-f]+\\} "));
}

TEST(Log, TheConsoleStandsInForTheFilesAndShowsTheBusiestChannelFirst) {
    struct Console : Log::Console {
        void write(int, const std::string& line) override { lines += line + "|"; }
        void setVisible(bool visible) override { isVisible = visible; }
        std::string text() const override { return lines; }
        std::string lines;
        bool isVisible = false;
    };
    TestCore core;
    for (const char* channel : {"map", "shop", "shop"})
        Log::log(channel);
    const auto console = std::make_shared<Console>();
    Log::console = console;
    Log::showConsole();
    // Writes the line counts into the console, so they become part of the text captured next.
    Log::showLogUssage();
    // There is no file writer yet, so the console's text is taken.
    Log::captureInitializationLog();
    EXPECT_TRUE(console->isVisible);

    Log::hideConsole();
    Log::mobileLogWriter = std::make_shared<Files>();
    // Now a writer exists and supplies the previous log. The text of the first capture stays and
    // isn't replaced by the writer's "now".
    Log::captureInitializationLog();
    EXPECT_FALSE(console->isVisible);
    EXPECT_EQ(Log::initializationLogData(), "Console log ussage.......|2 shop|1 map|---------------------|");
    EXPECT_EQ(Log::getPreviousLogData(), "before");
}
