/*
 * Follows requests to friends from a tap or a call down to the HTTP request. The network's window
 * is asked first, with an answer the tests can set; the server hears of it only if something was
 * sent, and friends are locked only if the server agrees. Friends must be connected first, or the
 * game stays a guest's, and a test has to wait for the answers before it reads the last request.
 */
#include "features/TestDialogs.h"

#include "features/friends/FriendPickers.h"
#include "framework/widgets/ImageLoader.h"
#include "hud/AskPermissionFriendPanel.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "server/Timestamp.h"
#include "social/FriendsController.h"
#include "social/SocialPostings.h"

namespace {

// The network's window, in which the player says yes or no.
struct FriendlyNetwork : FacebookBridge {
    // Notes each value as a line such as "feed story=ask_life" and answers at once. The result is
    // DONE even for a refusal, which shows only in the text of answer.
    void showDialog(const std::string& window, const Values& values, Answer done) override {
        for (const auto& [name, value] : values)
            told += window + " " + name + "=" + value + "\n";
        done({FacebookAnswer::DONE, answer});
    }
    void logIn(const std::vector<std::string>& permissions, Answer done) override {
        told += permissions.front();
        done({isWilling ? FacebookAnswer::DONE : FacebookAnswer::CANCELLED, "token"});
    }
    std::string told;
    bool isWilling = false;
    std::string answer = R"({"sent": 1, "soc_request_id": "r5"})";
};

// Bound in the fixture so that an invitation has a BuyLife dialog to lead on to.
struct PlainLives : DialogFor<BuyLife> {
    PlainLives() { setViewClassName("Plain"); }
};

struct FriendPickersTest : testing::Test, TestDialogs {
    FriendPickersTest() {
        auto bridge = std::make_unique<FriendlyNetwork>();
        // Taken before the move: from then on the phone's services own the bridge, and network
        // merely points to it.
        network = bridge.get();
        machine.phone.services.facebook = std::move(bridge);
        systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
        systemManager.registerController(std::make_shared<FriendsController>(systemManager));
        dialogs().bind<InviteFriendDialog>();
        dialogs().bind<AskLifeFriendDialog>();
        dialogs().bind<AskResourceFriendDialog>();
        dialogs().bind<PlainLives>();
        ImageLoader::cacheTexture(
            Texture::fromBytes(*machine.install.read("embedded/Avatar.jpg"), "Avatar.jpg"),
            ImageLoader::DEFAULT_KEY);
        answer("mail/send", Json::object());
        answer("main/sendinvite", Json::object());
    }

    FriendsController& friends() { return *systemManager.getController<FriendsController>(); }
    SmartViralQueueController& queue() { return *systemManager.getController<SmartViralQueueController>(); }

    // "mail/send attach_id=0 type=3 user_to=Ann;Bob", without what every request holds.
    std::string lastRequest() {
        // At least one request must have been made. The keys are looked up in a fixed order and
        // skipped where absent, so the text can be compared whole.
        const TestRequest request = http.requests().back();
        std::string text = request.path.substr(1);
        for (const char* key :
             {"attach_id", "from", "soc_request_id", "type", "user_to", "user_to_social_id"})
            if (auto value = request.values.find(key); value != request.values.end())
                text += std::string(" ") + key + "=" + value->second;
        return text;
    }

    // The width in the name keeps pictures from windows of different sizes apart.
    void look(const std::string& name) {
        StageForTests::save(stage->picture(),
                            "friends_" + name + "_" + std::to_string(int(stage->stageWidth())));
    }

    FriendlyNetwork* network = nullptr;
};

std::string join(const FriendChoice::Friends& friends) {
    std::string text;
    for (const std::string& id : friends)
        text += (text.empty() ? "" : " ") + id;
    return text;
}

}

TEST_F(FriendPickersTest, OnlyThoseInSightAreChosen) {
    connect({"Ann", "Bob", "Anton", "Zoë", "Аня"}, 2);
    queue().setUserActivityDone("Ann", RequestType::LIFE_ASK);
    FriendChoice choice(systemManager, RequestType::LIFE_ASK);
    // Zoë is put first and Ann, who was asked already, last: Zoë Bob Anton Аня Ann. Page 1 holds
    // the first three and page 3 the last three, so Ann can be seen but isn't chosen.
    choice.refresh("Zoë");
    EXPECT_EQ(join(choice.page(1)), "Zoë Bob Anton");
    EXPECT_EQ(join(choice.page(3)), "Anton Аня Ann")
        << "a page goes on by one, and whoever was asked is last";
    EXPECT_EQ(join(choice.chosen()), "Zoë Bob Anton Аня");

    for (const auto& [name, seen, chosen] :
         std::initializer_list<std::tuple<const char*, const char*, const char*>>{
             {"a n", "Anton Ann", "Anton"},
             {"АН", "Аня", "Аня"},
             {"", "Zoë Bob Anton", "Zoë Bob Anton Аня"}}) {
        choice.search(name);
        EXPECT_EQ(join(choice.page(1)), seen) << name;
        EXPECT_EQ(join(choice.chosen()), chosen) << name;
    }
    choice.choose("Bob", false);
    EXPECT_FALSE(choice.isAllChosen());
    // Once Bob is left out, a search no longer chooses whoever it finds.
    choice.search("b");
    EXPECT_EQ(join(choice.chosen()), "") << "not everybody was chosen before";
    choice.search("x");
    EXPECT_EQ(choice.pagesCount(), 1);
    EXPECT_FALSE(choice.canChoose());

    FriendChoice toInvite(systemManager, RequestType::INVITE);
    toInvite.refresh();
    EXPECT_EQ(join(toInvite.page(1)), "Anton Zoë Аня");
}

TEST_F(FriendPickersTest, TheServerKeepsWhatTheNetworkHasSent) {
    connect({"Ann", "Bob", "Cid"}, 2);
    std::string story;
    // This comes before the callback, so a success reads "sent to Ann yes" and a failure just
    // "no".
    Listener listener = friends().on(FriendsController::SEND_COMPLETE, [&](const SentRequest& sent) {
        story += "sent to " + join(sent.friendIDs) + " ";
    });
    auto send = [&](RequestType type, std::vector<std::string> ids, const char* from = "") {
        story.clear();
        friends().send(
            type, std::move(ids), [&](bool isSent) { story += isSent ? "yes" : "no"; }, from);
        wait(0.5);
        return story;
    };
    EXPECT_EQ(send(RequestType::LIFE, {"Ann"}, "top_panel"), "sent to Ann yes");
    // The window's answer holds r5, yet a gift of lives goes out with 1. The invitation further
    // down does pass r5 on.
    EXPECT_EQ(lastRequest(), "mail/send attach_id=0 from=top_panel soc_request_id=1 type=2 user_to=Ann");
    EXPECT_TRUE(queue().checkRequestLocked("Ann", RequestType::LIFE));
    EXPECT_EQ(send(RequestType::RESOURCE_ASK, {"Ann", "Eve", "Bob"}), "sent to Ann Bob yes")
        << "Eve is a stranger";
    EXPECT_EQ(lastRequest(), "mail/send attach_id=6 soc_request_id=1 type=51 user_to=Ann;Bob");
    // Both friends were sent to, but only Cid was invited, so user_to_social_id names him alone.
    network->answer = R"({"sent": ["Cid", "Bob"], "invited": ["Cid"], "soc_request_id": "r5"})";
    EXPECT_EQ(send(RequestType::INVITE, {"Cid", "Bob"}), "sent to Cid Bob yes");
    EXPECT_EQ(lastRequest(), "main/sendinvite soc_request_id=r5 user_to=Cid;Bob user_to_social_id=Cid");

    // A refusal by the network ends the matter there: the count must not change after an error, a
    // failed friend, an empty object or text that isn't JSON.
    const size_t asked = http.requests().size();
    for (const char* refused :
         {R"({"error": "gvFbDialogFailed"})", R"({"failed": "Ann"})", "{}", "nonsense"}) {
        network->answer = refused;
        EXPECT_EQ(send(RequestType::LIFE_ASK, {"Ann"}), "no") << refused;
    }
    EXPECT_EQ(send(RequestType::LIFE_ASK, {"Eve"}), "no");
    EXPECT_EQ(http.requests().size(), asked);

    network->answer = R"({"sent": 1})";
    // Now the network has sent but the server refuses, so SEND_COMPLETE doesn't come and Ann isn't
    // locked.
    http.answer("/mail/send", {.body = R"({"error": "too many"})"});
    EXPECT_EQ(send(RequestType::LIFE_ASK, {"Ann"}), "no");
    EXPECT_FALSE(queue().checkRequestLocked("Ann", RequestType::LIFE_ASK)) << "she can be asked again";
}

TEST_F(FriendPickersTest, WhoeverStaysAwayForThreeDaysCanBeHelped) {
    connect({"Ann", "Bob"}, 2);
    constexpr int DAY = 86400;
    const int64_t now = Timestamp::time();
    // Both are jammed, a minute to either side of the limit of 3 * 86400 = 259200 seconds. Ann was
    // here 259140 seconds ago and doesn't count yet; Bob was here 259260 seconds ago and does.
    systemManager.getController<ServerConnection>()->dispatchSections(
        {{"friends",
          {{{"social_id", "Ann"}, {"last_visit", now - 3 * DAY + 60}, {"jammed", true}},
           {{"social_id", "Bob"}, {"last_visit", now - 3 * DAY - 60}, {"jammed", true}}}}});
    ASSERT_EQ(friends().jammedFriends().size(), 1u);
    EXPECT_EQ(friends().jammedFriends()[0]->socialID(), "Bob");
    friends().send(RequestType::JAMMED_HELP, {"Bob"});
    wait(0.5);
    EXPECT_EQ(lastRequest(), "mail/send attach_id=0 soc_request_id=1 type=46 user_to=Bob");
    EXPECT_FALSE(players().getUserByID("Bob")->isJammed);
    EXPECT_TRUE(friends().jammedFriends().empty());
}

TEST_F(FriendPickersTest, FriendsAreChosenAndAsked) {
    connect({"Ann", "Bob", "Cid", "Dan", "Eva", "Francesca", "Gil"}, 3);
    // Dan comes first, then Ann and Bob. CheckChoose clears the choice, which began with
    // everybody, and the tap in the middle picks Ann. Once she has been asked, the others are
    // chosen again, and BtnAskShare asks all six.
    open(AskLives{.friendID = "Dan"});
    look("lives");
    press("CheckChoose");
    EXPECT_FALSE(part("CheckChoose.CheckBox.IconCheck").visible());
    press("ContainerFriends"); // the middle of the three
    look("chosen");
    press("BtnSend");
    EXPECT_EQ(lastRequest(), "mail/send attach_id=0 soc_request_id=1 type=3 user_to=Ann");
    press("BtnAskShare");
    EXPECT_EQ(lastRequest(),
              "mail/send attach_id=0 soc_request_id=1 type=3 user_to=Dan;Bob;Cid;Eva;Francesca;Gil");
    EXPECT_NE(network->told.find("feed story=ask_life"), std::string::npos);
    dialogs().hide<AskLives>(true);
    wait(1);

    stage->resizeWindow(768, 1024);
    open(InviteFriends{.next = BuyLife{}});
    stage.tap(part("BtnListPanelRight"));
    // Short enough to catch the list while it still moves.
    wait(0.3);
    look("sliding");
    wait(1);
    look("invite");
    dialogs().hide<InviteFriends>();
    wait(2);
    EXPECT_TRUE(dialogs().checkShowing<BuyLife>());
    dialogs().hide<BuyLife>(true);
    wait(1);

    systemManager.languageManager()->setCurrentLanguageCode("ru");
    open(AskResources{});
    press("tfSearchInput");
    // The two letters find Cid whatever their case. He was asked for a life above, but locks hold
    // for one type of request, so he can still be asked for a resource.
    for (const char* letter : {"c", "I"})
        stage->key({.typed = letter});
    wait(0.5);
    look("search");
    press("BtnSend");
    EXPECT_EQ(lastRequest(), "mail/send attach_id=6 soc_request_id=1 type=51 user_to=Cid");
    dialogs().hide<AskResources>(true);
    wait(1);
    open(AskLives{});
    look("russian");
}

TEST_F(FriendPickersTest, AGuestIsToldThatNobodyIsThere) {
    // Nobody was connected, and the dialog has to open all the same.
    open(AskLives{});
    look("nobody");
    EXPECT_FALSE(friends().jammedFriends().size());
}

TEST_F(FriendPickersTest, ThePlayerDecidesWhetherFriendsAreSeen) {
    auto block = std::make_shared<Container>(), button = std::make_shared<Container>();
    auto words = std::make_shared<Text>(200.0f, 50.0f, "", TextStyle());
    words->setName("txt");
    button->setName("BtnOK");
    button->setY(100);
    button->add(std::make_shared<Quad>(100.0f, 50.0f));
    block->add(words);
    block->add(button);
    systemManager.screensLayer()->add(block);

    AskPermissionFriendPanel panel;
    std::string answers;
    panel.onUpdate = [&](bool isGranted) { answers += isGranted ? "yes " : "no "; };
    panel.setViewObject(block);
    EXPECT_FALSE(block->visible());
    panel.setVisible(true);
    EXPECT_EQ(words->text(), systemManager.languageManager()->get("solve_friends_3"));
    // A refusal leaves the button in use, so the second tap asks again. Each tap adds one
    // user_friends to told, with nothing in between.
    for (bool isWilling : {false, true}) {
        network->isWilling = isWilling;
        stage.tap(*button);
    }
    EXPECT_EQ(answers, "no yes ");
    EXPECT_EQ(network->told, "user_friendsuser_friends");
}
