/*
 * Takes a level to each of its ends, won, lost, stuck or out of moves, and checks what the player
 * sees, pays and tells friends. The tests share a fixture that registers controllers and binds
 * dialogs; each then shows a request, presses parts by their names and looks at the dialog that is
 * left, the balance or the posting. Connecting gives a player who is logged in, while the guest
 * tests leave that out and some log in halfway. Where the board matters, play() has to come before
 * board(), because it creates the session whose field board() returns.
 */
#include "features/TestDialogs.h"

#include "features/results/AskMovesModel.h"
#include "features/results/DefeatDialog.h"
#include "features/results/FinishLocationDialog.h"
#include "features/results/FriendDialogs.h"
#include "features/results/LoosingDialog.h"
#include "features/results/OverCombinationsDialog.h"
#include "features/results/VictoryDialog.h"
#include "game/VideoAdsController.h"
#include "social/SocialPostings.h"

namespace {

// Binds the real result dialogs over an empty map screen. Dialogs that a single test leads to,
// such as the shop or the purchase of lives, are bound in that test.
struct ResultsTest : testing::Test, TestDialogs {
    ResultsTest() {
        systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
        systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
        systemManager.registerModel(std::make_shared<AskMovesModel>(systemManager));
        screens().bind<EmptyScreen<Lobby>>();
        dialogs().bind<VictoryDialog>();
        dialogs().bind<DefeatDialog>();
        dialogs().bind<LoosingDialog>();
        dialogs().bind<OvertakeFriendDialog>();
        dialogs().bind<BeatFriendRecordDialog>();
        dialogs().bind<FinishLocationDialog>();
        answer("level/gettop", {{"level_top", Json::array()}});
    }

    // The wait gives the dialog time to come in before a test reads its texts or presses its
    // buttons.
    void show(const ShowRequest& request) {
        dialogs().show(request);
        wait(1.5);
    }
    // Hiding one dialog may bring up the next, hence the loop. It passes no time between rounds,
    // so it ends only because hide(true) takes the current dialog away at once; a hide that plays
    // out over several frames would keep it running forever.
    void closeAll() {
        while (Dialog* dialog = dialogs().currentDialog())
            dialog->hide(true);
        wait(0.1);
    }

    // No game screen is bound here, so the session model is generated by hand after the start.
    // Without it board() would have no field to return.
    void play(int level) {
        systemManager.getController<GameController>()->startGame(level);
        levels().generateGameSessionModel(level); // as the game screen does
        wait(1);
    }
    GameFieldModel& board() { return *levels().gameSessionFieldModel(); }
};

}

TEST_F(ResultsTest, AVictoryShowsItsStarsAndIsToldToFriends) {
    connect({"Ann"}, 1);
    // The number that is told is not always the level's: 20003 is told as 8 and 1000020153 as 3.
    // The second row sets the fourth field of Victory and is told as a boss. An ordinary win
    // spells its stars in words, a secret one gives the digit.
    const struct {
        Victory victory;
        std::string told;
    } cases[] = {
        {{7, 250, 2}, "level_complete id=7 stars=two stars"},
        {{45, 250, 3, true}, "boss_defeat level=45"},
        {{20003, 250, 1}, "secret_level_complete id=8 stars=1"},
        {{1000020153, 250, 1}, "level_complete_new_year id=3 game_name=The Paper Theatre"},
    };
    for (const auto& [victory, posting] : cases) {
        show(victory);
        // Together with the wait in show() this makes 3 seconds, time for the last star to pop up.
        wait(1.5);
        // With 2 stars the first and second popups are visible and the third is hidden, so both
        // missing and surplus stars are noticed.
        for (int star = 1; star <= 3; ++star)
            EXPECT_EQ(part("StarsPanel.Star_" + std::to_string(star) + "_popup").visible(),
                      star <= victory.stars);
        EXPECT_EQ(words("tfPoints"), "Points: 250");
        told();
        press("ButtonTellSocial");
        EXPECT_EQ(told(), posting);
        EXPECT_FALSE(dialogs().currentDialog()) << "it is done";
    }
}

TEST_F(ResultsTest, ADefeatIsFollowedByAnotherTryOrTheMap) {
    connect({}, 0);
    // Trying again without lives leads to this dialog, so it needs something to show.
    dialogs().bind<EmptyDialog<BuyLife>>();
    GameController& game = *systemManager.getController<GameController>();
    // The line depends on the kind of defeat: normally the level's number, another text when the
    // third field is set, and for 20003 the path instead of the number.
    for (const auto& [defeat, line] : std::initializer_list<std::pair<Defeat, std::string>>{
             {{7}, "Level 7"}, {{7, false, true}, "Nothing to match!"}, {{20003}, "Secret path"}}) {
        show(defeat);
        EXPECT_EQ(words("tfLevel"), line);
        closeAll();
    }
    int restarts = 0;
    const Listener listener = game.on(GameController::RESTART_GAME, [&] { ++restarts; });
    play(7);
    show(Defeat{7});
    press("BtnReplay");
    EXPECT_EQ(restarts, 1);

    // Without a life the same button has to offer lives instead of restarting, so the count of
    // restarts stays at 1.
    players().mePlayerModel().updateServerData({{"level", 20}, {"life", 0}, {"max_life", 5}});
    show(Defeat{7});
    press("BtnReplay");
    EXPECT_EQ(restarts, 1);
    EXPECT_TRUE(sees<BuyLife>());
    closeAll();

    show(Defeat{7});
    press("BtnClose");
    EXPECT_TRUE(screens().currentScreen()->request().type() == TypeKey::of<Lobby>());
}

TEST_F(ResultsTest, MoreMovesCostCoinsAndTheLevelIsLostWithoutThem) {
    connect({}, 0);
    // The dialog takes its texts from this item: the count of 5 becomes "+5 moves" and the price
    // of 29 stands on the button.
    systemManager.getController<ShopController>()->stuffShopModel().update(
        {{{"id", 1}, {"type", "service"}, {"name", "plus5"}, {"price", 29}, {"visible", 1}, {"count", 5}}});
    play(7);
    board().setCount(0);
    // The balance of 71 that is checked below is the one in this answer: the client takes over the
    // profile that the server sends with the purchase.
    answer("shop/buy", {{"profile", {{"level", 20}, {"coins", 71}, {"life", 5}, {"max_life", 5}}}});
    show(OutOfMoves{7, "plus5"});
    EXPECT_TRUE(part("Prefail_1").visible());
    EXPECT_EQ(words("Prefail_1.txt"), "+5 moves");
    EXPECT_EQ(words("BtnBuy3.tfCount"), "29");
    // Two taps, the back key and a turned window all come before the purchase is settled. None of
    // them may send a second request, lose the moves or leave the dialog standing.
    stage.tap(part("BtnBuy3"));
    stage.tap(part("BtnBuy3"));
    dialogs().currentDialog()->hide(); // the back key, while the server is asked
    stage->resizeWindow(768, 1024);
    wait(1);
    EXPECT_EQ(players().mePlayerModel().coins(), 71);
    // The balance alone would not show a double purchase, since each answer sets it to the same
    // 71. So the requests themselves are counted.
    int asked = 0;
    for (const TestRequest& request : http.requests())
        asked += request.path == "/shop/buy";
    EXPECT_EQ(asked, 1) << "nobody pays twice";
    EXPECT_FALSE(dialogs().currentDialog()) << "the level goes on";

    // The same offer once more, this time declined: closing it gives the level up and leads to the
    // defeat.
    show(OutOfMoves{7, "plus5"});
    press("BtnClose");
    EXPECT_TRUE(sees<Defeat>());
}

TEST_F(ResultsTest, ABombThatWasForgottenGoesOffBeforeTheDefeat) {
    connect({}, 0);
    systemManager.getController<ShopController>()->stuffShopModel().update({{{"id", 1},
                                                                             {"type", "service"},
                                                                             {"name", "plus5_oil_bomb"},
                                                                             {"price", 29},
                                                                             {"visible", 1},
                                                                             {"count", 5}}});
    // An expired bomb changes the content of the offer: with 3 moves left Prefail_3 is shown, with
    // none Prefail_2. Prefail_1, which stands for plain lack of moves, stays hidden in both
    // rounds.
    for (const auto& [moves, content] : {std::pair(3, "Prefail_3"), std::pair(0, "Prefail_2")}) {
        play(7);
        const GemPtr bomb = std::make_shared<BaseGemModel>();
        bomb->setSubType(GemSubType::TIMER_BOMB);
        // A timer of 0 marks the bomb as run out; that is what turns the offer into one about the
        // bomb.
        bomb->setTimer(0);
        board().cells()[0]->putGem(bomb);
        board().setCount(moves);
        show(OutOfMoves{7, "plus5_oil_bomb"});
        EXPECT_EQ(words("tfTitle"), "BOMB ACTIVATED");
        // The loop variable hides the fixture's method of the same name, hence this->part below.
        for (const char* part : {"Prefail_1", "Prefail_2", "Prefail_3"})
            EXPECT_EQ(this->part(part).visible(), std::string(part) == content);
        EXPECT_EQ(words(std::string(content) + ".txt1"), "+5");
        // Refusing has an order to it: the dialog goes, the touch lock is held during the blast,
        // then the defeat appears and the lock is released. Checking the lock at both ends also
        // catches one that is never given back.
        press("BtnClose");
        EXPECT_FALSE(dialogs().currentDialog()) << "first comes the blast";
        EXPECT_TRUE(systemManager.touchLock().isHeld()) << "the level can't be left now";
        wait(2.5);
        EXPECT_TRUE(sees<Defeat>());
        EXPECT_FALSE(systemManager.touchLock().isHeld());
        closeAll();
    }
}

TEST_F(ResultsTest, AFriendHelpsOnceInEachAttempt) {
    // Both friends play, and Ann's last visit is later than Bob's, 1000 against 500. She is the
    // one whom the request is expected to reach. With 0 coins the player can't simply buy the
    // moves.
    answer("auth", {{"prefail_request", 1},
                    {"friends", Json::array({{{"social_id", "Ann"}, {"last_visit", 1000}},
                                             {{"social_id", "Bob"}, {"last_visit", 500}}})},
                    {"profile", {{"level", 20}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}});
    connect({"Ann", "Bob"}, 2);
    // Begins a new attempt at level 7 and uses it up at once. The argument is the number of moves
    // a friend may give; it is written to the shop item before the dialog is shown, because the
    // dialog depends on it.
    const auto runOutOfMoves = [this](int friendsMoves) {
        systemManager.getController<ShopController>()->stuffShopModel().update(
            {{{"id", 1},
              {"type", "service"},
              {"name", "plus5"},
              {"price", 29},
              {"visible", 1},
              {"ask_count", friendsMoves}}});
        play(7);
        board().setCount(0);
        show(OutOfMoves{7, "plus5"});
    };
    // Without coins and with nothing to ask for, the offer would be pointless, so the defeat comes
    // straight away.
    runOutOfMoves(0);
    EXPECT_TRUE(sees<Defeat>()) << "there is nothing to ask for";
    closeAll();
    runOutOfMoves(3);
    ASSERT_TRUE(part("PanelAskMoves").visible());
    // The panel is drawn in an upright and a wide window, as the layout has to hold in both; the
    // pictures are named by width.
    for (const Point size : {Point{768, 1024}, Point{1024, 768}}) {
        stage->resizeWindow(int(size.x), int(size.y));
        wait(1);
        StageForTests::save(stage->picture(), "friend_helps_" + std::to_string(int(size.x)));
    }
    // A request that was called off doesn't use up the help: the dialog stays and the same button
    // works again. After the one that succeeds, the level goes on and no more help is offered in
    // this attempt.
    facebook->outcome = FacebookAnswer::CANCELLED;
    press("PanelAskMoves.BtnAsk");
    EXPECT_EQ(told(), "ask_moves recipient=Ann");
    EXPECT_TRUE(sees<OutOfMoves>()) << "she was not reached";
    told();
    facebook->outcome = FacebookAnswer::DONE;
    press("PanelAskMoves.BtnAsk");
    EXPECT_EQ(told(), "ask_moves recipient=Ann");
    EXPECT_FALSE(dialogs().currentDialog()) << "the level goes on";
    EXPECT_FALSE(systemManager.getModel<AskMovesModel>()->isHelpOffered());
}

TEST_F(ResultsTest, FriendsWhoWereLeftBehindAreNamed) {
    connect({"Ann", "Bob"}, 2);
    show(OvertakeFriend{"Bob", 11});
    EXPECT_EQ(words("tfLevel"), "Level 11");
    press("ButtonTellSocial");
    EXPECT_EQ(told(), "overtake_friend friend=Bob id=11");
    told();
    // The table has two rows, so the third avatar has no one to show and is hidden. The friend who
    // is named is the one in the row below the player's own.
    show(BeatFriendRecord{7, std::make_shared<const Json>(Json::parse(
                                 R"([{"user_id": "me", "score": 9}, {"user_id": "Ann", "score": 8}])"))});
    EXPECT_TRUE(part("AvatarSecond").visible());
    EXPECT_FALSE(part("AvatarThird").visible());
    StageForTests::save(stage->picture(), "record_beaten");
    press("ButtonTellSocial");
    EXPECT_EQ(told(), "beat_record friendName=Ann level=7");
    told();
    show(FinishLocation{1});
    press("BtnNextStep");
    EXPECT_EQ(told(), "finish_location location=1 name=Whispering_Woods");
}

TEST_F(ResultsTest, AGuestLogsInToTellOfAWin) {
    // Initializing without connect() leaves the player a guest.
    systemManager.getController<MobileController>()->initialize();
    wait(0.1);
    show(Victory{7, 250, 2});
    StageForTests::save(stage->picture(), "victory_of_a_guest");
    // One press does two things: it logs the guest in and then tells of the win, after which the
    // dialog closes without another touch.
    press("ButtonEnerSocial");
    EXPECT_EQ(told(), "level_complete id=7 stars=two stars");
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(ResultsTest, AGuestWhoHasFinishedALocationCanLogInAndKeepItQuiet) {
    systemManager.getController<MobileController>()->initialize();
    wait(0.1);
    show(FinishLocation{1});
    // A guest gets the login button first. Once logged in, the dialog stays open with the next
    // step and a check mark that is already set, so silence has to be chosen by clearing it.
    EXPECT_FALSE(part("BtnNextStep").visible());
    press("ButtonTellSocial");
    ASSERT_TRUE(part("BtnNextStep").visible() && part("CheckTell.CheckBox.IconCheck").visible());
    // The mark is cleared by pressing its label, so the label has to react as well as the box.
    press("CheckTell.tfCheckBox");
    press("BtnNextStep");
    EXPECT_EQ(told(), "");
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(ResultsTest, ADefeatClosesWhenSomebodyLogsInWhoHasNotComeThatFar) {
    auto& phone = *systemManager.getController<MobileController>();
    phone.initialize();
    // A defeat on level 20 fits the account and stays open, while one on level 21 lies beyond it
    // and closes. Logging out at the end makes the next round start as a guest again.
    for (const int lost : {20, 21}) { // The account is at level 20.
        wait(0.5);
        show(Defeat{lost});
        phone.mobile().socialLogIn("fb");
        wait(1.5);
        EXPECT_EQ(sees<Defeat>(), lost == 20);
        closeAll();
        phone.mobile().socialLogOut();
    }
}

TEST_F(ResultsTest, AGuestWithoutCoinsForMovesMayLeaveTheShopAndLogInForAFriendsHelp) {
    answer("auth", {{"prefail_request", 1},
                    {"friends", Json::array({{{"social_id", "Ann"}, {"last_visit", 1000}}})},
                    {"profile", {{"level", 20}, {"coins", 0}, {"life", 5}, {"max_life", 5}}}});
    dialogs().bind<EmptyDialog<CashShop, 2>>();
    // The price of 2900 is far beyond what the player has, so the button leads to the coin shop.
    // ask_count has to be above 0, or there would be no help to offer after the login.
    systemManager.getController<ShopController>()->stuffShopModel().update({{{"id", 1},
                                                                             {"type", "service"},
                                                                             {"name", "plus5"},
                                                                             {"price", 2900},
                                                                             {"visible", 1},
                                                                             {"count", 5},
                                                                             {"ask_count", 3}}});
    auto& phone = *systemManager.getController<MobileController>();
    phone.initialize();
    play(7);
    board().setCount(0);
    show(OutOfMoves{7, "plus5"});
    // Going to the shop and back twice shows that a purchase broken off doesn't leave the button
    // dead.
    for (int times = 0; times < 2; ++times) {
        press("BtnBuy3");
        ASSERT_TRUE(sees<CashShop>());
        dialogs().hide<CashShop>();
        wait(1);
    }
    EXPECT_FALSE(part("PanelAskMoves").visible());
    // The friend has to be known to the social network before the login, because the panel is
    // expected to appear as soon as that is done, in the dialog that is already open.
    facebook->playing.push_back({{"id", "Ann"}, {"first_name", "Ann"}});
    phone.mobile().socialLogIn("fb");
    wait(1);
    EXPECT_TRUE(part("PanelAskMoves").visible());
    press("BtnClose");
    EXPECT_TRUE(sees<Defeat>());
}

TEST_F(ResultsTest, AGuestPassesAFriendWithoutTellingAnybody) {
    // Nobody has logged in here, so the button for telling is hidden and the next step just closes
    // the dialog without a posting.
    show(OvertakeFriend{"Bob", 11});
    EXPECT_FALSE(part("ButtonTellSocial").visible());
    press("BtnNextStep");
    EXPECT_FALSE(dialogs().currentDialog());
    EXPECT_EQ(told(), "");
}

TEST_F(ResultsTest, AFriendWhoDoesNotPlayHelpsOnlyWhenTheRequestHasGoneOut) {
    answer("auth", {{"strokes", "1"}});
    connect({"Ann"}, 0);
    AskMovesModel& moves = *systemManager.getModel<AskMovesModel>();
    EXPECT_TRUE(moves.isAskMovesEnabled());
    for (const auto outcome : {FacebookAnswer::CANCELLED, FacebookAnswer::FAILED, FacebookAnswer::DONE}) {
        facebook->outcome = outcome;
        // Empty until the callback is called. An empty optional is not equal to false either, so
        // the comparison also fails if a cancelled or failed request never reports back.
        std::optional<bool> isSent;
        moves.askMoves(*players().getUserByID("Ann"), [&](bool answer) { isSent = answer; });
        // A friend who doesn't play gets a request instead of the ask_moves posting. It is made in
        // all three cases, but only DONE counts as sent.
        EXPECT_EQ(told(), "request to Ann");
        EXPECT_EQ(isSent, outcome == FacebookAnswer::DONE);
    }
}

TEST_F(ResultsTest, ABoardWithoutMovesIsBegunAnewOrLeft) {
    connect({}, 0);
    dialogs().bind<OverCombinationsDialog>();
    int restarts = 0;
    const Listener listener =
        systemManager.getController<GameController>()->on(GameController::RESTART_GAME, [&] { ++restarts; });
    play(7);
    // Both ways out are tried: the first restarts the level and is counted by the listener, the
    // second leaves for the map.
    show(OverCombinations{});
    press("BtnRestart");
    EXPECT_EQ(restarts, 1);
    show(OverCombinations{});
    press("BtnClose");
    EXPECT_TRUE(screens().currentScreen()->request().type() == TypeKey::of<Lobby>());
}
