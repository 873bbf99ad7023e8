// The letter box with the game's own drawings, and letters that lie on a server of this machine.
#include "features/TestDialogs.h"

#include "features/mail/MailDialogs.h"
#include "framework/widgets/ImageLoader.h"
#include "platform/machine/Machine.h"
#include "platform/text/Text.h"
#include "social/FriendsController.h"
#include "social/MailModel.h"
#include "social/SocialPostings.h"
#include "tools/StageForTests.h"

namespace {

// Plays the mail server and the social network in memory and checks how letters are grouped,
// accepted and answered. Tests write letters into a box that "/mail/get" hands out and
// "/mail/accept" empties, so what the window shows after a press comes from the same state that
// the press changed. Where a letter wants something back, the network's window is asked first, and
// the letter is accepted only if that window reports a sending.
constexpr int GIFT = 1, LIFE = 2, ASK_LIFE = 3, JAMMED_HELP = 46, ASK_RESOURCE = 51, RESOURCE = 52;

// The windows of a network, which the player closes at once.
struct Network : FacebookBridge {
    // Answers before it returns. The last parameter is taken for the receiver, so the list must
    // not be empty. A cancelled window also counts as DONE; the difference lies in the body, which
    // then carries an error.
    void showDialog(const std::string&, const Values& parameters, Answer done) override {
        told.push_back(parameters.back().second);
        done({FacebookAnswer::DONE, isSent ? R"({"sent": ["a"]})" : R"({"error": "cancelled"})"});
    }
    std::vector<std::string> told;
    bool isSent = true;
};

struct MailTest : testing::Test, TestDialogs {
    explicit MailTest(int width = 1024, int height = 768) : TestDialogs(width, height) {
        systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
        systemManager.registerController(std::make_shared<FriendsController>(systemManager));
        systemManager.registerModel(std::make_shared<MailModel>(systemManager));
        dialogs().bind<UpdatedMailDialog>();
        dialogs().bind<MailDialog>();
        // The machine takes ownership below, so the plain pointer is fetched before the move. It
        // holds as long as the machine keeps this bridge.
        auto bridge = std::make_unique<Network>();
        network = bridge.get();
        Machine::current().phone.services.facebook = std::move(bridge);
        // The box is read when the request comes, not when the answer is set up, so letters
        // written later are delivered too.
        http.answer("/mail/get", [this](const TestRequest&) { return TestAnswer{.body = letters().dump()}; });
        http.answer("/mail/accept", [this](const TestRequest& request) {
            accepted.push_back(request.values.at("id"));
            // The ids come as one text such as "1;2;3". Semicolons are put round both sides so
            // that whole ids are compared: without them letter 1 would also be found in "10".
            std::erase_if(box, [&](const Json& letter) {
                return (";" + accepted.back() + ";")
                           .find(";" + std::to_string(letter["id"].get<int>()) + ";") != std::string::npos;
            });
            return TestAnswer{.body = R"({"data": {}})"};
        });
        // With these pictures already in the cache, the rows have something to draw without
        // loading it from anywhere.
        ImageLoader::cacheTexture(
            Texture::fromBytes(*machine.install.read("embedded/Avatar.jpg"), "Avatar.jpg"),
            ImageLoader::DEFAULT_KEY);
        ImageLoader::cacheTexture(load("HeroSkins")->getTexture("ImageCatSkill1"), HeroTypes::CAT_NAME);
        // Two lives of five leave room for the lives that the letters bring.
        answer("auth", {{"profile", {{"level", 20}, {"life", 2}, {"max_life", 5}}}});
        connect({"Anna", "Ben", "Clara", "Dario", "Eva"}, 4);
    }

    Json letters() const { return {{"data", {{"mail", {{"list", box}, {"count", box.size()}}}}}}; }
    void write(int type, const char* from, int backReward = 0) {
        // The list is evaluated from left to right, so the lifetime uses the number just raised:
        // letter 1 gets 78000 and letter 10 gets 6000. An eleventh would fall below zero.
        box.push_back({{"id", ++lastID},
                       {"type", type},
                       {"user_from", from},
                       {"lifetime", 86000 - 8000 * lastID},
                       {"soc_request_id", "7"},
                       {"back_reward", backReward}});
    }
    // Ids follow the order of writing: lives are 1 to 5, Ben's question is 6, and Clara's help
    // comes last as 10. The tests rely on these numbers.
    void writeAll() {
        for (const char* from : {"Anna", "Ben", "3", "Clara", "Dario"})
            write(LIFE, from);
        write(ASK_LIFE, "Ben", 1);
        write(RESOURCE, "stranger");
        write(ASK_RESOURCE, "Eva", 1);
        write(GIFT, "Anna");
        write(JAMMED_HELP, "Clara");
    }
    std::shared_ptr<DisplayObject> partOfRow(int index, const char* path) {
        auto& room = dynamic_cast<Container&>(part("ContainerItems"));
        // The page added last is taken as the one in view, so there has to be at least one page;
        // the index counts within that page.
        auto& page = dynamic_cast<Container&>(*room.at(room.count() - 1));
        return dynamic_cast<GUIView&>(*page.at(index)).getChildByPath(path);
    }
    std::string row(int index) {
        // A row holds both layouts and shows one of them, so the visible one decides where the
        // sentence is read.
        const bool isOne = partOfRow(index, "OneLetter")->visible();
        return dynamic_cast<Text&>(*partOfRow(index, isOne ? "OneLetter.txt2" : "ManyLetters.txt")).text();
    }
    void pressRow(int index) {
        stage.tap(*partOfRow(index, "BtnMail"));
        wait(1.5);
    }
    // Between the left and the right edge of the first row.
    Point place(float share) {
        DisplayObject& room = part("ContainerItems");
        return room.toGlobal({room.bounds().width * share, 60});
    }
    MailModel& mail() { return *systemManager.getModel<MailModel>(); }
    void look(const char* name) { StageForTests::save(stage->picture(), name); }

    std::vector<Json> box;
    int lastID = 0;
    std::vector<std::string> accepted;
    Network* network;
};

TEST_F(MailTest, GroupsAreAccepted) {
    writeAll();
    open(Mail{});
    look("mail");
    EXPECT_EQ(row(0), "Anna and 4 friends each send you a life.");
    EXPECT_EQ(row(1), "Ben asks you for a life.");
    EXPECT_EQ(row(2), "Puss in Boots sends you a present for a hero.") << "for all who are no friends";

    // The five lives form one group, so a single request carries all their ids.
    pressRow(0);
    EXPECT_EQ(accepted, std::vector<std::string>{"1;2;3;4;5"});
    EXPECT_TRUE(network->told.empty()) << "nobody wanted anything back";
    EXPECT_EQ(row(0), "Ben asks you for a life.");

    // A cancelled window leaves the letter where it is, and the same row can be pressed again. The
    // network notes the receiver both times, which is why Ben is listed twice below.
    network->isSent = false;
    pressRow(0);
    EXPECT_EQ(accepted.size(), 1) << "the player did not send the answer";
    network->isSent = true;
    pressRow(0);
    EXPECT_EQ(accepted.back(), "6");
    EXPECT_EQ(network->told, (std::vector<std::string>{"Ben", "Ben"}));

    // Dragging from right to left turns to the next page. Two of six groups are gone, and Clara's,
    // written last, heads the final page.
    stage.drag(place(0.9), place(0.1));
    wait(1);
    look("mail_last_page");
    EXPECT_EQ(row(0), "Clara sends you a present.");

    // One press settles the letters that are left, on the other page too. Of these Eva's alone
    // wants something back, so hers is the last window.
    press("BtnInvite");
    EXPECT_EQ(network->told.back(), "Eva");
    EXPECT_EQ(mail().mailCount(), 0);
    look("mail_empty");
    EXPECT_TRUE(part("NoMail").visible());
}

TEST_F(MailTest, OnAnEventsMapEachLetterLiesAlone) {
    writeAll();
    // Lives are now full. Ben's question therefore stands first although five letters with lives
    // were written before it.
    systemManager.getController<ServerConnection>()->dispatchSections(
        {{"profile", {{"level", 20}, {"life", 5}, {"max_life", 5}}}});
    open(EventMail{});
    look("mail_event");
    EXPECT_EQ(row(0), "Ben asks you for a life.") << "there is no room for another life";
    pressRow(0);
    EXPECT_EQ(accepted, std::vector<std::string>{"6"});
    EXPECT_EQ(network->told, std::vector<std::string>{"Ben"});
    press("PanelPages.PageDot_4");
    look("mail_event_last");
    const size_t before = accepted.size();
    // This press must send nothing, so the count is compared with the one taken just before.
    pressRow(0);
    EXPECT_EQ(accepted.size(), before);
}

struct StandingMailTest : MailTest {
    // The size has to go down through the constructors, because the stage is set up with it before
    // this body runs.
    StandingMailTest() : MailTest(768, 1024) {}
};

TEST_F(StandingMailTest, ShowsTheSameInRussian) {
    writeAll();
    // Set before the window opens, so that its sentences are made in Russian. Four friends take
    // the form "друга", which five would not.
    systemManager.languageManager()->setCurrentLanguageCode("ru");
    open(Mail{});
    look("mail_standing");
    EXPECT_EQ(row(0), "Anna и ещё 4 друга дарят тебе жизнь.");
}

}
