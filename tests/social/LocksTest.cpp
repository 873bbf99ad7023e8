/*
 * Runs the lock queue and the social postings on a scripted phone, with server answers and
 * configuration set before start() and logIn(). The lock test goes from the login answer, through
 * the choice of whom to invite, to the request that tells the server of new locks, and then lets
 * server time outrun one of them. The posting test serves templates over HTTP and compares what
 * the callback gets with what the Facebook window was opened with.
 */
#include "server/Timestamp.h"
#include "services/OnlinePhone.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"

#include <fstream>

namespace {

using LocksTest = OnlinePhone;
using PostingsTest = OnlinePhone;

TEST_F(LocksTest, EachFriendIsLockedForWhatSuitsThemAndTheServerRemembers) {
    const int64_t now = Timestamp::time();
    answer("auth", {{"friends",
                     {{{"social_id", "Ann"}, {"last_visit", now - 200'000}},
                      {{"social_id", "Bob"}, {"last_visit", now - 20}}}},
                    {"locks", {{{"user_id", "Dan"}, {"type", 101}, {"duration", 95'000}}}}});
    answer("lock/setmulti", Json::object());
    start();
    systemManager.registerController(std::make_shared<LockController>(systemManager));
    SmartViralQueueController queue(systemManager);
    logIn();
    Timestamp::setServerTime(now + 90'000, "fb"); // a day in the pocket says nothing of Bob
    // Dan's lock of 95,000 seconds has 5,000 left after the jump of 90,000, so he is no candidate.
    // Cid, whom the login answer does not mention, is the only one to invite.
    EXPECT_EQ(queue.getLengthOfInviteUserQueue(RequestType::INVITE), 1);
    EXPECT_EQ(queue.getNextInviteUserByIndex(RequestType::INVITE, 0)->socialID(), "Cid");
    EXPECT_EQ(queue.getNextInviteUserExcept(RequestType::INVITE, {players().getUserByID("Cid")}), nullptr);

    queue.setUsersActivityDone({"Ann", "Cid", "Bob"}, RequestType::LIFE);
    wait(0.2);
    std::string sent, locked;
    for (const Json& lock : Json::parse(http.requests().back().values.at("locks")))
        sent += lock["user_id"].get<std::string>() + ":" + lock["type"].dump() + " ";
    // One LIFE action gives three different lock types, sent in the order in which the users were
    // passed. The list of locked users below has an order of its own.
    EXPECT_EQ(sent, "Ann:0 Cid:101 Bob:2 ");
    for (const PlayerModel* user : queue.getAllLockedUsers(RequestType::LIFE))
        locked += user->socialID() + " ";
    EXPECT_EQ(locked, "Bob Dan Cid Ann ");
    // Bob has just been locked for LIFE and is still offered for LIFE_ASK: a lock holds per kind
    // of request, not for the whole friend.
    EXPECT_EQ(queue.getNextUser(RequestType::LIFE_ASK)->socialID(), "Bob");

    // 100,000 seconds are more than Dan's 95,000, so his lock lapses by server time alone, without
    // another answer.
    Timestamp::setServerTime(now + 100'000, "fb");
    EXPECT_FALSE(queue.isLocked("Dan", RequestType::INVITE));
}

TEST_F(PostingsTest, ATemplateDecidesWhatIsToldAndNothingIsToldWithoutOne) {
    http.answer("/postings", {.body = Json::parse(std::ifstream("content/online/postings.json")).dump()});
    configuration["postings_config_url"] = http.address("/postings");
    configuration["mobile_facebook_og"] = {{"fb_action_url", "https://game.example/story"}};
    start();
    SocialPostings postings(systemManager);
    logIn();
    Json result;
    const auto keep = [&](const Json& told) { result = told; };

    for (const char* key : {"nonsense", "level_complete"}) { // the second one lacks its values
        postings.doCustomPosting(key, Json::object(), keep);
        EXPECT_TRUE(result.contains("error") && facebook->windows.empty()) << key;
    }
    postings.doCustomPosting("level_complete", {{"id", 7}, {"stars", "two"}}, keep);
    EXPECT_EQ(result["postingID"], "s1");
    // The window's values are URL-encoded, so the text is decoded before the search. The 7 comes
    // from the id passed above.
    EXPECT_NE(decodeUrl(facebook->windows.back().values["level"]).find("Level 7 is won!"), std::string::npos);
    postings.postAskSpin("Ann", "Ann", keep);
    EXPECT_EQ(result["sent"], Json::array({"Ann"}));
    EXPECT_EQ(facebook->windows.back().values["to"], "Ann");
    EXPECT_EQ(spinners().holders(), "");
}

}
