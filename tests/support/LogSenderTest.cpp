/*
 * Checks the way of a support letter: LogSender uploads the logs, takes their address from the
 * answer and opens a mailto link in the phone's browser, or shows an alert where no mail program
 * takes it. The fixture keeps the opened addresses in letters, the alerts in told and the number
 * of callbacks in answers. send() drives one sending until isLogSent(). A failed upload costs the
 * letter its link and nothing more.
 */
#include "support/LogSender.h"

#include "framework/texts/LanguageManager.h"
#include "support/DebugMobileUtils.h"
#include "support/TestSupport.h"

#include <gtest/gtest.h>

namespace {

// "1\n2\n3" and so on.
std::string lines(int from, int to) {
    std::string text = std::to_string(from);
    while (from < to)
        text += "\n" + std::to_string(++from);
    return text;
}

struct LogSenderTest : testing::Test, TestSupport {
    LogSenderTest() {
        // An unencoded & would end the body of the mailto address, so the name shows whether the
        // text was encoded.
        machine.phone.facts.model = "Lantern & Sons";
        machine.phone.setBrowser([this](const std::string& address) {
            letters.push_back(decodeUrl(address));
            return hasMailProgram;
        });
        machine.phone.setAlerts([this](const Alert& alert) {
            told.push_back(alert.text);
            return 0;
        });
        configure(web.address("/logs"));
        Pack texts = addPack("Translate", "{}");
        texts->addObject("en", {{"support_email_title", "A question?"},
                                {"support_email_text", "Write above.\n{0}\n{1}\n{2}\n{3}{4}"},
                                {"support_away_text", "away"},
                                {"support_no_mail_text", "write to {0}"}});
        systemManager.languageManager()->loadLanguages(&*texts, nullptr);
        stage.wait(0.1);
    }

    void configure(const std::string& logServer) {
        AppConfig::initialize({{"lang_list", "en"},
                               {"mobile_log_url", logServer},
                               {"support_maillist_android", {{"en", "help@theatre.example"}}}},
                              Json::object());
    }

    void send(const Log::Texts& logs = {}) {
        sender.sendLog(logs, [this] { ++answers; });
        // The limit of 1000 steps keeps a sender that never finishes from hanging the test.
        for (int step = 0; !sender.isLogSent() && step < 1000; ++step)
            settle();
        stage.wait(0.1);
    }

    std::vector<std::string> letters, told;
    bool hasMailProgram = true;
    int answers = 0;
    // These three are built in this order and need it: the live log takes the server's address,
    // and the sender takes the live log.
    TestServer liveLogServer;
    DebugMobileUtils liveLog{liveLogServer.address("/")};
    LogSender sender{systemManager, liveLog};
};

TEST_F(LogSenderTest, ALetterOpensThatSaysWhereTheLogsLie) {
    web.answer("/logs", {.body = R"({"result": "success", "data": {"url_to_log": "http://logs/7"}})"});
    send({.log = lines(1, 400), .oldLog = lines(1, 401)});
    ASSERT_EQ(web.requests().size(), 1u);
    auto form = web.requests()[0].values;
    EXPECT_EQ(form["log"], lines(1, 400));
    EXPECT_EQ(form["log_old"], lines(1, 200) + "\n\n(... log cutter was here ...)\n\n" + lines(202, 401));

    ASSERT_EQ(letters.size(), 1u);
    EXPECT_TRUE(letters[0].starts_with("mailto:help@theatre.example?subject=A question?&body=Write above.\n"))
        << letters[0];
    EXPECT_NE(letters[0].find("DeviceInfo.deviceName = LANTERN & SONS\n"), std::string::npos);
    // The live log was never started here, so its file name is still "null".
    EXPECT_TRUE(letters[0].ends_with("\nRaw Log:\nhttp://logs/7\n\n'Autologger' Log:\n" +
                                     liveLogServer.address("/?file=null.txt") + "\n\nPUSH TOKEN: "))
        << letters[0];
    EXPECT_EQ(liveLogServer.requests().at(0).values.at("movesafe"), "1");
    EXPECT_EQ(answers, 1);

    // A dev version sends its log uncut, however long.
    AppConfig::setDevVersion(true);
    send({.log = lines(1, 1000)});
    EXPECT_EQ(web.requests().back().values.at("log"), lines(1, 1000));
}

TEST_F(LogSenderTest, AFailedUploadLeavesTheLetter) {
    // These all arrive with a good status but hold no usable address: a refusal, missing data,
    // broken JSON, an array and data that is no object.
    for (const char* answer : {R"({"result": "error"})", R"({"result": "success"})", "[", "[]",
                               R"({"result": "success", "data": 5})"}) {
        web.answer("/logs", {.body = answer});
        send();
    }
    EXPECT_EQ(answers, 5);

    // A server that fails is asked four times, each time anew, and the game stays online.
    web.answer("/logs", {.status = 500});
    for (int time = 1; time <= 2; ++time) {
        send();
        // Five requests so far, then four for each sending: 9 and 13. The second sending tries as
        // often as the first, so an earlier failure is not held against the server.
        EXPECT_EQ(web.requests().size(), 5u + 4 * time);
    }
    configure(TestServer::closedAddress());
    send();
    EXPECT_TRUE(InternetChecker::isInternetAvailable());
    // The five unusable answers each called back. The failing server and the unreachable one did
    // not, although their letters opened.
    EXPECT_EQ(answers, 5);
    configure(web.rude("", false));
    // Sent directly, because this server needs stage time to pass, which the loop in send() does
    // not give. The callback may be null.
    sender.sendLog({}, nullptr);
    // Real time moves in short steps for the network and stage time in seconds for the limit on
    // waiting.
    for (int second = 0; second < 40; ++second) {
        machine.http.wait(0.01);
        stage.wait(1);
    }
    EXPECT_TRUE(sender.isLogSent()) << "nobody waits for a silent server";
    // One letter for each sending: five unusable answers, two server errors, one closed address
    // and one silent server.
    EXPECT_EQ(letters.size(), 5u + 2 + 1 + 1);
    for (const std::string& letter : letters)
        EXPECT_EQ(letter.find("Raw Log"), std::string::npos) << letter;
}

TEST_F(LogSenderTest, WithoutALogServerOrAMailProgramThePlayerCanStillWrite) {
    configure("");
    send();
    // With an empty address there is nothing to upload, and the letter opens all the same.
    EXPECT_EQ(letters.size(), 1u);
    hasMailProgram = false;
    send();
    EXPECT_EQ(told, std::vector<std::string>{"write to help@theatre.example"});
}

}
