// Logins and requests, when the network or the server doesn't behave.
#include "server/Timestamp.h"
#include "services/OnlinePhone.h"

namespace {

// The defaults describe a network that behaves, so a case names just what goes wrong. `lie` is the
// text sent in place of the true answer, and a silent network keeps the callback in `unanswered`.
struct Misbehaviour {
    const char* name;
    FacebookAnswer::Outcome outcome = FacebookAnswer::DONE;
    const char* lie = "";
    bool isSilent = false;
};
// BABBLES sends something that isn't JSON at all. MISLEADS sends valid JSON whose fields have the
// wrong types, which parsing alone lets through.
constexpr Misbehaviour CANCELS{"cancels", FacebookAnswer::CANCELLED}, FAILS{"fails", FacebookAnswer::FAILED},
    BABBLES{"babbles", FacebookAnswer::DONE, "<html>"},
    MISLEADS{"misleads", FacebookAnswer::DONE, R"({"id": null, "to": 7, "data": 1})"},
    IS_SILENT{"is silent", FacebookAnswer::DONE, "", true};

struct SocialTest : OnlinePhone {
    // All four settings are written each time, so nothing of the case before is left over.
    void spoil(const char* call, const Misbehaviour& how) {
        facebook->onlyFor = call;
        facebook->outcome = how.outcome;
        facebook->lie = how.lie;
        facebook->isSilent = how.isSilent;
    }
    static std::string names(const PlayerController::Friends& friends) {
        std::string text;
        for (const auto& user : friends)
            text += user->firstName() + " ";
        return text;
    }
};

TEST_F(SocialTest, ALoginThatGoesWrongAtAnyStepLeavesAGuestAndADialog) {
    start();
    const std::pair<const char*, Misbehaviour> cases[] = {
        {"login", CANCELS}, {"login", FAILS}, {"login", IS_SILENT}, {"me", FAILS},
        {"me", BABBLES},    {"me", MISLEADS}, {"me", IS_SILENT}};
    for (const auto& [call, how] : cases) {
        SCOPED_TRACE(std::string(call) + " " + how.name);
        spoil(call, how);
        logIn();
        // Silence has to be given up by a time limit, which 20 seconds are enough to reach. The
        // other failures need no extra time.
        wait(how.isSilent ? 20 : 0);
        EXPECT_EQ(error(), ConnectionError::FACEBOOK);
        // The kept callbacks are called after the login was given up, and success must no longer
        // sign anyone in. Taking them out with exchange leaves the list empty for the next case.
        for (const auto& late : std::exchange(facebook->unanswered, {}))
            late({FacebookAnswer::DONE, R"({"id": "me"})"});
        EXPECT_FALSE(mobile().isInSocialNetwork());
        EXPECT_EQ(spinners().holders(), "");
    }

    // Now the network behaves and the game server refuses the login. The player must end as the
    // guest "no" again, just as when the network fails.
    spoil("", {});
    http.answer("/auth", {.body = R"({"error": "wrong token"})"});
    logIn();
    EXPECT_EQ(error(), ConnectionError::FACEBOOK);
    EXPECT_EQ(mobile().gameServerManager().socialNetworkCodeAuthorized(), "no");
    EXPECT_EQ(spinners().holders(), "");
    EXPECT_FALSE(logged.has("secret-token"));
}

TEST_F(SocialTest, AKeptLoginHoldsThoughTheNetworkIsSlow) {
    start();
    logIn();
    spoil("me", IS_SILENT);
    mobile().socialManager().restore();
    // The state is checked on both sides of a limit between four and six seconds. The login must
    // hold afterwards although "me" was never answered.
    wait(4);
    EXPECT_TRUE(mobile().socialManager().isSocOfflineAndNoInitializing());
    wait(2);
    EXPECT_FALSE(mobile().socialManager().isSocOfflineAndNoInitializing());
    EXPECT_TRUE(mobile().isInSocialNetwork());
}

TEST_F(SocialTest, FriendsKeepWhatTheServerSaidBeforeTheyCameAndLeaveWithTheLogin) {
    const int64_t now = Timestamp::time();
    answer("auth", {{"profile", {{"level", 20}, {"coins", 100}}},
                    {"friends",
                     {{{"social_id", "Ann"}, {"level", 7}, {"last_visit", now - 500}},
                      {{"social_id", "Bob"}, {"level", 9}, {"last_visit", now - 20}}}}});
    start();
    logIn();
    const PlayerModel* ann = players().getUserByID("Ann");
    ASSERT_TRUE(ann);
    EXPECT_EQ(ann->level(), 7);
    // Those who play come first. Bob is ahead of Ann both in level and in last visit, and among
    // the others Dan, who is online, is ahead of Cid.
    EXPECT_EQ(names(players().sortedFriendsPlayerModelVec()), "Bob Ann Dan Cid ");
    EXPECT_EQ(names(players().sortedFriendsPlayerModelVecNotInApp()), "Dan Cid ");
    EXPECT_EQ(players().mePlayerModel().coins(), 100 + MobileController::FIRST_LOGIN_COINS);

    // Cid now plays too but is still listed among the others. The reload must count him once, as a
    // player, and send his id to the server.
    facebook->playing.push_back(facebook->others[0]);
    bool isReloaded = false;
    players().updateFriendsInRuntime([&] { isReloaded = true; });
    wait(0.5);
    EXPECT_TRUE(isReloaded);
    EXPECT_EQ(http.requests().back().values.at("friends_list"), "Ann;Bob;Cid");
    // The same address means that the model was updated in place, so whoever holds a pointer to a
    // friend can keep it through a reload.
    EXPECT_EQ(players().getUserByID("Ann"), ann);
    EXPECT_EQ(names(players().sortedFriendsPlayerModelVecNotInApp()), "Dan ");

    mobile().socialLogOut();
    wait(0.5);
    EXPECT_EQ(names(players().friendPlayerModelVec()) + facebook->token, "");
    // The friends' list is empty by now, but the model behind the old pointer has to stay alive
    // and keep its values.
    EXPECT_EQ(ann->level(), 7) << "whoever still shows her comes to no harm";
    logIn();
    EXPECT_EQ(players().mePlayerModel().coins(), 100) << "the present is given once";
}

TEST_F(SocialTest, ARequestAlwaysEndsAndHoldsDialogsBackOnlyUntilThen) {
    start();
    Json told;
    auto ask = [&] {
        // Null stands for "not answered yet", which the silent case below relies on.
        told = nullptr;
        mobile().social().friendsRequest({"Ann", "Bob"}, "Hello", [&](const Json& answer) { told = answer; });
    };
    ask();
    // There is no wait: a guest gets the error at once, and no window of the network opens.
    EXPECT_TRUE(told.contains("error") && facebook->windows.empty()) << "a guest reaches no network";
    logIn();

    const struct {
        Misbehaviour how;
        const char *answer, *dialog;
    } cases[] = {
        {{"behaves"}, R"({"sent": ["Ann", "Bob"], "invited": ["Ann", "Bob"], "soc_request_id": "r5"})", ""},
        {CANCELS, R"({"failed": "Ann,Bob"})", ""},
        {FAILS, R"({"error": "gvFbDialogFailed"})", ConnectionError::SERVER},
        {MISLEADS, R"({"error": "gvFbDialogFailed"})", ConnectionError::SERVER},
        {IS_SILENT, "null", ConnectionError::SERVER},
    };
    for (const auto& [how, answer, dialog] : cases) {
        SCOPED_TRACE(how.name);
        spoil("apprequests", how);
        ask();
        // This is checked before any wait. The other cases have already ended here, and just the
        // silent one is still under way.
        EXPECT_EQ(mobile().social().isApiInProcess(), how.isSilent);
        // After 20 seconds the silent request shows a dialog and lets go of the spinner, but its
        // callback isn't called, so `told` is still null.
        wait(how.isSilent ? 20 : 0);
        EXPECT_EQ(told, Json::parse(answer));
        EXPECT_EQ(error(), dialog);
        EXPECT_EQ(spinners().holders(), "");
    }
    // Unlike a late login, a late answer to a request is still passed on, since the friends may
    // really have been asked.
    facebook->unanswered.at(0)({FacebookAnswer::DONE, R"({"to": ["Ann"]})"});
    EXPECT_TRUE(told.contains("sent")) << "a late answer still counts";

    ask();
    // The network is still silent, so this dialog is held back while the request runs. error()
    // finds nothing until the cancelled answer at index 1 ends it.
    dialogs().show(ConnectionError{ConnectionError::PURCHASE});
    EXPECT_EQ(error(), "");
    facebook->unanswered.at(1)({FacebookAnswer::CANCELLED});
    EXPECT_EQ(error(), ConnectionError::PURCHASE);
}

TEST_F(SocialTest, ARequestUnderWayEndsWithTheLoginOrTheConnection) {
    start();
    spoil("apprequests", IS_SILENT);
    // The round that goes offline has to be the last one, because a login is refused without a
    // connection. After the logout the second round can log in again.
    for (const bool isLogout : {true, false}) {
        logIn();
        Json told;
        mobile().social().friendsRequest({"Ann"}, "Hello", [&](const Json& answer) { told = answer; });
        EXPECT_EQ(spinners().holders(), "slow operation");
        isLogout ? mobile().socialLogOut() : InternetChecker::goOfflineOnNetworkError();
        wait(0.5);
        EXPECT_TRUE(told.contains("error"));
        EXPECT_EQ(spinners().holders(), "");
        // Logging out is the player's own wish and shows no dialog. A lost connection does show
        // one.
        EXPECT_EQ(error(), isLogout ? "" : ConnectionError::SERVER) << "the next player has asked nobody";
    }
}

TEST_F(SocialTest, WhatOnlyABrowserHasIsRefused) {
    start();
    Social& social = mobile().social();
    int refusals = 0;
    // The callback adds one for each answer that contains an error.
    const Social::Done count = [&](const Json& answer) { refusals += answer.contains("error"); };
    social.friendsInvite(Json::object(), count);
    social.showPayPromotionBox("1", "map", count);
    social.fbOrderBoxSMS(1, 1, "7", "map", count);
    social.fbGetPaymentInfo(count);
    social.fbCheckPermission("user_friends", count);
    social.fbAskForPermission("user_friends", count);
    social.showOrderBox("coins_pack_25", "map", count); // this phone has no store
    // Seven calls make seven refusals, and without any wait, so each callback has to be called
    // before its function returns.
    EXPECT_EQ(refusals, 7);
}

}
