// The phone's services as the game registers them, with a bridge and a game server that a test can spoil.
#pragma once

#include "framework/TestFramework.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "player/Register.h"
#include "server/Register.h"
#include "services/MobileController.h"
#include "services/Register.h"
#include "tools/TestNetwork.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>

// Its view is in the pack "Plain", which the fixture adds before any test can bring up a spinner.
struct EmptySpinner : Spinner {
    EmptySpinner() { setViewClassName("Plain"); }
};

// The constructor prepares the network, the answers and the configuration, but starts nothing. A
// test can still change them before it calls start().
struct OnlinePhone : testing::Test, TestFramework {
    OnlinePhone() {
        // The phone's services own the network. The raw pointer is kept so that tests can spoil it
        // later, and it is valid as long as the services keep this object.
        machine.phone.services.facebook.reset(facebook = new TestNetwork);
        facebook->playing = {{{"id", "Ann"}, {"first_name", "Ann"}}, {{"id", "Bob"}, {"first_name", "Bob"}}};
        facebook->others = {{{"id", "Cid"}, {"first_name", "Cid"}},
                            {{"id", "Dan"}, {"first_name", "Dan"}, {"online", true}}};
        const Json profile = {{"level", 20}, {"coins", 100}, {"life", 5}, {"max_life", 5}};
        answer("auth", {{"profile", profile}});
        answer("mobile-sync/online", Json::object());
        http.answer("/online", {.body = "1"});
        // The method's name takes the place of {method}, so a request for auth arrives at /auth,
        // where answer() has put its reply.
        configuration = {{"lang_list", "en,de"},
                         {"mobile_social_main_url", {{"fb", http.address("/{method}")}}},
                         {"mobile_check_internet_url", http.address("/online")}};
        addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
        screens().bind<EmptyScreen<Lobby>>();
        dialogs().bind<EmptyDialog<ConnectionError>>();
        spinners().setInternetSpinnerType<EmptySpinner>();
    }

    // As a guest on the map.
    void start() {
        // The configuration is handed over here, before anything is registered, so tests make
        // their changes to it earlier.
        AppConfig::initialize(configuration, Json::object());
        registerServer(systemManager);
        registerPlayer(systemManager);
        registerServices(systemManager);
        systemManager.getController<MobileController>()->initialize();
        screens().show(Lobby{});
        wait(1);
    }
    void logIn() {
        mobile().socialLogIn("fb");
        wait(0.5);
    }

    void answer(const std::string& method, const Json& data) {
        http.answer("/" + method, {.body = Json{{"data", data}}.dump()});
    }
    // Time passes in steps of 0.1 seconds, with settle before each, so one answer can lead to the
    // next request within a single wait. Rounding can add a step, and wait(0) does nothing.
    void wait(double seconds) {
        for (; seconds > 0; seconds -= 0.1) {
            settle();
            stage.wait(0.1);
        }
    }
    // The drawing of the error that the player sees, which is then closed; "" for none.
    std::string error() {
        // The first wait lets a dialog appear that is still on its way. A dialog of another kind
        // gives "" and stays open.
        wait(1);
        const Dialog* shown = dialogs().currentDialog();
        if (!shown || shown->request().type() != TypeKey::of<ConnectionError>())
            return "";
        // The text is copied before hide, since it belongs to the dialog that is about to go.
        const std::string drawing = shown->request().arguments<ConnectionError>().error;
        dialogs().hide<ConnectionError>(true);
        wait(1);
        return drawing;
    }

    // This can be used once start() has registered the controllers.
    Mobile& mobile() { return systemManager.getController<MobileController>()->mobile(); }
    PlayerController& players() { return *systemManager.getController<PlayerController>(); }

    TestServer http;
    Json configuration;
    TestNetwork* facebook = nullptr;
};
