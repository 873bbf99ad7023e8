// The real program is killed at a random instant of play, of a purchase or of an update, and started again.
// Whatever the player had seen or paid for must be there. ./test --kills N tries as many seeds as one likes.
#include "app/SmallPackage.h"
#include "platform/basics/Random.h"
#include "plays/journey/Adventurer.h"
#include "shop/ShopController.h"
#include "tools/KillEverywhere.h"

#include <csignal>
#include <sys/mman.h>
#include <sys/wait.h>

namespace {

namespace fs = std::filesystem;

// What the player knew when the game was killed. It lies in memory that outlives the game.
struct Memory {
    int level = 0, stars = 0;
    int packsAsked = 0, packsPaid = 0; // before and after Buy was pressed in the store
};

int starsOf(Robot& robot) {
    int stars = 0;
    for (const LevelInfoVO& level : robot.levels().passedLevelVOVec())
        stars += level.stars;
    return stars;
}

// One phone: a first run that is killed, and a second one that looks at what is left.
class Life {
public:
    explicit Life(int seed) : _seed(seed), _random(seed) {}
    virtual ~Life() { munmap(&_memory, sizeof _memory); }

    // Where the game's day ends before the kill has come, a new phone is tried at an earlier instant.
    void liveUntilKilled() {
        for (int day = 1; !isKilledToday(); ++day) {
            ASSERT_LT(day, 10) << "seed " << _seed << " is never killed";
            _random.unit();
            _share /= 2;
            _memory = {};
            for (const auto& entry : fs::directory_iterator(_phone.path))
                fs::remove_all(entry);
        }
    }

    virtual void inspect() = 0;

protected:
    virtual void live() = 0;

    bool isKilledToday() {
        constexpr int NOT_KILLED = 2;
        const pid_t child = fork();
        if (child == 0) {
            setenv("TMPDIR", _phone.path.c_str(), 1); // a killed process clears nothing away
            try {
                live();
            } catch (const std::exception& problem) {
                std::cerr << problem.what() << '\n';
                _exit(1);
            }
            _exit(NOT_KILLED);
        }
        int status = 0;
        waitpid(child, &status, 0);
        const bool isKilled = WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 9;
        EXPECT_TRUE(isKilled || (WIFEXITED(status) && WEXITSTATUS(status) == NOT_KILLED))
            << "seed " << _seed << " has failed";
        return isKilled || testing::Test::HasFailure();
    }

    // The kill comes just before one of the next changes of the disk, or else at any instant at all.
    void killWithin(int names, double seconds) {
        if (_random.below(2) == 0)
            return killAfterRenames(static_cast<int>(_random.below(names) * _share));
        const double delay = 0.001 + _random.unit() * seconds * _share;
        sigevent event{};
        event.sigev_notify = SIGEV_SIGNAL;
        event.sigev_signo = SIGKILL;
        itimerspec time{};
        time.it_value = {static_cast<time_t>(delay), static_cast<long>(std::fmod(delay, 1) * 1e9)};
        timer_t timer;
        timer_create(CLOCK_PROCESS_CPUTIME_ID, &event, &timer);
        timer_settime(timer, 0, &time, nullptr);
    }

    RobotSetup setup() const { return {.isLoggedIn = _seed % 2 == 1, .width = 640, .height = 480}; }

    const int _seed;
    TemporaryFolder _phone;
    Memory& _memory = *new (
        mmap(nullptr, sizeof(Memory), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Memory;

private:
    Random _random;
    double _share = 1; // of the time in which the kill may come
};

class Playing : public Life {
    using Life::Life;

    void live() override {
        RobotSetup first = setup();
        first.level = 4 + _seed % 10;
        first.coins = 10'000;
        Adventurer player(_phone, first);
        const Listener watch = player.stage->on(Stage::FRAME, [&] {
            _memory.level = player.me().level();
            _memory.stars = starsOf(player);
        });
        player.stage.wait(0.1);
        killWithin(60, 4);
        player.travelBeyond(*first.level + 3);
    }

    void inspect() override {
        Robot robot(_phone.path, setup());
        robot.openMap();
        EXPECT_GE(robot.me().level(), _memory.level);
        EXPECT_GE(starsOf(robot), _memory.stars);
        EXPECT_EQ(robot.errors(), "");
    }
};

// Coins for money, and boosters for coins, again and again.
class Buying : public Life {
    using Life::Life;
    static constexpr int COINS = 1000, PACK = 25, MIRROR = 2;

    static StuffItem mirror(Robot& robot) {
        return robot.system().getController<ShopController>()->stuffShopModel().getBoosterStuffItemVOByID(
            MIRROR);
    }

    void live() override {
        RobotSetup first = setup();
        first.level = 12;
        first.coins = COINS;
        Traveller player(_phone, first);
        player.openMap();
        ShopController& shop = *player.system().getController<ShopController>();
        killWithin(40, 0.3);
        for (int round = 0; round < 10; ++round) {
            shop.buyForCash("coins_pack_25", [](bool) {});
            player.until("the store asks",
                         [&] { return Robot::find(*player.stage, "BtnRehearsalBuy") != nullptr; });
            ++_memory.packsAsked;
            player.press("BtnRehearsalBuy");
            ++_memory.packsPaid;
            player.stage.wait(2);
            shop.buyStuff({.item = mirror(player)});
            player.stage.wait(1);
        }
    }

    // Twice, because an order that is still open must not bring its coins again.
    void inspect() override {
        for (int run = 0; run < 2; ++run) {
            Robot robot(_phone.path, setup());
            robot.openMap();
            int worth = robot.me().coins();
            for (const Json& stock : robot.server().getOfflineSave().value("user_boosters", Json::array()))
                if (ObjectUtil::integer(stock, "booster_id") == MIRROR)
                    worth += ObjectUtil::integer(stock, "amount") * mirror(robot)->price;
            EXPECT_THAT(worth,
                        testing::AnyOf(COINS + PACK * _memory.packsPaid, COINS + PACK * _memory.packsAsked));
            EXPECT_EQ(robot.errors(), "");
        }
    }
};

// The game comes with a part of its content, some of it old. It installs that, fetches what is newer, and
// after a win the rest.
class Updating : public Life {
    using Life::Life;

    RobotSetup smallPackage() const {
        return {.programme = {.laterContent = true}, .width = 640, .height = 480};
    }

    static void winAndFetch(Adventurer& player) {
        player.travelBeyond(player.me().level());
        player.until("all is there", [] { return !MobileBackloadAssetsUpdater::isBaseContentUsed(); });
    }

    void live() override {
        const fs::path list = _phone.path / "install/assets/version.json";
        installSmallPackage(_phone.path / "install");
        Json record = Json::parse(contentOf(list));
        record["version"] = "old";
        for (size_t index = _seed % 5; index < record["content"]["AND_HD"].size(); index += 5)
            record["content"]["AND_HD"][index]["ver"] = "old";
        std::ofstream(list) << record;

        const bool isEarly = _seed % 2 == 0;
        if (isEarly)
            killWithin(500, 2);
        Adventurer player(_phone, smallPackage());
        player.travelBeyond(1);
        _memory.level = player.me().level();
        if (!isEarly)
            killWithin(50, 0.3);
        player.until("all is there", [] { return !MobileBackloadAssetsUpdater::isBaseContentUsed(); });
    }

    void inspect() override {
        Adventurer player(_phone, smallPackage());
        EXPECT_GE(player.me().level(), _memory.level);
        winAndFetch(player);
        const fs::path built = "build/content/install/assets/AND_HD";
        for (const auto& file : fs::recursive_directory_iterator(built)) {
            const fs::path name = fs::relative(file.path(), built);
            EXPECT_TRUE(file.is_directory() ||
                        contentOf(file) == contentOf(_phone.path / "storage/assets/AND_HD" / name))
                << name;
        }
        EXPECT_EQ(player.errors(), "");
    }
};

std::unique_ptr<Life> lifeOf(int seed) {
    if (seed % 3 == 0)
        return std::make_unique<Playing>(seed);
    if (seed % 3 == 1)
        return std::make_unique<Buying>(seed);
    return std::make_unique<Updating>(seed);
}

}

TEST(Kills, LoseNothing) {
    std::map<int, std::unique_ptr<Life>> lives;
    const char* chosen = std::getenv("SEED");
    for (const int seed : chosen ? std::vector{std::atoi(chosen)} : std::vector{1, 2, 3})
        lives[seed] = lifeOf(seed);

    // All are killed before any is inspected: a process that has run the game has threads, and can't be
    // forked.
    for (const auto& [seed, life] : lives)
        life->liveUntilKilled();
    for (const auto& [seed, life] : lives) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        life->inspect();
    }
}
