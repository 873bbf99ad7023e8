// A few seeds run with all other tests. ./test --restless N runs as many as one likes, in the optimised
// build.
#include "plays/restless/Restless.h"
#include "app/SmallPackage.h"

#include "attic/Dialogs.h"

#include <csignal>
#include <unistd.h>

extern "C" void __sanitizer_set_death_callback(void (*)()) __attribute__((weak));

namespace {

std::string story; // the seed and the last deeds, ready for a crash

void tellStory() {
    (void)!write(STDERR_FILENO, story.data(), story.size());
}

void tellStoryWhenCrashing() {
    if (__sanitizer_set_death_callback)
        return __sanitizer_set_death_callback(tellStory);
    for (const int fatal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS, SIGILL, SIGTRAP})
        std::signal(fatal, [](int signal) {
            tellStory();
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        });
}

// A guest may log in to an account that is new, stands lower than they do, or higher.
void beginAccount(backstage::Backstage& backstage, int level) {
    backstage.players().change(backstage.user(), [&](Json& record) {
        record["save"]["profile"]["level"] = level;
        record["save"]["user_levels"] = backstage.players().winsBefore(level);
    });
}

// Only the first lands came with the game, and a server has the others.
bool hasSmallPackage(int seed) {
    return seed % 12 == 2;
}

// Every other player is logged in, and one in four has no server at all.
RobotSetup setupOf(int seed) {
    constexpr int LEVELS[] = {1, 3, 7, 9, 15, 16, 22, 27, 31, 38, 44}, COINS[] = {500, 0, 40};
    constexpr int ACCOUNTS[] = {1, 3, 20, 44};
    backstage::Programme programme = seed % 3 == 0 ? backstage::Programme{} : backstage::Programme::whole();
    programme.laterContent = hasSmallPackage(seed);
    std::function<void(backstage::Backstage&)> prepare;
    if (seed % 2 == 0)
        prepare = [level = ACCOUNTS[seed / 2 % std::size(ACCOUNTS)]](backstage::Backstage& backstage) {
            beginAccount(backstage, level);
        };
    return {.hasBackstage = seed % 4 != 0,
            .isLoggedIn = seed % 2 == 1,
            .level = LEVELS[seed % std::size(LEVELS)],
            .coins = COINS[seed % std::size(COINS)],
            .programme = programme,
            .width = 640,
            .height = 480,
            .prepare = std::move(prepare)};
}

// Some have played for weeks: they may watch videos, and open the first land's chest.
void makeVeteran(Robot& robot) {
    Json save = robot.server().getOfflineSave();
    save["profile"]["register"] = 1;
    for (int level = 10001; level <= 10005; ++level)
        save["user_levels"].push_back({{"level", level}, {"score", 5000}, {"stars", 2}});
    robot.changeSave(save);
}

// The dialogs that sell, give or ask friends. Many of them open seldom by themselves.
void openOffer(Robot& robot, Random& random) {
    const ShowRequest offers[] = {CashShop{},
                                  PagedCashShop{},
                                  BuyLife{robot.me().level(), 0},
                                  BuyVip{},
                                  FirstPurchase{},
                                  ShopSale{},
                                  StarterPack{},
                                  Mail{},
                                  AskLives{},
                                  AskResources{},
                                  EventMail{},
                                  WheelOfFortune{},
                                  InviteFriends{},
                                  RateGame{},
                                  HeroSkills{},
                                  robot.levels().entryDialogOf(random.between(1, robot.me().level()))};
    robot.dialogs().show(offers[random.below(static_cast<int>(std::size(offers)))]);
}

void playRestlessly(int seed, int deeds) {
    tellStoryWhenCrashing();
    TemporaryFolder folder;
    World world(seed);
    if (hasSmallPackage(seed))
        installSmallPackage(folder.path / "install");
    const RobotSetup setup = setupOf(seed);
    Robot robot(folder.path, world.begin(folder.path, setup));
    bindSleepingDialogs(robot.dialogs());
    if (seed % 7 < 3) // some storages are slow, and packs overtake each other there
        robot.setStorageSeconds([random = Random(seed)]() mutable { return 0.2 + 2.8 * random.unit(); });
    if (setup.level > 5 && seed % 3 != 0 && !world.isOther())
        makeVeteran(robot);
    const bool isShopping =
        seed % 5 == 3 && setup.level > 1 && !hasSmallPackage(seed); // goes from one offer to the next
    if (isShopping || (world.isOther() && setup.level > 1))
        robot.openMap();
    RestlessPlayer player(robot, seed, world, story);
    Random random(seed);
    try {
        for (int deed = 0; deed < deeds; ++deed) {
            if (isShopping && !robot.level() && robot.dialogs().showedDialogTypeArray().empty())
                openOffer(robot, random);
            player.act();
        }
        if (world.isOther())
            player.rest();
    } catch (const std::exception& problem) {
        robot.look("restless_" + std::to_string(seed));
        ADD_FAILURE() << story << problem.what();
    }
}

}

TEST(Restless, NobodyCanShakeTheGame) {
    if (const char* seed = std::getenv("SEED"))
        return playRestlessly(std::atoi(seed), 1000);
    for (const int seed : {1, 2, 3, 4})
        playRestlessly(seed, 150);
}
