// Whatever comes between a deed and its answer: when all has settled and the game was started anew, phone and
// server agree, what was paid for was given once, what was given was paid once, and nobody else has any of
// it. Here a few fields of the table are played; ./test --ledger plays it whole.
#include "plays/ledger/Disturbances.h"

#include <malloc.h>

namespace {

namespace fs = std::filesystem;

constexpr const char* ACCOUNTS[] = {"no", "fb", "vk"};

void beginAnew(Bookkeeper& robot) {
    robot.playAs("fb");
    robot.skipTime(100); // for a minute, wins that were confirmed outlive what the server says
    robot.changeOnServer([](Json& record) {
        for (const char* part : {"daily", "wheel", "chests", "event"})
            record[part] = Json::object();
        for (const char* part : {"news", "invited", "quest_paid"})
            record.erase(part);
        record["mail"] = Json::array();
    });
    robot.changeAll(makeVeteran);
}

RobotSetup familysPhone() {
    return {.programme = {.event = true}, .width = 640, .height = 480};
}

// One phone, on which a guest has played and two who have an account. It plays on from deed to deed, because
// each of them ends with a new start.
class Family {
public:
    explicit Family(const Deed& deed) : _deed(deed) {
        // Each run loads the same pictures, which is faster into memory that the last one has used.
        mallopt(M_ARENA_MAX, 1);
        mallopt(M_MMAP_THRESHOLD, 1 << 30);
        mallopt(M_TRIM_THRESHOLD, 1 << 30);
    }

    void play(const Disturbance& disturbance) {
        if (!_robot)
            begin();
        beginAnew(*_robot);
        _robot->playAs(disturbance.player);
        if (disturbance.player == "no")
            _robot->changeAll(makeVeteran);
        if (disturbance.clockAhead != 0)
            start(_phone, disturbance.clockAhead);
        Bookkeeper& robot = *_robot;
        if (_deed.prepare)
            _deed.prepare(robot);
        robot.waitFor([&] { return robot.isAllTold(); });
        _before.clear();
        for (const char* account : ACCOUNTS)
            _before[account] = robot.onPhone(account);

        Scene scene{robot, _deed, _phone, newFolder()};
        disturbance.play(scene);
        _areLivesBack = disturbance.isNight;
        if (scene.kills.empty()) {
            robot.mend();
            robot.setNetwork(true);
            robot.rest(15);
            robot.waitFor([&] { return robot.isAllTold(); });
            robot.rest(1);
            if (disturbance.brings.empty()) // what another device has done comes with the next login
                EXPECT_EQ(asText(difference(robot.atServer(), robot.onPhone())), "nothing")
                    << "more than at the server, before the next start";
            scene.kills.push_back(_phone);
        }
        _isDone = false;
        for (const fs::path& left : scene.kills) {
            SCOPED_TRACE(left.filename());
            start(left);
            compare(disturbance, left == scene.kills.back());
        }
    }

    void giveUp() { _robot.reset(); } // the next one begins with a new phone

private:
    fs::path newFolder() { return _folders.emplace_back(std::make_unique<TemporaryFolder>())->path; }

    void begin() {
        start(newFolder());
        _robot->changeAll(makeVeteran);
        _robot->playAs("vk");
    }

    // Where the clock is wrong there is no network, which would put it right.
    void start(const fs::path& phone, int64_t clockAhead = 0) {
        _robot.reset();
        _phone = phone;
        if (std::exchange(_areKnown, true) && !fs::exists(_phone / "storage"))
            beginAgainWithoutNetwork();
        RobotSetup setup = clockAhead == 0 ? familysPhone() : phoneWithoutNetwork();
        setup.clockAhead = clockAhead;
        _robot = std::make_unique<Bookkeeper>(_phone, setup);
    }

    static RobotSetup phoneWithoutNetwork() {
        RobotSetup setup = familysPhone();
        setup.prepare = [](backstage::Backstage& backstage) {
            backstage.traffic().spoil(backstage::Traffic::SERVER, {Fault::GONE});
        };
        return setup;
    }

    // The game was installed anew. Its guest wins the first levels once more before it hears of what was.
    void beginAgainWithoutNetwork() {
        Bookkeeper robot(_phone, phoneWithoutNetwork());
        for (const int level : {1, 2})
            for (const char* method : {"level/start", "level/end"})
                robot.system().getController<ServerConnection>()->apiRequest(
                    method, {{"id", level}, {"score", 3000}, {"stars", 1}, {"complete", 1}});
        robot.rest(5);
    }

    // What the player may have got: one or the other.
    std::vector<Sums> allowedSums(Disturbance::Outcome outcome, bool isLast) const {
        bool mayBeDone = true, mayBeNothing = false;
        if (outcome == Disturbance::REFUSED)
            mayBeDone = _deed.isFinal;
        else if (outcome == Disturbance::UNHEARD)
            mayBeDone = _deed.needs != Deed::SERVER;
        else if (outcome == Disturbance::UNREACHABLE)
            mayBeDone = _deed.needs == Deed::NOTHING;
        else if (outcome == Disturbance::UNTOLD)
            mayBeNothing = _deed.needs != Deed::CONNECTION;
        else if (outcome == Disturbance::GROWING)
            mayBeNothing = !_isDone && !isLast;

        std::vector<Sums> allowed;
        if (mayBeDone)
            allowed = {_deed.brings, _deed.alone.empty() ? _deed.brings : _deed.alone};
        if (mayBeNothing || !mayBeDone)
            allowed.emplace_back();
        return allowed;
    }

    void compare(const Disturbance& disturbance, bool isLast) {
        Bookkeeper& robot = *_robot;
        const bool isLogin = !_deed.takesFromGuest.empty();
        const std::string player = isLogin ? "fb" : disturbance.player;
        robot.playAs(player); // also where a login's first attempt has failed, or the phone is new
        EXPECT_TRUE(robot.waitFor([&] { return robot.isAllTold() && !robot.isOrderOpen(); }))
            << "something still waits";
        robot.rest(1);
        std::vector<std::string> allowed;
        for (Sums sums : isLogin ? std::vector{_deed.brings} : allowedSums(disturbance.outcome, isLast)) {
            for (const auto& [name, count] : disturbance.brings)
                sums[name] += count;
            if (_areLivesBack)
                sums["lives"] = ALL_LIVES - _before[player]["lives"];
            allowed.push_back(asText(difference({}, sums)));
        }
        for (const char* account : ACCOUNTS) {
            const bool isPlayers = account == player;
            Sums now = robot.onPhone(account);
            if (disturbance.isNight && !isPlayers) // whose lives are counted later
                now["lives"] = _before[account]["lives"];
            const std::string grown = asText(difference(_before[account], now));
            const Sums taken = std::string_view(account) == "no" ? _deed.takesFromGuest : Sums();
            EXPECT_TRUE(isPlayers ? std::ranges::count(allowed, grown) > 0 : grown == asText(taken))
                << account << " has got " << grown;
            _isDone = _isDone || (isPlayers && grown != "nothing");
        }
        EXPECT_EQ(asText(difference(robot.atServer(), robot.onPhone())), "nothing")
            << "more than at the server";
    }

    const Deed& _deed;
    std::vector<std::unique_ptr<TemporaryFolder>> _folders;
    fs::path _phone;
    std::unique_ptr<Bookkeeper> _robot;
    std::map<std::string, Sums> _before; // by account
    bool _areKnown = false;              // a robot has played on this phone
    bool _areLivesBack = false;          // it has taken long enough
    bool _isDone = false;                // at an earlier moment of the same deed
};

struct Ledger : testing::TestWithParam<Deed> {};

// A few fields of the table are played with all other tests.
const bool isWhole = std::getenv("LEDGER") != nullptr;

std::vector<Deed> deedsToPlay() {
    constexpr size_t STEP = 6;
    std::vector<Deed> some;
    for (size_t index = 0; index < allDeeds().size(); index += isWhole ? 1 : STEP)
        some.push_back(allDeeds()[index]);
    return some;
}

std::vector<Disturbance> disturbancesToPlay(const Deed& deed) {
    const std::vector<Disturbance>& all = allDisturbances();
    const size_t place = std::ranges::find(allDeeds(), deed.name, &Deed::name) - allDeeds().begin();
    const char* wanted = std::getenv("DISTURBANCE");
    std::vector<Disturbance> some;
    std::ranges::copy_if(all, std::back_inserter(some), [&](const Disturbance& one) {
        // Without a server there is no event, and nothing can be prepared.
        const bool needsServer =
            deed.prepare || deed.needs != Deed::NOTHING || deed.call.starts_with("event/");
        if (one.clockAhead != 0 && needsServer)
            return false;
        return wanted ? one.name == wanted : isWhole || &one == &all[place % all.size()];
    });
    return some;
}

}

TEST_P(Ledger, IsRight) {
    Family family(GetParam());
    for (const Disturbance& disturbance : disturbancesToPlay(GetParam())) {
        SCOPED_TRACE(GetParam().name + " with " + disturbance.name);
        try {
            family.play(disturbance);
        } catch (const std::exception& problem) {
            ADD_FAILURE() << problem.what();
            family.giveUp();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Of, Ledger, testing::ValuesIn(deedsToPlay()),
                         [](const auto& deed) { return deed.param.name; });
