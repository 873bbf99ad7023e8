/*
 * Checks how the mail model filters, orders, groups and removes letters. The game server here
 * answers within the call itself, so a test can look at the model right after asking. receive()
 * puts a list into box and lets the model fetch it, while lives() and some tests push sections
 * straight through ServerConnection. Accept requests are noted in accepted and get whatever answer
 * holds, and updates counts the model's UPDATE_MAIL_DATA events.
 */
#include "social/MailModel.h"

#include "framework/TestFramework.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

constexpr int GIFT = 1, LIFE = 2, ASK_LIFE = 3, RESOURCE = 52;

// The type travels as text here, while other tests write it as a number; the model has to read
// both.
Json letter(int id, int type, const char* from, int backReward = 0, int lifetime = 100) {
    return {{"id", id},
            {"type", std::to_string(type)},
            {"user_from", from},
            {"lifetime", lifetime},
            {"soc_request_id", "0"},
            {"back_reward", backReward}};
}

struct AnsweringAtOnce : GameServerManager {
    using Answers = std::function<Json(const std::string& method, const Json& parameters)>;
    explicit AnsweringAtOnce(Answers given) : GameServerManager({}), answers(std::move(given)) {}
    Json emulate(const std::string& method, const Json& parameters, SaveEditor&) override {
        return answers(method, parameters);
    }
    Answers answers;
};

// A player with a letter box that answers at once.
struct MailTest : testing::Test, TestFramework {
    MailTest() {
        auto manager =
            std::make_shared<AnsweringAtOnce>([this](const std::string& method, const Json& parameters) {
                // Whatever is not an accept gets the present box, so a test changes box first and
                // asks afterwards.
                if (method != "mail/accept")
                    return Json{{"data", {{"mail", box}}}};
                accepted.push_back(parameters);
                // The exchange empties meanwhile before the tap runs. A tap that sends a request
                // of its own would otherwise start itself again without end.
                if (const auto tap = std::exchange(meanwhile, nullptr))
                    tap();
                return answer;
            });
        systemManager.registerController(manager);
        systemManager.registerController(std::make_shared<ServerConnection>(manager));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        mail = std::make_unique<MailModel>(systemManager);
        listener = mail->on(MailModel::UPDATE_MAIL_DATA, [this] { ++updates; });
        // Two lives of five leave room, so LIFE letters are usable unless a test says otherwise.
        // This section holds no mail and does not count in updates.
        lives(2);
    }

    void lives(int count) {
        server().dispatchSections({{"profile", {{"level", 1}, {"life", count}, {"max_life", 5}}}});
    }
    void receive(Json list) {
        box = {{"list", std::move(list)}};
        mail->getMailList();
    }
    ServerConnection& server() { return *systemManager.getController<ServerConnection>(); }
    // "1 2 3"
    std::string ids() const {
        std::string text;
        for (const MailItemVO& item : mail->mailItemVOArray())
            text += (text.empty() ? "" : " ") + std::to_string(item.id);
        return text;
    }

    std::unique_ptr<MailModel> mail;
    Json box, answer = {{"data", Json::object()}};
    std::vector<Json> accepted;
    std::function<void()> meanwhile; // before the next answer to that
    int updates = 0;
    // Declared last and so destroyed first, before the counter its callback writes to and before
    // the model it listens to.
    Listener listener;
};

TEST_F(MailTest, LivesThatCantBeUsedComeLast) {
    const Json list = {letter(1, LIFE, "a"), letter(2, GIFT, "b"), letter(3, LIFE, "c")};
    receive(list);
    EXPECT_EQ(ids(), "1 2 3");
    lives(5);
    receive(list);
    // With five lives of five the LIFE letters fall behind the gift but keep their order among
    // themselves.
    EXPECT_EQ(ids(), "2 1 3");
}

TEST_F(MailTest, WhatIsWrongInAnAnswerStaysOutside) {
    receive({letter(1, LIFE, "a"),
             letter(2, LIFE, ""),
             {{"type", 2}},
             {{"id", "x"}, {"type", 2}, {"user_from", "a"}},
             nullptr,
             "letter",
             {{"id", 9}, {"type", 1}, {"user_from", 77}, {"lifetime", -5}}});
    // Left out are the letter with an empty sender, the one without an id, the one whose id is no
    // number, and the two entries that are no objects. Letter 9 stays, although its type and
    // sender are numbers, and its lifetime of -5 is raised to 0.
    EXPECT_EQ(ids(), "1 9");
    EXPECT_EQ(mail->mailCount(), 2);
    EXPECT_EQ(mail->mailItemVOArray()[1].lifetime(), 0);

    // A section of the wrong shape, or with fields of the wrong type, leaves both the list and the
    // count as they were.
    for (const Json& wrong :
         {Json("mail"), Json(7), Json::array(), Json{{"list", "all"}, {"count", "many"}}}) {
        server().dispatchSections({{"mail", wrong}});
        EXPECT_EQ(ids(), "1 9");
        EXPECT_EQ(mail->mailCount(), 2);
    }
    server().dispatchSections({{"mail", {{"count", 12}}}});
    EXPECT_EQ(mail->mailCount(), 12) << "the server may keep more than it sends";
    // One update for the list, four for the wrong sections and one for the count: a section that
    // changes nothing is announced too.
    EXPECT_EQ(updates, 6);
}

TEST_F(MailTest, LettersOfOneKindLieTogether) {
    Json list = {letter(1, GIFT, "a"), letter(2, LIFE, "3", 1), letter(3, GIFT, "b")};
    for (int id = 4; id < 10; ++id)
        list.push_back(letter(id, LIFE, "c", 1, 100 - id));
    receive(list);
    const std::vector<UpdatedMailItemVO> groups = mail->groups();
    ASSERT_EQ(groups.size(), 3);
    EXPECT_EQ(groups[0].mailIDArray(), (std::vector<int64_t>{1, 3}));
    // A group holds at most five letters: the seven LIFE letters fall into 2, 4, 5, 6, 7 and then
    // 8, 9. Groups follow the order of their first letters, so the gifts 1 and 3 come first
    // although letter 2 lies between them.
    EXPECT_EQ(groups[1].mailIDArray(), (std::vector<int64_t>{2, 4, 5, 6, 7}));
    EXPECT_EQ(groups[1].requestUserIDArray(), std::vector<std::string>(4, "c"))
        << "the cat wants nothing back";
    // Lifetimes fall with the id, so the shortest in this group is letter 7's, 100 - 7 = 93. The
    // tolerance of 1 allows for a second passing during the test.
    EXPECT_NEAR(groups[1].minLifetime(), 93, 1);
    EXPECT_EQ(groups[2].mailIDArray(), (std::vector<int64_t>{8, 9}));
}

TEST_F(MailTest, AcceptedLettersLeaveAndRefusedOnesStay) {
    receive({letter(1, LIFE, "a"), letter(2, GIFT, "b"), letter(3, RESOURCE, "c"), letter(4, LIFE, "d")});
    mail->acceptMail(2);
    EXPECT_EQ(accepted.back(), (Json{{"id", 2}}));
    // A second tap on the same letters while their request is under way, here even in another
    // order. It must send nothing, else accepted.back() below would be the tap's request.
    meanwhile = [this] { mail->acceptMultiplyMails({3, 1}); };
    mail->acceptMultiplyMails({1, 3}, true);
    // A single id is sent as a number, several as one text joined by semicolons.
    EXPECT_EQ(accepted.back(), (Json{{"id", "1;3"}, {"life_backward_send", true}}));
    EXPECT_EQ(ids(), "4");
    EXPECT_EQ(mail->mailCount(), 1);

    updates = 0;
    answer = {{"error", "no such letter"}};
    mail->acceptMail(4);
    EXPECT_EQ(ids(), "4");
    EXPECT_EQ(updates, 1) << "whoever shows it lets the player try again";
    mail->acceptMultiplyMails({});
    // Three requests in all: letter 2, the pair 1 and 3, and the refused letter 4. Neither the
    // second tap nor the empty list made one.
    EXPECT_EQ(accepted.size(), 3);

    bool isDone = false;
    // Only letter 4 is left, with a back_reward of 0. The callback must come even so, else whoever
    // waits for it would wait for good.
    mail->acceptAll([&] { isDone = true; });
    EXPECT_TRUE(isDone) << "nobody wants anything in return, so ACCEPT ALL can be pressed again";
}

TEST(SentRequest, IsNoneWhereItFailedForSomebody) {
    // An empty text under "failed" counts as nobody. One name there voids the whole result, even
    // for those who were reached.
    EXPECT_EQ(SentRequest::read({{"sent", {"a", "b"}}, {"failed", ""}})->sent.size(), 2);
    EXPECT_FALSE(SentRequest::read({{"sent", {"a"}}, {"failed", {"b"}}}));
}

}
