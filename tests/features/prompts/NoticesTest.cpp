// What the game asks and tells between levels, and when it keeps quiet.
#include "features/TestDialogs.h"

#include "features/presents/ViralQuest.h"
#include "features/prompts/InactiveController.h"
#include "features/prompts/RateGameController.h"
#include "features/prompts/RateGameDialog.h"
#include "player/Offerings.h"
#include "shop/WheelModel.h"

namespace {

struct NoticesTest : testing::Test, TestDialogs {
    NoticesTest() {
        systemManager.registerModel(std::make_shared<ViralModel>(systemManager));
        systemManager.registerModel(std::make_shared<WheelModel>(systemManager));
        systemManager.registerController(
            std::make_shared<RateGameController>(systemManager, RateGameController::ownRule()));
        systemManager.registerController(std::make_shared<InactiveController>(systemManager));
        dialogs().bind<RateGameDialog>();
        dialogs().bind<ViralDialog>();
        dialogs().bind<EmptyDialog<InviteFriends>>();
        dialogs().bind<EmptyDialog<EventInvitation>>();
        screens().bind<EmptyScreen<Lobby>>();
        answer("auth", {{"profile", {{"level", 20}, {"register", 1000000000}}}});
        // Keeps the address instead of leaving the game, and returns true as a browser that has
        // opened it would. The handler holds this, so it may not be called after the fixture is
        // gone.
        machine.phone.setBrowser([this](const std::string& address) {
            opened = address;
            return true;
        });
    }

    // Reports a win through the same event that the game sends, so the registered controllers
    // react by themselves. If that brings up a dialog, the longer wait lets it come in before a
    // button is pressed; otherwise a moment is enough.
    void win(int level, int movesLeft) {
        game().dispatch(GameController::TRACK_WIN_GAME,
                        {{"lastLevelPlayed", level}, {"countAfterWin", movesLeft}});
        wait(dialogs().currentDialog() ? 3 : 0.1);
    }
    GameController& game() { return *systemManager.getController<GameController>(); }

    std::string opened;
};

}

TEST_F(NoticesTest, APlayerIsAskedForStarsAtAHappyMoment) {
    connect({}, 0); // on level 20
    win(9, 20);
    EXPECT_FALSE(sees<RateGame>());
    win(10, 20);
    EXPECT_FALSE(sees<RateGame>()) << "an easy win";
    // Two things differ from the win before: a restart came first, and 5 moves are left instead of
    // 20.
    game().dispatch(GameController::RESTART_GAME);
    win(11, 5);
    ASSERT_TRUE(sees<RateGame>()) << "a narrow win";
    press("BtnClose");

    // These nine wins leave the count one short of ten. The next win completes it, and then even
    // 20 spare moves don't keep the question away.
    for (int wins = 0; wins < 9; ++wins)
        win(12, 0);
    EXPECT_FALSE(sees<RateGame>()) << "only after ten more wins";
    win(12, 20);
    ASSERT_TRUE(sees<RateGame>());
    press("BtnRate_4_Stars");
    // Four stars lead to a letter instead of the store. Its subject and text are part of the
    // address, so blanks and line breaks have to be percent-encoded, or the mail program may cut
    // it short.
    EXPECT_TRUE(opened.starts_with("mailto:")) << opened;
    EXPECT_EQ(opened.find_first_of(" \n"), std::string::npos) << opened;
    for (int wins = 0; wins < 12; ++wins)
        win(12, 0);
    EXPECT_FALSE(sees<RateGame>()) << "the player has answered";
}

TEST_F(NoticesTest, TheUsualRuleIsALittleStricter) {
    connect({}, 0);
    // A second controller with the default rule, beside the registered one. Its methods are called
    // directly and no event is dispatched, so the registered controller doesn't count these wins.
    RateGameController usual(systemManager, {});
    RateService& rating = systemManager.getController<MobileController>()->mobile().rateService();
    usual.onGameWin(10, 3);
    EXPECT_EQ(rating.getActionCounter(), 1) << "no level is a short cut";
    // Fills the counter up to 10 by hand, so that the two wins below differ in their spare moves:
    // 0 moves show nothing, 1 move brings the dialog.
    while (rating.getActionCounter() < 10)
        rating.incrementActionCounter();
    usual.onGameLose();
    usual.onGameWin(11, 0);
    EXPECT_FALSE(dialogs().checkShowing<RateGame>()) << "a win needs a move to spare";
    usual.onGameWin(12, 1);
    EXPECT_TRUE(dialogs().checkShowing<RateGame>());
    wait(3);
}

TEST_F(NoticesTest, WhoLetsTheGameLieIsShownOneThingAfterTheOther) {
    bool isEvent = true;
    // Both offers wait for the same occasion, each with a condition that is asked when its turn
    // comes. The event's condition reads isEvent by reference, so the test can switch it off
    // later.
    systemManager.getModel<Offerings>()->offer(Occasion::IDLE_ON_MAP, InviteFriends{}, [] { return true; });
    systemManager.getModel<Offerings>()->offer(Occasion::IDLE_ON_MAP, EventInvitation{},
                                               [&] { return isEvent; });
    screens().show(Lobby{});
    wait(1);
    stage.wait(60);
    EXPECT_FALSE(dialogs().currentDialog()) << "a guest is left in peace";
    connect({}, 0);
    // After this touch 59 seconds bring nothing and 2 more bring an offer, which puts the limit at
    // about a minute. The same two waits are repeated after each dialog is hidden.
    stage.tap({5, 5});
    stage.wait(59);
    EXPECT_FALSE(dialogs().currentDialog());
    wait(2);
    ASSERT_TRUE(sees<EventInvitation>()) << "the other one has had its turn";
    dialogs().currentDialog()->hide(true);
    stage.wait(59);
    wait(2);
    ASSERT_TRUE(sees<InviteFriends>());
    dialogs().currentDialog()->hide(true);
    // With its condition false the event is passed over, so the invitation of friends comes twice
    // in a row.
    isEvent = false;
    stage.wait(59);
    wait(2);
    EXPECT_TRUE(sees<InviteFriends>());
}

TEST_F(NoticesTest, FriendsAreWorthAHandfulOfCoins) {
    connect({}, 0);
    // Invitations stand at 3 of 3, the level at 20 of 30 and the dress at 0 of 1, so the first
    // condition is met and the other two are not.
    answer("quest/getviral",
           {{"viral_quest",
             {{"payed", 0},
              {"complete", 2}, // any number but 0
              {"conditions",
               {{"1", {{"need", {{"invite", 3}}}, {"have", {{"invite", 3}}}}},
                {"2", {{"need", {{"level", 30}}}, {"have", {{"level", 20}}}, {"reward", {{"count", 50}}}}},
                {"3", {{"need", {{"dress", 1}}}, {"have", {{"dress", 0}}}}}}}}}});
    // The coins that are paid come from this answer: 25, not the 50 that the second condition
    // carries.
    answer("quest/setreward", {{"viral_quest", {{"reward", 25}}}});
    open(ViralQuest{});
    StageForTests::save(stage->picture(), "viral_quest");
    EXPECT_EQ(systemManager.getModel<ViralModel>()->getConditions().size(), 3u);
    const ViralModel& quest = *systemManager.getModel<ViralModel>();
    EXPECT_TRUE(quest.isInviteComplete());
    EXPECT_FALSE(quest.isDressedComplete() || quest.isQuestComplete() || quest.isResoursesComplete());
    // The balance is read before the button is pressed, so the check holds whatever the player
    // started with.
    const int coins = players().mePlayerModel().coins();
    press("BtnTake");
    EXPECT_FALSE(dialogs().currentDialog());
    EXPECT_EQ(players().mePlayerModel().coins(), coins + 25);
}
