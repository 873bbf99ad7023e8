// Networks and servers that take their time: whoever waits sees it, and nobody acts for somebody else
// meanwhile.
#include "plays/map/Traveller.h"

#include "framework/dialogs/SpinnerManager.h"
#include "services/MobileController.h"

namespace {

// Plays the game against answers that are slowed on purpose and checks when the spinner is up:
// while somebody waits for a button, a post or a login, and not for what the game asks by itself.
// Patient adds to Traveller the questions the tests share, and pressAndWatch(), which compares the
// texts of sight() from frame to frame. Each test first brings the game to its place and then
// spoils calls, so that the delay meets the step under test and not the way there.
struct Patient : Traveller {
    using Traveller::Traveller;

    bool isSpinning() { return system().spinnerManager()->isShowing(); }
    Mobile& phone() { return system().getController<MobileController>()->mobile(); }
    void tap(const std::string& name) { stage.tap(placeOf(name)); }

    // Two texts differ as soon as the screen, an open dialog, the coins or the lives do, so 1000
    // coins that become 900 count as a change although no dialog moves.
    std::string sight() {
        std::string seen(screens().currentScreen()->request().type().name());
        for (const TypeKey& dialog : dialogs().showedDialogTypeArray())
            seen += ", " + std::string(dialog.name());
        return seen + ", " + std::to_string(me().coins()) + " coins, " + std::to_string(me().lifeCount()) +
               " lives";
    }
    // Whatever comes of the button late must come out of a spinner.
    void pressAndWatch(const std::string& button) {
        constexpr double FRAME = 1.0 / 30, LONGEST_SECONDS = 1.6;
        press(button);
        std::string seen = sight();
        double silence = 0;
        for (double time = 0; time < 8; time += FRAME) {
            stage.wait(FRAME);
            const std::string before = std::exchange(seen, sight());
            // The silence judged here is the one before this frame. An effect that comes after 3 s
            // of rest without a spinner fails; a button that changes nothing within the 8 s
            // passes.
            if (before != seen)
                EXPECT_LT(silence, LONGEST_SECONDS) << button << ": " << before << " became " << seen;
            // Counting starts anew at a change, under a spinner and while something moves. The
            // limit of 1.6 s is 48 frames of rest in a row.
            silence = before != seen || isSpinning() || !isResting() ? 0 : silence + FRAME;
        }
    }
};

}

TEST(Waiting, ForAPostThatHoldsBackTheNextDialogIsSeen) {
    Patient robot({.isLoggedIn = true, .level = 2});
    robot.openMap();
    robot.press("Point_2");
    robot.win();
    robot.press("BtnNext");
    robot.await<HeroLevelUp>("there is more good news");
    // Spoiled once the dialog is open, so that the 4 s meet the post; the look after 1.5 s falls
    // well inside them.
    robot.spoil("facebook/", {.kind = Fault::SLOW, .seconds = 4});
    robot.press("ButtonTellSocial");
    robot.stage.wait(1.5);
    robot.look("waiting_for_a_post");
    EXPECT_TRUE(robot.isSpinning());
    robot.await<BoosterDiscovered>("the next news is there");
    EXPECT_FALSE(robot.isSpinning());
}

TEST(Waiting, ForAnAccountTheGuestCanDoNothingInItsName) {
    Patient robot({.level = 15, .coins = 0});
    // The account has 500 coins and the guest none, so the balance at the end tells whose save is
    // played.
    robot.changeOnServer(
        [](Json& record) { record["save"]["profile"].update({{"level", 15}, {"coins", 500}}); });
    robot.openMap();
    robot.press("Point_15");
    robot.await<EnterBossLevel>("the villain waits");
    robot.dialogs().enqueueAsLast(InviteFriends{});
    robot.spoil("auth", {.kind = Fault::SLOW, .seconds = 9});
    robot.phone().socialLogIn("fb");
    robot.until("the server is asked", [&] { return !robot.calls("auth").empty(); });
    // Seven seconds fit into the delay of nine: neither the tap nor the back button may change the
    // dialog while the login is under way.
    for (int second = 0; second < 7; ++second) {
        robot.stage.wait(1);
        robot.tap("BtnStartBoss_1");
        robot.pressBack();
        EXPECT_TRUE(robot.isSpinning());
        EXPECT_TRUE(robot.dialogs().checkShowing<EnterBossLevel>());
    }
    robot.until("the account plays", [&] { return robot.isLoggedIn(); });
    robot.stage.wait(2);
    EXPECT_FALSE(robot.isSpinning());
    EXPECT_EQ(robot.me().coins(), 500 + MobileController::FIRST_LOGIN_COINS);
}

TEST(Waiting, ForWhatTheGameAsksByItselfBeginsWithAButton) {
    for (const char* button : {"BtnMailInPanel", "BtnBuyVip"}) {
        SCOPED_TRACE(button);
        Patient robot(
            {.isLoggedIn = true, .level = 20, .coins = 1000, .programme = backstage::Programme::whole()});
        robot.openMap();
        robot.stage.wait(3);
        if (std::string_view(button) == "BtnBuyVip")
            robot.open(BuyVip{});
        // Counted before the sleep, so that the one login more is that of the waking.
        const size_t logins = robot.calls("auth").size();
        robot.spoil("server", {.kind = Fault::SLOW, .seconds = 8});
        robot.stage->setActive(false);
        robot.skipTime(3600);
        robot.stage->setActive(true);
        // Four of the eight seconds pass without a spinner; the button is then pressed while the
        // slow answer is still due.
        for (int second = 0; second < 4; ++second) {
            robot.stage.wait(1);
            EXPECT_FALSE(robot.isSpinning()) << "after " << second + 1 << " s";
        }
        EXPECT_EQ(robot.calls("auth").size(), logins + 1);
        robot.press(button);
        robot.stage.wait(1.1);
        EXPECT_TRUE(robot.isSpinning());
        robot.mend();
        robot.until("nobody waits any more", [&] { return !robot.isSpinning(); });
    }
}

TEST(Waiting, BehindAButtonIsSeen) {
    const struct {
        ShowRequest dialog; // none for the map
        std::vector<const char*> buttons;
    } PLACES[] = {
        {{}, {"BtnMailInPanel", "BtnAddFriend", "BtnWheel", "BtnSale", "BtnVip", "PanelCoins.BtnAdd"}},
        {BuyVip{}, {"BtnBuyVip"}},
        {BuyLife{.level = 12}, {"BtnAsk", "BtnBuy2"}},
        {InviteFriends{}, {"BtnSend"}},
        {CashShop{}, {"ItemCoinsPack2.BtnBuy"}},
    };
    Patient robot(
        {.isLoggedIn = true, .level = 20, .coins = 1000, .programme = backstage::Programme::whole()});
    Json save = robot.server().getOfflineSave();
    save["profile"]["life"] = 0;
    robot.changeSave(save);
    robot.openMap();
    for (const auto& [dialog, buttons] : PLACES)
        for (const char* button : buttons) {
            robot.mend();
            robot.stage.wait(3);
            robot.closeDialogs();
            if (dialog)
                robot.dialogs().show(dialog);
            // Comparing the two negations asks for a map without dialogs where the table names
            // none, and for an open dialog otherwise.
            robot.until("it rests",
                        [&] { return robot.isResting() && !dialog == !robot.dialogs().currentDialog(); });
            // Three seconds are more than the 1.6 that pressAndWatch() allows, so a late effect
            // without a spinner is noticed.
            for (const char* call : {"server", "facebook/", "store/", "video"})
                robot.spoil(call, {.kind = Fault::SLOW, .seconds = 3});
            robot.pressAndWatch(button);
        }
}
