/*
 * Checks the tickets that carry a player's question, picture and log to the support desk. Support
 * posts them as a form, and sentForm() reads the latest one back from the test server.
 * createSupportData() returns the names of the attachments at once, while the upload follows when
 * the clock next ticks. In the last test FakePage plays the web page around the game, calling in
 * for pictures and tickets and being called back with the desk's answer.
 */
#include "support/Support.h"

#include "core/utils/DateUtil.h"
#include "platform/basics/Codec.h"
#include "platform/display/Bitmap.h"
#include "support/MobileLogWriter.h"
#include "support/TestSupport.h"
#include "tools/FakePage.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

struct SupportTest : testing::Test, TestSupport {
    SupportTest() {
        AppConfig::initialize({{"facebook_mail_domain", "mail.example"}}, Json::object());
        systemManager.getController<PlayerController>()->mePlayerModel().updateSocialData({{"id", "77"}});
        web.answer("/desk", {.body = "thanks"});
        Log::mobileLogWriter = std::make_shared<MobileLogWriter>(machine.storage);
        Log::log("test", "Ein Drache!");
        // Written out at once, since a line this short would otherwise wait in the writer's
        // memory.
        Log::writeBufferToFile();
    }

    // DateUtil::now is shared by the whole program, so a clock stopped by one test has to be set
    // going again for the next.
    ~SupportTest() override { DateUtil::now = realTime; }

    std::map<std::string, std::string> sentForm() {
        settle();
        return web.requests().back().values;
    }

    Support& tickets = *systemManager.getController<Support>();
    const std::function<int64_t()> realTime = DateUtil::now;
};

TEST_F(SupportTest, AQuestionGoesWithTheLog) {
    std::string told;
    tickets.sendTicket(web.address("/desk"), "Where is my \"crown\"?", [&](auto& answer) { told = answer; });
    auto form = sentForm();
    EXPECT_EQ(form["file1 filename"], "log.txt");
    EXPECT_THAT(form["file1"], HasSubstr("Ein Drache!"));
    for (const char* value : {"Where is my \"crown\"?\n", "77@mail.example\n", "add_ticket\n"})
        EXPECT_THAT(web.requests().back().body, HasSubstr(value));
    EXPECT_EQ(told, "thanks");

    tickets.sendTicket(TestServer::closedAddress(), "", [&](auto& answer) { told = answer; });
    settle();
    // Without a connection the callback still comes, with this text in place of the desk's answer.
    EXPECT_EQ(told, "Error");
}

TEST_F(SupportTest, APictureShowsWhatThePlayerSees) {
    DateUtil::now = [] { return int64_t{1425715503} * 1000; }; // 08:05:03 in London
    const Json ticket = tickets.createSupportData(web.address("/desk"));
    const std::string picture = ticket["file0Name"];
    // The name starts with the time four hours ahead of London's: 08:05:03 becomes 120503. Letters
    // from a to y follow.
    EXPECT_THAT(picture, testing::MatchesRegex("20150307120503_[a-y]+_scr.jpg"));
    // No time has to pass; the tick alone lets the upload begin.
    clock.advance(0);
    auto form = sentForm();
    EXPECT_EQ(form["file0 filename"], picture);
    EXPECT_TRUE(Bitmap::decode(ByteView(form["file0"])));
    EXPECT_THAT(form["file1"], HasSubstr("\nheader\n gameUserID:"));

    tickets.isAttachScreenShot = tickets.isAttachLog = false;
    // The ticket still names both attachments, but the switches decide at the time of the upload.
    tickets.uploadSnapshot(web.address("/desk"), ticket);
    form = sentForm();
    EXPECT_THAT(web.requests().back().body, testing::EndsWith("\n77\n")); // and no empty address
    EXPECT_FALSE(form.contains("file0") || form.contains("file1"));
}

TEST_F(SupportTest, OnlyAPageAroundABrowserBuildCanAskForPicturesAndTickets) {
    FakePage page;
    Device::initialize(true);
    const Support onPhone(systemManager, "");
    // A phone build offers the page no such function, so the call gives nothing at all, unlike the
    // null at the end of this test.
    EXPECT_FALSE(page.callGame("getScreenshot"));

    Device::initialize(false);
    Support inBrowser(systemManager, "");
    const std::string half = page.callGame("getScreenshot", Json::array({0.5, 2, "nonsense"})).value();
    // The 0.5 is the scale and halves the width. The surplus arguments do no harm.
    EXPECT_EQ(Bitmap::decode(Base64Fast::decode(half))->width(), stage->pixelWidth() / 2);

    // A callback that fails on the page must cost only a line in the log: both tickets are sent,
    // and only ticketSent gets the answer.
    page.failing = {"gone"};
    for (const char* callback : {"ticketSent", "gone"}) {
        const Json ticket =
            *page.callGame("createSupportData", Json::array({web.address("/desk"), callback}));
        clock.advance(0);
        EXPECT_EQ(sentForm()["file1 filename"], ticket.value("file1Name", ""));
    }
    EXPECT_EQ(page.callsOf("ticketSent"), std::vector{Json::array({"thanks"})});
    EXPECT_TRUE(logged.has("Callback Call Error gone"));

    inBrowser.isAttachScreenShot = false;
    // The function is still there and answers null, so the page can tell a refusal from a game
    // that offers no pictures.
    EXPECT_TRUE(page.callGame("getScreenshot")->is_null());
}

}
