/*
 * Runs the phone's services together with the server connection, the player and the back key, and
 * checks what a guest meets. A call to initialize signs the guest in, and the save then fills the
 * player model, which the tests read through me(). Events are gathered in a story string, so their
 * order is checked as well as their number. Time moves on with stage.wait, so what needs time is
 * checked after it.
 */
#include "services/MobileController.h"

#include "framework/TestFramework.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"
#include "services/BackKey.h"

#include <gtest/gtest.h>

namespace {

struct Question {};
struct Warning {};

// The view comes from a pack named "Box", which a test has to add before it shows one of these
// dialogs. CanClose decides whether the back key may close it.
template <class Arguments, bool CanClose> struct Shown : DialogFor<Arguments> {
    Shown() { this->setViewClassName("Box.box"); }
    bool isCloseable() const override { return CanClose; }
};

struct MobileControllerTest : testing::Test, TestFramework {
    // The constructor just registers the controllers. Signing in waits for initialize, so a test
    // can first put listeners and damaged files in place.
    MobileControllerTest() {
        systemManager.registerController(std::make_shared<ServerConnection>(
            std::make_shared<MobileServerManager>(MobileConfigVO{.saveSalt = "salt"})));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<BackKey>(systemManager));
    }
    MobileController& controller() { return *systemManager.getController<MobileController>(); }
    MePlayerModel& me() { return systemManager.getController<PlayerController>()->mePlayerModel(); }
};

TEST_F(MobileControllerTest, AGuestIsLetInWithTheSaveOfLastTime) {
    std::string story;
    // The level is read inside the listener, so "level 1" shows that the player model is already
    // filled when the event goes out.
    Listener authorized = controller().mobile().on(
        Mobile::MOBILE_AUTHORIZED, [&] { story += "level " + std::to_string(me().level()) + " "; });
    controller().initialize();
    stage.wait(0.2);
    EXPECT_TRUE(controller().isReady());
    EXPECT_EQ(story, "level 1 ");
    EXPECT_TRUE(controller().mobile().socialManager().isNoSocialNetwork());
    EXPECT_FALSE(me().socialID().empty());
    EXPECT_EQ(me().lifeCount(), 5);

    // Whatever changes the save reaches the player.
    controller().mobile().gameServerManager().saveOfflineSave({{"profile", {{"level", 3}, {"coins", 40}}}});
    // There is no wait before this check: the model has to follow the save at once.
    EXPECT_EQ(me().coins(), 40);
}

TEST_F(MobileControllerTest, ThePlayerIsToldOfADamagedSaveOnceThereAreWords) {
    std::vector<std::string> told;
    machine.phone.setAlerts([&](const Alert& alert) {
        told.push_back(alert.text);
        return 0;
    });
    machine.storage.write("offline/no.json", "{");
    controller().initialize();
    stage.wait(0.2);
    // The damaged save has been found by now, but no language is loaded. The notice must be kept
    // back and not shown without its text.
    EXPECT_TRUE(told.empty());

    AppConfig::initialize({{"lang_list", "en"}}, Json::object());
    Pack texts = addPack("Translate", "{}");
    texts->addObject("en", {{"save_lost_text", "It is damaged."}});
    systemManager.languageManager()->loadLanguages(&*texts, nullptr);
    systemManager.languageManager()->setCurrentLanguageCode("en");
    stage.wait(0.2);
    // Comparing the whole list also proves that the notice came just once.
    EXPECT_EQ(told, std::vector<std::string>{"It is damaged."});
}

TEST_F(MobileControllerTest, APhoneWithoutABridgeOrAConnectionSaysSoAndTheGuestPlaysOn) {
    controller().initialize();
    stage.wait(0.2);
    std::string story;
    Mobile& mobile = controller().mobile();
    Listener begun = mobile.on(Mobile::SOCIAL_CONNECT_BEGIN, [&] { story += "begun "; });
    Listener failed = mobile.on(SocialManager::NOT_INITIALIZED, [&] { story += "failed "; });
    Listener offline = mobile.on(Mobile::SOCIAL_CONNECT_ERROR, [&] { story += "offline "; });
    // A login that fails opens this dialog, so it needs a type bound to it and the pack with its
    // view.
    dialogs().bind<Shown<ConnectionError, true>>();
    addPack("Box", R"({"name": "Box", "c": [{"name": "box"}]})");

    EXPECT_TRUE(mobile.socialLogIn("fb"));
    EXPECT_FALSE(mobile.socialLogIn("fb")); // one at a time
    stage.wait(1);
    EXPECT_TRUE(dialogs().checkShowing<ConnectionError>());
    dialogs().hide<ConnectionError>(true);

    // From here on a login is refused at once with false, where the first one was accepted and
    // failed later.
    InternetChecker::goOfflineOnNetworkError();
    EXPECT_FALSE(mobile.socialLogIn("fb"));
    stage.wait(1);
    EXPECT_TRUE(dialogs().checkShowing<ConnectionError>());
    // The second call, made while the first login was under way, leaves no trace. The first gives
    // "begun failed" and the one without a connection "begun offline".
    EXPECT_EQ(story, "begun failed begun offline ");
    EXPECT_TRUE(mobile.socialManager().isNoSocialNetwork());
}

TEST_F(MobileControllerTest, OnePressOfTheBackKeyDoesOneThing) {
    addPack("Box", R"({"name": "Box", "c": [{"name": "box"}]})");
    dialogs().bind<Shown<Question, true>>();
    dialogs().bind<Shown<Warning, false>>();
    BackKey& key = *systemManager.getController<BackKey>();
    int heard = 0;
    Listener listener = key.on(BackKey::PRESSED, [&] { ++heard; });
    // The second of waiting lets a dialog close and keeps one press from counting as too soon
    // after another.
    auto press = [&] {
        stage->key({.back = true});
        stage.wait(1);
    };

    dialogs().show(Question{});
    stage.wait(1);
    press();
    // The open dialog uses up the press, so the listener hears nothing. The next press finds no
    // dialog and reaches it.
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
    EXPECT_EQ(heard, 0);
    press();
    EXPECT_EQ(heard, 1);

    // Presses are swallowed as long as this hold exists, and reset gives the key back.
    Hold hold = key.hold("curtain");
    press();
    EXPECT_EQ(heard, 1);
    hold.reset();
    // Two presses follow each other without any wait. The first raises the count from 1 to 2, and
    // the second is dropped.
    stage->key({.back = true});
    press(); // too soon after the one before
    EXPECT_EQ(heard, 2);

    dialogs().show(Warning{});
    stage.wait(1);
    press();
    // A dialog that can't be closed stays open and still uses up the press.
    EXPECT_TRUE(dialogs().currentDialog());
    EXPECT_EQ(heard, 2);
}

}
