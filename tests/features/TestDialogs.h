// The dialogs around a level with the game's own drawings, for a player of a network whose friends are on a
// server of this machine.
#pragma once

#include "core/config/AppConfig.h"
#include "framework/RealContent.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/TestGame.h"
#include "game/tutorial/TutorialController.h"
#include "heroes/ResourcesModel.h"
#include "heroes/SkillsController.h"
#include "hud/panels/MapButtons.h"
#include "hud/widgets/GameButtons.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "server/CacheService.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "social/RequestsService.h"
#include "social/SmartViralQueueController.h"
#include "tools/TestNetwork.h"
#include "tools/TestServer.h"

#include <gtest/gtest.h>

// Takes the place of the real level screen with an empty view, so that levelShown can tell which
// level was started without the level being played.
struct PlayedLevel : ScreenFor<PlayLevel> {
    PlayedLevel() { setViewClassName("Plain"); }
};

// Builds the game around a level from its own controllers and models, while HTTP goes to a test
// server and the social network is a TestNetwork. A test derives from it, binds the dialogs it
// needs, shows them with open, taps their parts with press and then reads the models or the
// screen.
struct TestDialogs : RealContent {
    explicit TestDialogs(int width = 1024, int height = 768) : RealContent(width, height) {
        // The answers are set before the controllers exist, so that their later requests find
        // them.
        answer("auth", {{"profile", {{"level", 20}, {"coins", 100}, {"life", 5}, {"max_life", 5}}}});
        answer("lock/setmulti", Json::object());
        answer("mobile-sync/online", Json::object());
        http.answer("/postings", {.body = plainPostings().dump()});
        // The phone's services own the network. The member facebook is a plain pointer for the
        // tests and is valid as long as the services keep this object.
        machine.phone.services.facebook.reset(facebook = new TestNetwork);
        // The method's name takes the place of {method}, so level/gettop arrives at /level/gettop,
        // the path under which answer has put its reply.
        AppConfig::initialize({{"mobile_social_main_url", {{"fb", http.address("/{method}")}}},
                               {"lang_list", "en,de,ru"},
                               {"postings_config_url", http.address("/postings")}},
                              Json::object());
        systemManager.componentManager()->registerComponentType<ZButton, TQButton>();
        // The drawing without content that PlayedLevel names as its view.
        addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
        screens().bind<PlayedLevel>();

        // The order matters from here on: the connection is built on the server manager, and the
        // cache service on the connection that is looked up in systemManager, so each must be
        // registered before the next.
        auto server = std::make_shared<MobileServerManager>(MobileConfigVO{});
        systemManager.registerController(server);
        systemManager.registerController(std::make_shared<ServerConnection>(server));
        systemManager.registerController(
            std::make_shared<CacheService>(*systemManager.getController<ServerConnection>()));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerModel(std::make_shared<Offerings>());
        systemManager.registerModel(std::make_shared<MapButtons>());
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        systemManager.registerController(std::make_shared<LockController>(systemManager));
        systemManager.registerController(std::make_shared<SmartViralQueueController>(systemManager));
        systemManager.registerController(std::make_shared<RequestsService>(systemManager));
        systemManager.registerModel(std::make_shared<LevelsModel>(systemManager));
        systemManager.registerController(std::make_shared<GameScoreController>());
        systemManager.registerController(std::make_shared<TQSwapGamePlayController>(systemManager.clock()));
        systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
        systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
        systemManager.registerController(std::make_shared<HeroesController>(systemManager));
        systemManager.registerController(std::make_shared<SkillsController>(systemManager));
        systemManager.registerController(std::make_shared<GameController>(systemManager));
        systemManager.registerController(std::make_shared<TutorialController>(systemManager));
        addObject("Levels", "levels", {{"levels", {level(7), bossLevel(8)}}});
        // The levels must lie in their pack before they are read.
        levels().readLevels();
        Pack texts;
        for (const char* language : {"en", "de", "ru"}) {
            std::ifstream file("content/texts/" + std::string(language) + ".json");
            // Each language becomes one object in the same pack, so the handle left over from the
            // last round serves for all three.
            texts = addObject("Translate", language, Json::parse(file));
        }
        systemManager.languageManager()->loadLanguages(texts.get(), [] {});
    }

    Pack addObject(const std::string& packName, const std::string& name, Json object) {
        resources().setUndisposablePacks({packName});
        Pack pack = resources().getAssetManagerByPackName(packName);
        pack->addObject(name, std::move(object));
        return pack;
    }

    // Adds three objectives to the plain level: 10 of colour 1, 40 of colour 4 and 20 of colour 2.
    static Json level(int id) {
        Json level = TestGame::level(id);
        for (int color : {1, 4, 2})
            level["objectives"].push_back({{"type", color}, {"requirementCount", 10 * color}});
        return level;
    }
    static Json bossLevel(int id) {
        Json level = TestGame::level(id);
        level["levelType"] = 3;
        level["boss"] = {{"skinID", 2}, {"health", 300}, {"hits", {1, 2}}, {"skillID", 1}};
        return level;
    }

    // Callers give only the content; it is wrapped here in the data field of a reply. For auth,
    // emplace adds store_orders only if the caller has not given that key.
    void answer(const std::string& method, Json data) {
        if (method == "auth") // this player has logged in before
            data.emplace("store_orders", Json::array({"first_login_coins"}));
        http.answer("/" + method, {.body = Json{{"data", data}}.dump()});
    }

    // "me" and friends, of whom the first ones play.
    void connect(const std::vector<std::string>& friends, size_t playing) {
        // With Ann, Bob, Cid and Dan and playing at 2, Ann and Bob go to the players, Cid and Dan
        // to the others. Both lists are filled before the login below.
        for (size_t i = 0; i < friends.size(); ++i)
            (i < playing ? facebook->playing : facebook->others)
                .push_back({{"id", friends[i]}, {"first_name", friends[i]}});
        auto& phone = *systemManager.getController<MobileController>();
        phone.initialize();
        wait(0.1);
        phone.mobile().socialLogIn("fb");
        wait(0.5);
    }

    // The game's own templates, each with a title that tells its key and values: "boss_defeat level=8".
    static Json plainPostings() {
        Json file = Json::parse(std::ifstream("content/online/postings.json"));
        for (auto& [key, posting] : file["postings"].items()) {
            std::string title = key;
            // The name is written twice, once as plain text and once as a placeholder for the game
            // to fill: level gives "level={level}", which is told as "level=8".
            for (const std::string name : posting["needs"])
                title += " " + name + "={" + name + "}";
            posting["title"] = {{"en", title}};
            posting.erase("story");
        }
        return file;
    }
    // The titles of all postings since the last time, and "request to Ann" for each request.
    std::string told() {
        std::string text;
        // The exchange leaves an empty list behind while the loop walks through the old one. A
        // window of any kind but feed counts as a request and is told by its receiver.
        for (auto& [kind, values] : std::exchange(facebook->windows, {}))
            text +=
                (text.empty() ? "" : "; ") + (kind == "feed" ? values["name"] : "request to " + values["to"]);
        return text;
    }

    // What is known of a guest.
    void save(const Json& sections) {
        // The sections go into the offline save, which is then read back and dispatched, so that
        // the models learn of them just as they learn of a guest's stored progress.
        auto& server = *systemManager.getController<ServerConnection>();
        server.gameServerManager().saveOfflineSave(sections);
        server.dispatchSections(server.gameServerManager().getOfflineSave());
    }

    // Three seconds let the dialog finish its way in before a part is tapped. Tests that look at
    // the way in call show themselves.
    template <class Shown> void open(Shown shown) {
        dialogs().show(std::move(shown));
        wait(3);
    }
    // Needs a current dialog that has this part. Dots lead down into nested parts, as in
    // BtnStartBoss_1.tfCountCoins.
    DisplayObject& part(const std::string& path) {
        auto view = std::dynamic_pointer_cast<GUIView>(dialogs().currentDialog()->viewObject());
        return *view->getChildByPath(path);
    }
    // Throws std::bad_cast if the part is not a text.
    std::string words(const std::string& path) { return dynamic_cast<Text&>(part(path)).text(); }
    // Compares the type of the request and not the class of the dialog, so an EmptyDialog bound
    // for CashShop counts as the shop. Without a dialog it is false.
    template <class Shown> bool sees() {
        const Dialog* dialog = dialogs().currentDialog();
        return dialog && dialog->request().type() == TypeKey::of<Shown>();
    }
    void press(const std::string& path) {
        stage.tap(part(path));
        wait(1.5);
    }
    // The level that was started, or 0.
    int levelShown() {
        // Reads the arguments as PlayLevel without asking for the type, since PlayedLevel is the
        // one screen bound here.
        const Dialog* screen = screens().currentScreen();
        return screen ? screen->request().arguments<PlayLevel>().level : 0;
    }

    // Time for the server and for all that moves.
    void wait(double seconds) {
        // Answers and movement take turns in steps of 0.05 seconds, so that what an answer sets
        // off can move in the same call. A shorter time still costs one whole step, and 0 does
        // nothing at all.
        for (; seconds > 0; seconds -= 0.05) {
            settle();
            stage.wait(0.05);
        }
    }

    PlayerController& players() { return *systemManager.getController<PlayerController>(); }
    LevelsModel& levels() { return *systemManager.getModel<LevelsModel>(); }
    SkillsController& skills() { return *systemManager.getController<SkillsController>(); }
    HeroesController& heroes() { return *systemManager.getController<HeroesController>(); }

    TestServer http;
    TestNetwork* facebook = nullptr;
};
