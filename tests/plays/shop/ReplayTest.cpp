// The last life is lost in a level, and the player wants to try again.
#include "plays/shop/Customer.h"

#include "server/offline/SaveEditor.h"

namespace {

struct Replay : testing::Test {
    static constexpr int LEVEL = 3;

    Replay() {
        robot.system().getController<GameController>()->startGame(LEVEL);
        waitForBoard();
        robot.server().change([](SaveEditor& save) {
            while (save.takeLife()) {
            }
            save.startRefill();
        });
        robot.level()->board()->model().setCount(1);
        robot.play();
        robot.await<OutOfMoves>();
        robot.press("BtnClose");
        robot.await<Defeat>();
        robot.press("BtnReplay");
        robot.await<BuyLife>();
    }

    void waitForBoard() {
        robot.until("the board waits for a move", [&] {
            return !robot.dialogs().currentDialog() && robot.level() && robot.level()->board() &&
                   robot.canMove() && robot.isResting();
        });
    }
    bool isOnMap() { return robot.system().screenManager()->shows<Lobby>(); }

    TemporaryFolder folder;
    Customer robot{folder, {.level = 8, .coins = 100}};
};

}

TEST_F(Replay, BoughtLivesBeginTheLevelAnew) {
    EXPECT_FALSE(robot.part("BtnAsk").visible());
    robot.tap("ButtonEnerSocial");
    robot.stage.wait(1);
    EXPECT_TRUE(robot.calls("facebook/login").empty()) << "nobody logs in during a level";
    robot.press("BtnBuy2");
    waitForBoard();
    const GameFieldModel& board = robot.level()->board()->model();
    EXPECT_EQ(board.id(), LEVEL);
    EXPECT_EQ(board.count(), board.startCount());
    EXPECT_EQ(robot.me().coins(), 100 - robot.shop().stuffShopModel().getLifeStuffItemVO()->price);
    EXPECT_EQ(robot.errors(), "");
}

TEST_F(Replay, WhoBuysNoneReturnsToTheMap) {
    robot.press("BtnClose");
    robot.until("the map is there", [&] { return isOnMap(); });
    robot.stage.wait(2);
    EXPECT_FALSE(robot.sees<EnterLevel>());
}

TEST_F(Replay, ALifeThatCameMeanwhileOpensTheLevelsEntry) {
    robot.skipTime(3600);
    robot.until("a life is back", [&] { return robot.me().hasLife(); });
    robot.press("BtnClose");
    robot.await<EnterLevel>();
    EXPECT_EQ(robot.dialogs().currentDialog()->request().arguments<EnterLevel>().level, LEVEL);
    EXPECT_TRUE(isOnMap());
}
