// A game server on this machine, with one player of a social network whose lives and levels it keeps.
#pragma once

#include "core/TestCore.h"
#include "core/utils/DateUtil.h"
#include "server/SaveChange.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "server/offline/MobileServerManager.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

// Each handler goes through answer, which chooses between a prepared answer, a lie and a real one.
// Real ones come from answerOnce, which knows each request by its instance and number, and
// carryOut, which changes the player or the guest. The handlers hold this, so the object must stay
// where it is.
class GameServerForTests {
public:
    // What it knows. A test looks at it while no request is under way.
    Json player = {{"profile", {{"level", 5}, {"coins", 70}, {"life", 5}, {"max_life", 5}}},
                   {"user_levels", {{{"level", 4}, {"score", 900}, {"stars", 2}}}}};
    Json guest;                   // the save of a guest
    bool keepsLastSave = false;   // of a guest, and answers with the one before
    Json event;                   // a timed one, as it tells of it; none at first
    int breaksOff = 0;            // how many of the next answers get lost on the way
    // While it is set nothing is carried out: player, guest and methods stay as they are.
    std::string lie;              // instead of any answer
    // These go out before lie, status and breaksOff are looked at, and the request is not carried
    // out.
    std::deque<TestAnswer> first; // instead of the next ones
    // It changes the answer alone. Without a lie, a request answered with 500 has still been
    // carried out.
    int status = 200;
    std::vector<std::string> methods; // those that were carried out

    // Both folders share answer, so a lie or a lost answer can hit either. The path /online stands
    // apart and goes on answering while the rest is broken.
    GameServerForTests() {
        for (const char* method :
             {"auth", "level/start", "level/end", "level/gettop", "mobile-sync/online", "event/startlevel",
              "event/endlevel", "event/getstatus", "event/acceptreward", "auth/getprofile",
              "main/removebooster", "main/acceptdailybonus", "mail/send", "resource/openchest",
              "quest/setreward", "wheel-fortune/rollwheel", "wheel-fortune/takeprize"})
            answer("/fb/", method);
        for (const char* method : {"core/auth/run", "core/auth/getpaidtype", "sync"})
            answer("/phone/", method);
        _http.answer("/online", {.body = "1"});
    }

    Json configuration() const {
        return {{"mobile_social_main_url", {{"fb", _http.address("/fb/{method}")}}},
                {"mobile_api_url", _http.address("/phone/{method}")},
                {"mobile_check_internet_url", _http.address("/online")}};
    }
    std::vector<TestRequest> requests() const { return _http.requests(); }
    // Event 1 with these levels. Its first one brings a reward.
    void startEvent(std::string levels, int seconds) {
        const Json prize = {{{"type", "booster"}, {"id", "1"}, {"count", 2}},
                            {{"type", "coins"}, {"count", 100}},
                            {{"type", "service"}, {"id", "13"}, {"count", 1}}};
        _http.answer("/event.json", {.body = std::move(levels)});
        event = {{"event_id", 1},
                 {"expires", seconds},
                 {"levels_url", _http.address("/event.json")},
                 {"rewards", {{"1000010000", prize}, {"1000010001", prize}}},
                 {"rewards_status", Json::object()}};
    }

private:
    void answer(const std::string& folder, const std::string& method) {
        _http.answer(folder + method, [this, method](const TestRequest& request) {
            if (!first.empty()) {
                const TestAnswer answer = first.front();
                first.pop_front();
                return answer;
            }
            TestAnswer answer;
            answer.body = lie.empty() ? answerOnce(method, request).dump() : lie;
            answer.status = status;
            // The request has been carried out by now, so a lost answer leaves a deed that the
            // server knows and the game does not. The test before the decrement stops the counter
            // at 0.
            answer.breaksOff = breaksOff > 0 && breaksOff-- > 0;
            return answer;
        });
    }

    // A request that comes again is answered again, and not carried out.
    Json answerOnce(const std::string& method, const TestRequest& request) {
        // A new key gives null, which marks a request not seen yet. The reference stays valid
        // during carryOut, because a std::map does not move its elements.
        Json& known = _answers[request.values.at("instance") + request.values.at("request")];
        if (known.is_null()) {
            methods.push_back(method);
            known = carryOut(method, request.values);
            // The number has the form of those in a save's entries. A deed that came as a request
            // is therefore passed over when a save tells of it again.
            saveChange::remember(_seen, request.values.at("instance") + "/" + request.values.at("request"));
        }
        return known;
    }

    Json carryOut(const std::string& method, const std::map<std::string, std::string>& values) {
        Json& profile = player["profile"];
        if (method == "level/start") {
            profile["life"] = profile["life"].get<int>() - 1;
        } else if (method == "level/end" && values.at("complete") == "1") {
            int level = std::stoi(values.at("id"));
            profile["life"] = profile["life"].get<int>() + 1;
            // Winning level 5 gives 6, while winning level 2 again leaves a player at 6 where they
            // are.
            profile["level"] = std::max(profile["level"].get<int>(), level + 1);
            saveSections::addLevels(player["user_levels"],
                                    {{{"level", level}, {"score", std::stoi(values.at("score"))}}});
        } else if (method == "event/endlevel" && values.at("complete") == "1") {
            // The rewards are keyed by 1000010000 plus level_id: level_id 1 looks for 1000010001.
            // A level without a reward changes nothing.
            const std::string level = std::to_string(1000010000 + std::stoi(values.at("level_id")));
            if (event["rewards"].contains(level))
                event["rewards_status"][level] = event["rewards"][level];
        } else if (method == "event/acceptreward") {
            for (Json& status : event["rewards_status"])
                status = 1;
        } else if (method == "mobile-sync/online") {
            saveChange::applyUnseen(Json::parse(values.at("save"))["entries"], _seen, player,
                                    DateUtil::now() / 1000, 1500);
        } else if (method == "sync") {
            // Returns early, because a guest's answer holds the guest's save and nothing of the
            // player.
            return {{"data", {{"save", synchronizeGuest(Json::parse(values.at("save")), values)}}}};
        }
        // A copy, so that entries and event_status go into the answer and not into the player.
        Json data = player;
        if (method == "auth")
            data["entries"] = counted();
        if (!event.is_null())
            data["event_status"] = event;
        return {{"data", data}};
    }

    Json synchronizeGuest(const Json& sent, const std::map<std::string, std::string>& values) {
        if (keepsLastSave) {
            // This kind of server joins nothing. It stores what is sent and answers with what it
            // had, which is null the first time.
            const Json known = std::exchange(guest, sent);
            return values.contains("rewrite") ? Json() : known;
        }
        if (guest.is_null() || values.contains("rewrite")) {
            guest = sent;
            // The save already contains the effect of its entries. Remembering their numbers first
            // makes applyUnseen below skip them, so 135 coins sent with their entry stay 135.
            for (const Json& entry : guest["entries"])
                saveChange::remember(_seen, entry["number"]);
            guest.erase("entries");
        }
        saveChange::applyUnseen(sent["entries"], _seen, guest, DateUtil::now() / 1000, 1500);
        Json answer = guest;
        answer["entries"] = counted();
        return answer;
    }

    Json counted() const {
        Json entries = Json::array();
        for (const Json& number : _seen)
            entries.push_back({{"number", number}});
        return entries;
    }

    std::map<std::string, Json> _answers;
    Json _seen = Json::array();
    // Declared last and so destroyed first, before the members that its handlers use.
    TestServer _http;
};

struct ServerTest : testing::Test, TestCore {
    ServerTest() {
        // DateUtil::now counts milliseconds and time counts seconds. A test skips hours by adding
        // to time.
        DateUtil::now = [this] { return time * 1000; };
    }
    ~ServerTest() override { DateUtil::now = realTime; }

    // A new run of the game, with what the last one left on the disk.
    void restart() {
        // Both go before open makes new ones. Otherwise the new manager would read the disk while
        // the old one still existed.
        server.reset();
        manager.reset();
        open();
    }
    void open() {
        AppConfig::initialize(configuration, Json::object());
        manager = std::make_shared<MobileServerManager>(MobileConfigVO{.saveSalt = "salt"});
        server = std::make_unique<ServerConnection>(manager);
    }
    void wait(double seconds) {
        // Settles even for 0 seconds. It moves the game's clock but not time, so no life comes
        // back by waiting.
        for (settle(); seconds > 0; seconds -= 0.1) {
            clock.advance(0.1);
            settle();
        }
    }

    void authorize(const std::string& network, const std::string& id = "") {
        manager->authorize(network, id, [](const Json&) {});
        settle();
    }
    // The data of the answer, or its error.
    Json ask(const std::string& method, const Json& parameters = Json::object()) {
        Json result;
        server->apiRequest(method, parameters, [&](const ServerAnswer& answer) {
            EXPECT_TRUE(result.is_null()) << method << " was answered twice";
            result = answer.ok() ? answer.data : Json(answer.error);
        });
        // An answer that is already there still gets one settle, in which a second answer would
        // show up.
        wait(result.is_null() ? 2 : 0);
        EXPECT_FALSE(result.is_null()) << method << " was never answered";
        return result;
    }
    Json win(int level, int score = 1000) {
        return ask("level/end", {{"id", level}, {"score", score}, {"stars", 1}, {"complete", 1}});
    }

    const Json& save() { return manager->getOfflineSave(); }
    // "4:900 5:1000"
    static std::string levelsOf(const Json& save) {
        // The map sorts by level, so the text does not depend on the order in the save.
        std::map<int, int> scores;
        for (const Json& level : save["user_levels"])
            scores[level["level"]] = level["score"];
        std::string text;
        for (auto [level, score] : scores)
            text += (text.empty() ? "" : " ") + std::to_string(level) + ":" + std::to_string(score);
        return text;
    }

    int64_t time = 1'700'000'000;
    Json configuration = Json::object();
    std::shared_ptr<MobileServerManager> manager;
    std::unique_ptr<ServerConnection> server;

private:
    // Initialised before the constructor body replaces DateUtil::now, so the destructor can put
    // the real one back.
    std::function<int64_t()> realTime = DateUtil::now;
};
