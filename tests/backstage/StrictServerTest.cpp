// Backstage's server as anybody on this machine meets it.
#include "backstage/Backstage.h"
#include "core/TestCore.h"
#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"

#include <gtest/gtest.h>

namespace {

using backstage::Backstage, backstage::Fault, backstage::PLAYER;

// Runs a real server over the fixture's folder, with PLAYER logged in. The helpers stand on one
// another: fetch() sends any request, ask() adds what the game sends with each call, and data()
// also expects success. Time stands still unless a test changes seconds.
struct StrictServer : testing::Test, TestCore {
    StrictServer() {
        // Set before the server opens, so that it never sees the real time. The game's clock
        // counts in milliseconds, hence the factor.
        DateUtil::now = [this] { return seconds * 1000; };
        start();
        logIn();
    }
    ~StrictServer() override {
        // The server goes before the clock is put back, for the clock's function uses this
        // fixture. DateUtil::now is shared by the whole program, so a later test would otherwise
        // call into a fixture that is gone.
        server.reset();
        DateUtil::now = realTime;
    }

    // Also restarts: the old server is released before the new one opens the same folder. The
    // tests keep their session key over it, so what must survive has to lie in the folder.
    void start() {
        std::string problem;
        server.reset();
        server = Backstage::open(
            {folder.path / "backstage", "build/content", PLAYER, backstage::Programme::whole()}, problem);
        ASSERT_TRUE(server) << problem;
    }

    // Makes a plain call of an answer that comes later. The loop serves the network and lets the
    // clock run what is due, without moving it, until the answer is there. The transfer is held
    // for as long.
    HttpAnswer fetch(HttpRequest request) {
        std::optional<HttpAnswer> answer;
        const HttpTransfer transfer =
            machine.http.send(std::move(request), [&](HttpAnswer got) { answer = got; });
        while (!answer) {
            machine.http.wait(0.001);
            clock.advance(0);
        }
        return *answer;
    }

    // A value that is null is left out.
    Json ask(const std::string& method, const Json& own = Json::object(), const std::string& place = "fb") {
        // Each call gets a new request number. A test that wants to repeat a request gives its own
        // number, which replaces this one.
        Json values = {
            {"act", method},       {"instance", "run"},   {"request", ++number},      {"sn_name", "fb"},
            {"social_id", PLAYER}, {"tovu_id", "device"}, {"session_key", sessionKey}};
        // The test's values go over the usual ones, so a row such as {"act", "auth"} can
        // contradict the method in the address.
        values.merge_patch(own);
        HttpRequest request{.url = server->address("/game/" + place + "/" + method), .post = true};
        for (const auto& [name, value] : values.items())
            request.form.emplace_back(name, ObjectUtil::toText(value));
        // What can't be read as JSON, such as the answer that was lost, becomes a discarded value
        // instead of an exception.
        return Json::parse(fetch(request).text(), nullptr, false);
    }
    // For calls that must succeed. If there is no data, the test fails here with the method and
    // the whole answer in its message.
    Json data(const std::string& method, const Json& own = Json::object(), const std::string& place = "fb") {
        const Json answer = ask(method, own, place);
        EXPECT_TRUE(answer.contains("data")) << method << answer;
        return ObjectUtil::valueOf(answer, "data");
    }

    // Has the server's own seal make the access token and names gretel as the only friend. The new
    // session key goes into all later calls of ask().
    Json logIn() {
        Json answer = data(
            "auth", {{"access_token", server->seal().accessToken("fb", PLAYER)}, {"friends_list", "gretel"}});
        sessionKey = answer["profile"]["session_key"];
        return answer;
    }
    // Reads the server's record directly, without a request that could itself change something.
    Json profile() { return server->players().record(PLAYER)["save"]["profile"]; }
    // A phone tells late which lives came and went at these times. Gives the profile that it gets back.
    Json tell(const std::vector<std::pair<int64_t, int>>& deeds, const Json& alsoChanged = Json::object()) {
        // The save repeats the profile that the server already has, so only the entries tell
        // anything new. Their numbers come from the common counter, which keeps two of them from
        // being taken for the same deed.
        Json save = {{"profile", profile()}};
        for (const auto& [time, lives] : deeds) {
            Json change = {{"profile", {{"life", lives}}}};
            change.update(alsoChanged);
            save["entries"].push_back(
                {{"number", "phone/" + std::to_string(++number)}, {"time", time}, {"change", change}});
        }
        return data("mobile-sync/online", {{"save", save.dump()}})["profile"];
    }

    // Filled before the constructor's body replaces the clock, so it holds the real one.
    std::function<int64_t()> realTime = DateUtil::now;
    int64_t seconds = 1'800'000'000;
    std::unique_ptr<Backstage> server;
    std::string sessionKey;
    int number = 0;
};

TEST_F(StrictServer, NamesWhatIsWrongAndChangesNothing) {
    // Each row gives a method, the values that are added to the usual ones, a piece of text that
    // the error must hold, and the place in the address if it isn't "fb".
    const struct {
        const char* method;
        Json values;
        const char* named;
        const char* place = "fb";
    } CASES[] = {
        {"level/begin", Json::object(), "level/begin"},
        {"sync", {{"save", "{}"}}, "sync"},
        {"level/start", {{"id", 1}}, "xx", "xx"},
        {"level/start", Json::object(), "id"},
        {"level/start", {{"id", "one"}}, "id"},
        {"level/start", {{"id", 1}, {"act", "auth"}}, "act"},
        {"level/start", {{"id", 1}, {"request", nullptr}}, "request"},
        {"level/start", {{"id", 1}, {"session_key", "guess"}}, "no session"},
        {"level/start", {{"id", 1}, {"social_id", "gretel"}}, "no session"},
        {"level/start", {{"id", 1}, {"social_id", "../../secret"}}, "no session"},
        {"auth", {{"access_token", "guess"}, {"friends_list", ""}}, "access_token"},
        {"auth",
         {{"access_token", server->seal().accessToken("fb", "gretel")}, {"friends_list", ""}},
         "access_token"},
        {"shop/buy", {{"id", 1}, {"type", "booster"}, {"count", 1}, {"in_level", 0}}, "coins"},
        {"shop/buymultiple", {{"items", "[{"}, {"in_level", 0}}, "items"},
        {"mail/send", {{"type", 2}, {"user_to", "stranger"}}, "stranger"},
        {"mail/send", {{"type", 99}, {"user_to", "gretel"}}, "type"},
        {"lock/setmulti", {{"locks", R"([{"user_id": "gretel", "type": 3}])"}}, "duration"},
        {"mobile-sync/online", {{"save", "[1]"}}, "save"},
        {"mobile-sync/online", {{"save", R"({"profile": {"coins": -5}})"}}, "save"},
        {"resource/openchest", {{"location", 1}}, "closed"},
        {"event/startlevel", {{"action_id", 1}, {"location_id", 0}, {"level_id", 11}}, "level_id"},
        {"event/acceptreward", {{"action_id", 1}}, "no reward"},
        {"wheel-fortune/takeprize", Json::object(), "no prize"},
        {"payment/pay",
         {{"item", "wheel"}, {"order_id", "1"}, {"receipt", "{}"}, {"signature", "guess"}, {"nonce", "n"}},
         "signature",
         "verify"},
    };
    // Compared only after all the rows, so a refused call that still took a coin or a life shows
    // up at the end.
    const Json before = server->players().record(PLAYER)["save"];
    for (const auto& wrong : CASES) {
        const Json answer = ask(wrong.method, wrong.values, wrong.place);
        EXPECT_NE(ObjectUtil::text(answer, "error").find(wrong.named), std::string::npos)
            << wrong.values << answer;
    }
    EXPECT_EQ(server->players().record(PLAYER)["save"], before);
}

TEST_F(StrictServer, AnswersGarbageWithAnErrorAndGoesOn) {
    // An array opened 200,000 times: a reader that calls itself for each level would run out of
    // stack.
    const std::string deep = Base64Fast::encode(std::string(200'000, '['));
    // The first body begins with a zero byte, so its length of 9 is given; without it the string
    // would end there and be empty.
    for (const std::string& body :
         {std::string("\0\xff\xfe=&&%zz", 9), "data=" + deep, std::string("data=bnVsbA")})
        for (const char* path :
             {"/game/fb/auth", "/game/", "/rest/ok/friends.get", "/games/banner", "/%00", "/vk"}) {
            const HttpAnswer answer =
                fetch({.url = server->address(path), .post = true, .body = Bytes(body.begin(), body.end())});
            EXPECT_TRUE(Json::parse(answer.text(), nullptr, false).contains("error"))
                << path << answer.text();
        }
    // %2f is a slash once it is decoded, so these paths lead out of the content folder only after
    // decoding.
    for (const char* outside :
         {"/content/..%2finstall/embedded/settings.json", "/content/%2fetc/passwd", "/content/"})
        EXPECT_EQ(fetch({.url = server->address(outside)}).status, 404) << outside;
    // The server still answers after all that, the session holds, and none of it cost a life.
    EXPECT_EQ(data("auth/getprofile")["profile"]["life"], 5);
    // The time is the largest that 64 bits hold, so adding even a second to it would overflow. It
    // is enough here that the answer has data.
    data("mobile-sync/online",
         {{"save", R"({"profile": {}, "entries": [{"number": "1", "time": 9223372036854775807,
                                             "change": {"profile": {"life": -1}}}]})"}});
}

TEST_F(StrictServer, ARequestWhoseAnswerWasLostCountsOnceAlsoAfterARestart) {
    const std::string address = server->address();
    const Json request = {{"id", 1}, {"request", 77}};
    // Only the next answer gets lost. The server does the work all the same.
    server->traffic().spoil("level/start", {Fault::LOST, 1});
    EXPECT_TRUE(ask("level/start", request).is_discarded());
    // The same number from the same run gets the answer that was kept, and no second level is
    // started.
    Json second = ask("level/start", request);
    start();
    // After the restart the kept answer comes again, but with the time of now, so the expected
    // time moves on with the clock by 300 seconds.
    second["data"]["time"] = seconds += 300;
    EXPECT_EQ(ask("level/start", request), second);
    // Asked three times, begun once: 5 - 1 = 4.
    EXPECT_EQ(profile()["life"], 4);
    EXPECT_EQ(server->address(), address) << "the game remembers it";

    // Another run of the game may count its requests from the start again, so the same number from
    // another instance is a new request and costs a life.
    EXPECT_EQ(data("level/start", {{"id", 1}, {"request", 77}, {"instance", "next run"}})["profile"]["life"],
              3);
}

TEST_F(StrictServer, ASecondWindowUsesTheServerOfTheFirst) {
    std::string problem;
    // Opened over the same folder while the first still runs. It must neither take a port of its
    // own nor make new secrets, or tokens from one window would fail in the other.
    const auto second = Backstage::open({folder.path / "backstage", "build/content", "gretel"}, problem);
    ASSERT_TRUE(second) << problem;
    EXPECT_EQ(second->address(), server->address());
    EXPECT_EQ(second->seal().accessToken("fb", "gretel"), server->seal().accessToken("fb", "gretel"));

    // "port" is a file in the server's folder, so no folder can be made below it. The problem has
    // to name the place that failed.
    EXPECT_FALSE(
        Backstage::open({folder.path / "backstage" / "port" / "below a file", "build/content"}, problem));
    EXPECT_NE(problem.find("below a file"), std::string::npos);
}

TEST_F(StrictServer, ConfirmsOnlyWhatTheStoreHasSold) {
    const std::string receipt = R"({"productId": "paper.theatre.coins_pack_25", "orderId": "7"})";
    // The signature covers the word "receipt;" and the receipt exactly as it is sent, so the text
    // must not be written anew after signing. The last part of productId is the item that was
    // sold.
    Json order = {{"item", "coins_pack_25"},
                  {"order_id", "7"},
                  {"nonce", "n"},
                  {"receipt", receipt},
                  {"signature", server->seal().sign("receipt;" + receipt)}};
    const std::string salt = server->players().settings()["purchase_salt"];
    // The digest is made of the order, the item and the nonce, joined by semicolons, with the salt
    // at the end, here "7;coins_pack_25;n;" and the salt.
    EXPECT_EQ(data("payment/pay", order, "verify")["digest"], sha1("7;coins_pack_25;n;" + salt));
    // The receipt and its signature still fit each other, but they are for the smaller pack.
    order["item"] = "coins_pack_3125";
    EXPECT_TRUE(ask("payment/pay", order, "verify").contains("error"));
}

TEST_F(StrictServer, PresentsChestsAndRewardsComeOnceInTheirTime) {
    EXPECT_EQ(data("main/acceptdailybonus")["profile"]["coins"], 10);
    EXPECT_TRUE(ask("main/acceptdailybonus").contains("error"));
    // The bonus comes once a day: the second try above fails, and a day later the second one is
    // due, a booster instead of coins.
    seconds += 86400;
    EXPECT_EQ(logIn()["daily_bonus"]["active"], 2);
    EXPECT_EQ(data("main/acceptdailybonus")["user_boosters"][0]["amount"], 1);

    // Before this win the chest can't be opened, as the refusal "closed" in the table above shows.
    Json win = {{"id", 10005},   {"score", 900},   {"stars", 1},
                {"complete", 1}, {"skill_id", ""}, {"count", ""}};
    data("level/end", win);
    Json opened = data("resource/openchest", {{"location", 1}});
    EXPECT_EQ(opened["open_chests"], Json::parse(R"([{"location": 1, "timeout": 3600}])"));
    // One second short of the 3600, so the chest stays shut, and the next answer shows a timeout
    // of 1.
    seconds += 3599;
    EXPECT_TRUE(ask("resource/openchest", {{"location", 1}}).contains("error"));
    server->players().change(PLAYER, [](Json& record) { record["save"]["profile"]["coins"] = 500; });
    const Json order = {{"id", 2}, {"type", "service"}, {"count", 1}, {"in_level", 0}};
    EXPECT_EQ(data("shop/buy", order)["open_chests"][0]["timeout"], 1);
    seconds += 1;
    // Opened in the very second in which its time is up. The drop is another one, and the wait
    // begins again at 3600.
    Json again = data("resource/openchest", {{"location", 1}});
    EXPECT_NE(again["chest_drop"], opened["chest_drop"]);
    EXPECT_EQ(again["open_chests"], opened["open_chests"]);

    // The same win, now as one of an event. The status is a list while the reward waits to be
    // taken, and 1 once it was accepted.
    win.update({{"action_id", 1}, {"location_id", 0}, {"level_id", 10}});
    EXPECT_TRUE(data("event/endlevel", win)["event_status"]["rewards_status"]["1000010010"].is_array());
    // The reward is two hours of endless lives, counted from now.
    EXPECT_EQ(data("event/acceptreward", {{"action_id", 1}})["profile"]["infinite_life_expires"],
              seconds + 7200);
    // Winning the same level again must not bring the reward a second time.
    EXPECT_EQ(data("event/endlevel", win)["event_status"]["rewards_status"]["1000010010"], 1);
}

TEST_F(StrictServer, TakesALargeSaveAndGivesAGuestBackWhatTheDeviceHasLost) {
    Json save = {{"profile", {{"level", 400}, {"coins", 5}, {"life", 5}, {"max_life", 5}}}};
    for (int level = 1; level < 400; ++level)
        save["user_levels"].push_back({{"level", level}, {"score", 1000}, {"stars", 1}});
    // Each save carries the same entry "a/1", so the server has to know it again from the second
    // time on. The save is passed as a copy, so the original can still be compared afterwards.
    const auto send = [&](Json sent, Json values = Json::object()) {
        sent["entries"] = {{{"number", "a/1"}, {"time", seconds}, {"change", {{"profile", {{"coins", 5}}}}}}};
        values["save"] = sent.dump();
        return data("sync", values, "mobile")["save"];
    };
    send(save);
    // What a device sends after it has lost everything: a player at the very beginning. The server
    // must not let this replace the larger save.
    const Json fresh = {{"profile", {{"level", 1}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}};
    const Json kept = send(fresh);
    EXPECT_EQ(kept["user_levels"], save["user_levels"]);
    EXPECT_EQ(kept["profile"]["coins"], 5) << "the save that came first had the entry in it";
    // With "reset" the beginning is meant, and the server takes it as it is.
    EXPECT_EQ(send(fresh, {{"reset", 1}})["profile"]["level"], 1);
    // A number that is missing, such as that of the lives, is 0.
    send({{"profile", {{"max_life", 5}, {"life_time", seconds + 9}}}}, {{"reset", 1}});
    data("core/auth/getpaidtype", Json::object(), "mobile");
}

// A tablet tells in the morning or an hour after the phone was played what it lost in the evening. And a
// phone, after half an hour in a tunnel.
TEST_F(StrictServer, TakesNoLifeThatHasComeBackSinceItWasLost) {
    constexpr int HOUR = 3600;
    const struct {
        // A life comes back after 1500 seconds. In the third row four are lost without a network,
        // which leaves 1. In 5400 seconds three come back, which makes 4, and one lost after that
        // leaves 3. The fourth row tells it an hour later: with the 900 seconds left over, 4500
        // bring three more, but there are never more than 5.
        int lostBefore, lostWithoutANetwork, secondsUntilOthers, lostAfter, secondsUntilTold, left;
    } CASES[] = {{0, 3, 10 * HOUR, 2, 0, 3},
                 {0, 5, 10 * HOUR, 1, 0, 4},
                 {0, 4, 3 * HOUR / 2, 1, 0, 3},
                 {0, 4, 3 * HOUR / 2, 1, HOUR, 5},
                 {3, 1, HOUR / 2, 0, 0, 2}};
    for (const auto& one : CASES) {
        // The cases share one server and one clock, so each begins with five lives and no life on
        // its way.
        server->players().change(
            PLAYER, [](Json& record) { record["save"]["profile"].update({{"life", 5}, {"life_time", 0}}); });
        const auto lose = [this](int lives) {
            // Each start costs a life and must name a later time for the next one.
            for (; lives > 0; --lives)
                EXPECT_GT(data("level/start", {{"id", 1}})["profile"]["life_time"], seconds);
        };
        lose(one.lostBefore);
        // Remembered before the clock moves on, since the phone tells the loss with the time when
        // it happened.
        const int64_t lostAt = seconds;
        seconds += one.secondsUntilOthers;
        lose(one.lostAfter);
        seconds += one.secondsUntilTold;
        EXPECT_EQ(tell({{lostAt, -one.lostWithoutANetwork}})["life"], one.left) << one.lostWithoutANetwork;
    }
}

// A level was won in a tunnel, and then one was lost. Its life is back before the network is.
TEST_F(StrictServer, CountsALateWinFromItsOwnTime) {
    const int64_t begun = seconds;
    data("level/start", {{"id", 1}});
    seconds += 2400;
    // The start leaves 4, the win gives its life back after 300 seconds, and the loss at 600
    // leaves 4 again. That life is back at 2100, before the phone tells of it at 2400, so there
    // are 5.
    EXPECT_EQ(tell({{begun + 300, 1}, {begun + 600, -1}})["life"], 5);
}

TEST_F(StrictServer, TakesNoLifeThatCameBackByAClockThatWasAhead) {
    constexpr int HOUR = 3600;
    // Both times lie ahead of the server's. Between them are ten hours, and four lives need only
    // 6000 seconds, so just the last loss remains: 5 - 1 = 4.
    EXPECT_EQ(tell({{seconds + 14 * HOUR, -4}, {seconds + 24 * HOUR, -1}})["life"], 4);
}

// Its entries may join several lost lives.
TEST_F(StrictServer, HearsFromAnOlderVersionWhenTheNextLifeComes) {
    // The save says that the next life comes in 299 seconds, and this counts instead of a full
    // wait of 1500.
    EXPECT_EQ(tell({{seconds, -2}}, {{"time_life_recover", 299}})["life_time"], seconds + 299);
}

TEST_F(StrictServer, GivesLivesBackAlsoAfterItsClockWasAhead) {
    // Starts levels until the server refuses, so no life is left.
    while (ask("level/start", {{"id", 1}}).contains("data")) {
    }
    // The clock is put right, and the last loss now lies a month ahead. An hour later two lives
    // must be back all the same (3600 / 1500), and the start takes one of them.
    seconds -= 30 * 86400;
    logIn();
    seconds += 3600;
    EXPECT_EQ(data("level/start", {{"id", 1}})["profile"]["life"], 1);

    seconds += 30 * 86400; // now all come back by the wrong time
    logIn();
    seconds -= 30 * 86400;
    // Counted from the right time again: the next life is a full wait away, not a month and a
    // wait.
    EXPECT_EQ(data("level/start", {{"id", 1}})["profile"]["life_time"], seconds + 1500);
}

// No play of the robot leads to these.
TEST_F(StrictServer, AnswersWhatTheGameSeldomAsks) {
    EXPECT_EQ(data("main/getnews")["news"]["status"], "new");
    EXPECT_EQ(data("main/marknewsviewed", {{"id", 1}})["news"]["status"], "viewed");
    EXPECT_EQ(data("main/acceptgift", {{"id", 1}})["profile"]["coins"], 10);
    // Refused, for the quest isn't done yet. The same call succeeds below, once it is complete.
    EXPECT_TRUE(ask("quest/setreward").contains("error"));
    data("main/sendinvite", {{"user_to", "kai;yaga"}});
    data("system/setlevel", {{"level", 10}});
    EXPECT_EQ(data("quest/getviral", {{"condition", "invite"}})["viral_quest"]["complete"], 1);
    EXPECT_EQ(data("quest/setreward")["viral_quest"]["reward"], 50);
    EXPECT_EQ(data("social-payment/checkexist", {{"counter", 0}, {"payment_time", 0}})["payment_status"], 0);
    EXPECT_EQ(data("system/setlife", {{"life", 0}})["profile"]["life"], 0);
    EXPECT_EQ(data("system/setregdate", {{"regDate", 5}})["profile"]["register"], 5);
    data("main/setCrossPromo");
    EXPECT_EQ(data("system/reset")["profile"]["coins"], 0);

    // The address comes without its scheme, so this is put before it for the comparison.
    EXPECT_EQ("http://" +
                  Json::parse(fetch({.url = server->address("/enter")}).text()).value("server_url", ""),
              server->address());
    const HttpAnswer kept =
        fetch({.url = server->address("/log"), .post = true, .form = {{"log", "a line"}}});
    const std::string link = Json::parse(kept.text())["data"]["url_to_log"];
    EXPECT_TRUE(std::filesystem::exists(link.substr(std::strlen("file://"))));
    // A form written by hand: an empty line parts the header from the text, and the last boundary
    // ends with two more dashes. The "b" has to be the same as in the Content-Type below.
    const std::string ticket =
        "--b\r\nContent-Disposition: form-data; name=\"message\";\r\n\r\nHelp\r\n--b--\r\n";
    fetch({.url = server->address("/ticket"),
           .post = true,
           .body = Bytes(ticket.begin(), ticket.end()),
           .headers = {{"Content-Type", "multipart/form-data; boundary=b"}}});
    EXPECT_NE(server->traffic().calls("/ticket").at(0).dump().find("Help"), std::string::npos);
}

TEST_F(StrictServer, SellsForThePriceThatThePlayerHasSeenUnlessThatWasLongAgo) {
    // The bow costs 60, and its sale for 20 ended five seconds ago.
    const Json bow = {{"id", 1},
                      {"type", "booster"},
                      {"name", "bow"},
                      {"price", 60},
                      {"sale", {{"price", 20}, {"to_ts", seconds - 5}}}};
    server->players().changeConfig("shop_items", Json::array({bow}));
    server->players().change(PLAYER, [](Json& record) { record["save"]["profile"]["coins"] = 200; });
    int coins = 200;
    // Sorted by age, the orders run -600, 0, 10, 600, and the coins 140, 80, 60, 0. Only the order
    // made 10 seconds ago still falls into the sale. The one from 600 seconds ago would too, but
    // is too old to count, and one from the future gets no sale either.
    for (const auto& [age, price] : std::map<int, int>{{10, 20}, {0, 60}, {600, 60}, {-600, 60}}) {
        const Json order = {
            {"id", 1}, {"type", "booster"}, {"count", 1}, {"in_level", 0}, {"time", seconds - age}};
        EXPECT_EQ(data("shop/buy", order)["profile"]["coins"], coins -= price) << age;
    }
}

}
