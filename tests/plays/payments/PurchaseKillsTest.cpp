// The game is ended after each change of a save or an order that a purchase makes, on the phone, in the store
// or on the server. The next run gives what was paid for, once.
#include "plays/ledger/Accounts.h"
#include "plays/shop/Customer.h"

#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"
#include "tools/KillEverywhere.h"

namespace {

struct PurchaseKills : testing::Test {
    // What is left of the phone and of backstage at each moment at which the store has the money.
    std::vector<std::filesystem::path> momentsOf(const std::function<void()>& purchase) {
        auto moments = copyAfterEveryChange(folder.path, copies.path, purchase, accountsIn);
        std::erase_if(moments, [](const auto& moment) {
            return !std::filesystem::exists(moment / "backstage/store" /
                                            (backstage::PLAYER + std::string(".json")));
        });
        EXPECT_GE(moments.size(), 3u);
        return moments;
    }

    void buyStarterPack(bool isLoggedIn) {
        std::vector<std::filesystem::path> moments;
        int lamps = 0;
        {
            Customer robot(folder, {.isLoggedIn = isLoggedIn, .level = 12, .coins = 10});
            lamps = robot.boosters(3);
            robot.open(StarterPack{});
            robot.press("BtnBuyNow");
            moments = momentsOf([&] {
                robot.pay();
                robot.until("the order is closed", [&] { return !robot.calls("store/close").empty(); });
            });
        }
        for (const auto& moment : moments) {
            SCOPED_TRACE(moment.filename());
            Robot robot(moment, RobotSetup{});
            robot.stage.wait(1);
            std::vector<Json> saves = {robot.server().getOfflineSave()};
            if (isLoggedIn)
                saves.push_back(robot.onServer()["save"]);
            for (const Json& save : saves) {
                EXPECT_EQ(save["profile"]["coins"], 10 + 135);
                EXPECT_EQ(Customer::boostersIn(save, 3), lamps + 2);
            }
        }
    }

    TemporaryFolder folder, copies;
};

}

TEST_F(PurchaseKills, LeaveAGuestOneStarterPack) {
    buyStarterPack(false);
}

TEST_F(PurchaseKills, LeaveAPlayerOfANetworkOneStarterPack) {
    buyStarterPack(true);
}

// The wheel's first prize is 30 coins. Where the game never heard of it, the second one is a mirror.
TEST_F(PurchaseKills, LeaveOnePrizeOfTheWheel) {
    std::vector<std::filesystem::path> moments;
    int mirrors = 0;
    {
        Customer robot(folder, {.isLoggedIn = true, .level = 12, .coins = 0});
        mirrors = robot.boosters(2);
        robot.open(WheelOfFortune{});
        robot.press("BtnSpinMoney");
        moments = momentsOf([&] {
            robot.pay();
            robot.dialogs().hide<WheelOfFortune>(true);
            robot.stage.wait(1);
        });
    }
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.filename());
        Robot robot(moment, RobotSetup{});
        robot.stage.wait(1);
        if (robot.system().getController<WheelOfFortuneController>()->givePlayerFreeSpin())
            robot.system().getModel<WheelModel>()->rollWheel();
        robot.stage.wait(1);
        EXPECT_EQ(
            robot.me().coins() / 30 + Customer::boostersIn(robot.server().getOfflineSave(), 2) - mirrors, 1);
    }
}
