// A few seeds run with all other tests. ./test --restless N runs as many as one likes, in the optimised
// build.
#include "plays/restless/Restless.h"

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

// Every other player is logged in, and one in four has no server at all.
RobotSetup setupOf(int seed) {
    constexpr int LEVELS[] = {1, 3, 7, 9, 15, 16, 22, 27, 31, 38, 44}, COINS[] = {500, 0, 40};
    return {.hasBackstage = seed % 4 != 0,
            .isLoggedIn = seed % 2 == 1,
            .level = LEVELS[seed % std::size(LEVELS)],
            .coins = COINS[seed % std::size(COINS)],
            .programme = seed % 3 == 0 ? backstage::Programme{} : backstage::Programme::whole(),
            .width = 640,
            .height = 480};
}

// The dialogs that sell, give or ask friends. Many of them open seldom by themselves.
void openOffer(Robot& robot, Random& random) {
    const ShowRequest offers[] = {CashShop{},  PagedCashShop{},  BuyLife{12, 0},  BuyVip{},   FirstPurchase{},
                                  ShopSale{},  StarterPack{},    Mail{},          AskLives{}, AskResources{},
                                  EventMail{}, WheelOfFortune{}, InviteFriends{}, RateGame{}};
    robot.dialogs().show(offers[random.below(static_cast<int>(std::size(offers)))]);
}

void playRestlessly(int seed, int deeds) {
    tellStoryWhenCrashing();
    TemporaryFolder folder;
    World world(seed);
    const RobotSetup setup = setupOf(seed);
    Robot robot(folder.path, world.begin(folder.path, setup));
    bindSleepingDialogs(robot.dialogs());
    const bool isShopping = seed % 5 == 3 && setup.level > 1; // goes from one offer to the next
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
