/*
 * Gives a run a server with one odd habit, a phone clock that is wrong or sleeps at bad moments,
 * and others who play at the same time. A habit is a Manner, a function around carryOut: it may
 * alter the answer, or refuse without calling carryOut, and then the request has no effect. The
 * seed picks the habit, so a run can be repeated. begin() comes before the robot that plays,
 * because the setup it returns installs the habit, while turn() works on that robot once it runs.
 */
#include "plays/restless/Worlds.h"

#include "backstage/server/Site.h"

using backstage::Manner, backstage::Reply;

namespace {

constexpr int HOUR = 3600, YEAR = 365 * 24 * HOUR;

using CarryOut = std::function<Json()>;

// The name completes the sentence begun in World::name(). The function builds a fresh Manner for
// one backstage, so whatever the Manner remembers lasts no longer than that run.
struct Server {
    const char* name;
    Manner (*manner)(backstage::Backstage& backstage, Random random);
};

Manner terse(backstage::Backstage&, Random) {
    return [](const std::string& method, const Json&, const CarryOut& carryOut) {
        return Reply{backstage::inFewWords(method, carryOut())};
    };
}

// Two machines that know nothing of each other's sessions.
Manner forgetful(backstage::Backstage&, Random random) {
    // The lambda is mutable because each draw must move its own Random on. A login is never
    // refused, so the game can always get a new session.
    return [random](const std::string& method, const Json&, const CarryOut& carryOut) mutable {
        return Reply{method != "auth" && random.below(2) == 0 ? Json{{"error", "no session"}} : carryOut()};
    };
}

Manner busy(backstage::Backstage&, Random random) {
    return [random](const std::string&, const Json&, const CarryOut& carryOut) mutable {
        constexpr int TIMEOUT = 408, TOO_MANY_REQUESTS = 429;
        // One request in three is turned away before anything is carried out, so asking again
        // cannot do the same thing twice.
        if (random.below(3) == 0)
            return Reply{{{"error", "later"}}, random.below(2) == 0 ? TIMEOUT : TOO_MANY_REQUESTS};
        return Reply{carryOut()};
    };
}

// Any method may fail but "auth" and "mobile-sync/online", without which it would hear of no purchase.
Manner unfinished(backstage::Backstage&, Random random) {
    constexpr const char* METHODS[] = {"resource/getchests",
                                       "level/end",
                                       "auth/getprofile",
                                       "sync",
                                       "level/start",
                                       "heroes/get",
                                       "shop/buy",
                                       "resource/openchest",
                                       "event/getstatus",
                                       "mail/get",
                                       "wheel-fortune/rollwheel"};
    // The method is drawn once, when the Manner is built, so the same one fails throughout the
    // run.
    return [missing = std::string(METHODS[random.below(std::size(METHODS))])](
               const std::string& method, const Json&, const CarryOut& carryOut) {
        return method == missing ? Reply{{{"error", "not written yet"}}, 500} : Reply{carryOut()};
    };
}

// It tells the levels from a copy that is five seconds late, and tells them with every answer.
Manner late(backstage::Backstage& backstage, Random) {
    struct Copy {
        int64_t time = 0;
        Json levels, level;
    };
    // Copies are kept for each network and id, so that one player's levels never appear in
    // another's answer.
    return [&backstage, copies = std::map<std::string, std::deque<Copy>>()](
               const std::string&, const Json& values, const CarryOut& carryOut) mutable {
        constexpr int LATE_SECONDS = 5;
        const std::string network = ObjectUtil::text(values, "sn_name"),
                          id = ObjectUtil::text(values, "social_id");
        const auto copy = [&] {
            const Json save = backstage.players().record(id, network)["save"];
            return Copy{backstage::serverTime(), ObjectUtil::valueOf(save, "user_levels"),
                        ObjectUtil::getValueByKeys(save, {"profile", "level"})};
        };
        std::deque<Copy>& known = copies[network + id];
        // Copied before the request too: otherwise the very first answer would already show what
        // that request has changed.
        known.push_back(copy());
        Json answer = carryOut();
        known.push_back(copy());
        // Leaves in front the newest copy that is at least five seconds old, or the oldest there
        // is. With copies from seconds 0, 0, 3 and 3, second 6 drops the first, and the one taken
        // after the request at 0 is told.
        while (known.size() > 1 && known[1].time + LATE_SECONDS <= backstage::serverTime())
            known.pop_front();
        if (network != "no" && answer.contains("data")) {
            answer["data"]["user_levels"] = known.front().levels;
            answer["data"]["profile"]["level"] = known.front().level;
        }
        return Reply{answer};
    };
}

// What it counts in seconds it counts in full minutes.
void roundDown(Json& value) {
    constexpr int MINUTE = 60;
    constexpr const char* SECONDS[] = {"time_life_recover", "timeout",           "expires",
                                       "lifetime",          "time_unlock_bonus", "duration"};
    // 119 becomes 60 and 59 becomes 0, while zero and negative numbers stay as they are.
    for (const char* key : SECONDS)
        if (value.is_object() && value.contains(key))
            if (const int64_t seconds = ObjectUtil::toInteger(value[key]); seconds > 0)
                value[key] = seconds / MINUTE * MINUTE;
    if (value.is_structured())
        for (Json& inner : value)
            roundDown(inner);
}

Manner rounding(backstage::Backstage&, Random) {
    return [](const std::string&, const Json&, const CarryOut& carryOut) {
        Json answer = carryOut();
        roundDown(answer);
        return Reply{answer};
    };
}

// For the first minutes of this run.
Manner away(backstage::Backstage&, Random) {
    // The end is fixed when the Manner is built, 100 seconds ahead by the server's time. Until
    // then nothing is carried out, and the body is not even JSON.
    return [back = backstage::serverTime() + 100](const std::string&, const Json&, const CarryOut& carryOut) {
        return backstage::serverTime() < back ? Reply{"<html>Bad Gateway", 502} : Reply{carryOut()};
    };
}

constexpr Server SERVERS[] = {
    {"forgets its sessions", forgetful}, {"is late with its levels", late}, {"says little", terse},
    {"has often no time", busy},         {"lacks a method", unfinished},    {"counts in minutes", rounding},
    {"was away at the start", away}};

// Four neighbouring seeds share a server: 0 to 3 get the first, 4 to 7 the second, and 28 starts
// again with the first.
const Server& serverOf(int seed) {
    return SERVERS[seed / 4 % std::size(SERVERS)];
}

}

std::string World::name() const {
    // Picked by the number of the clock, so these must stand in the order of PhoneClock.
    constexpr const char* CLOCKS[] = {"an hour off", "set now and then",
                                      "right, while it sleeps during questions", "a year off"};
    return isOther() ? std::string("The server ") + serverOf(_seed).name + ", and the phone's clock is " +
                           CLOCKS[static_cast<int>(clock())]
                     : "";
}

int64_t World::clockAhead() const {
    // Sixteen seeds run ahead, the next sixteen behind.
    const int sign = _seed / 16 % 2 == 0 ? 1 : -1;
    return clock() == PhoneClock::HOUR_OFF ? sign * HOUR : clock() == PhoneClock::YEAR_OFF ? sign * YEAR : 0;
}

RobotSetup World::begin(const std::filesystem::path& folder, const RobotSetup& setup) {
    if (!isOther())
        return setup;
    RobotSetup before = setup;
    before.clockAhead = clockAhead();
    // This robot lives for one line only and meets a server without the odd habit. It uses up the
    // level, coins and prepare step of the setup, which the one returned below leaves out.
    Robot(folder, before);
    return {.programme = setup.programme,
            .clockAhead = clockAhead(),
            .width = setup.width,
            .height = setup.height,
            .prepare = [this](backstage::Backstage& backstage) {
                // The lambda holds this World, which must therefore outlive the start of the
                // robot.
                backstage.traffic().setManner(serverOf(_seed).manner(backstage, Random(_seed)));
            }};
}

// They win levels and open chests. This phone hears of it when it asks again.
std::string World::turnOfOthers(Robot& robot) {
    constexpr int HIGH_SCORE = 90'000;
    const auto winNextLevel = [&](Json& record) {
        Json& level = record["save"]["profile"]["level"];
        // From 7 the player goes to 8, and level 7 is entered as won. At 45 the level stays, and
        // 44 is entered once more.
        level = std::min(ObjectUtil::toInteger(level) + 1, 45);
        record["save"]["user_levels"].push_back(
            {{"level", ObjectUtil::toInteger(level) - 1}, {"score", HIGH_SCORE}, {"stars", 3}});
    };
    switch (_random.below(3)) {
    case 0:
        robot.backstage().players().change("gretel", winNextLevel);
        return "Gretel wins a level";
    case 1:
        robot.changeOnServer(winNextLevel);
        return "the player's second phone wins a level";
    }
    robot.changeOnServer([](Json& record) { // coins would be taken for a price that nobody has seen
        for (Json& stock : record["save"]["user_boosters"])
            stock["amount"] = ObjectUtil::integer(stock, "amount") + 1;
    });
    return "the player's second phone finds boosters";
}

std::string World::turn(Robot& robot) {
    constexpr int SELDOM = 40, NIGHT = 9 * HOUR, MOST_HOURS = 50 * 24;
    // An empty text means that nothing has happened. Conditions stand before the draw, so a world
    // without company uses up no random number here.
    if (hasCompany() && robot.hasBackstage() && _random.below(SELDOM) == 0)
        return turnOfOthers(robot);
    if (!isOther() || _random.below(SELDOM) != 0)
        return "";
    if (clock() == PhoneClock::SET_NOW_AND_THEN) {
        // Half of the time the clock goes back to no shift at all, otherwise up to fifty days
        // either way.
        const int hours = _random.below(2) == 0 ? 0 : _random.between(-MOST_HOURS, MOST_HOURS);
        robot.setClockAhead(int64_t{hours} * HOUR);
        return "the phone's clock is set " + std::to_string(hours) + " hours ahead";
    }
    if (clock() != PhoneClock::SLEEPS_DURING_QUESTIONS)
        return "";
    // The answer takes a second but the game gets only 0.05 before the stage goes inactive, so the
    // night falls between question and answer.
    robot.spoil("auth/getprofile", {.kind = Fault::SLOW, .times = 1, .seconds = 1});
    robot.system().getController<PlayerController>()->getUserProfile();
    robot.step(0.05);
    robot.stage->setActive(false);
    robot.skipTime(NIGHT);
    robot.step(0.05);
    robot.stage->setActive(true);
    return "the phone sleeps for a night while a question is on its way";
}
