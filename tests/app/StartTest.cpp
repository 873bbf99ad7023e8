// The whole start of the game, from its first picture until it can be played.
#include "app/MobilePrePreloader.h"

#include "app/Main.h"
#include "app/PreloadPart.h"
#include "app/SmallPackage.h"
#include "core/SystemManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "heroes/HeroesModel.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "resource/AssetServer.h"
#include "services/MobileDeviceModel.h"
#include "shop/ShopController.h"
#include "statistics/TrackedEvents.h"
#include "tools/FakePage.h"
#include "tools/StageForTests.h"

#include <future>

// One run of the game over an install tree. The root belongs to the caller, so two runs over the
// same root share what the first one stored.
struct OneStart : TestResource {
    explicit OneStart(const std::filesystem::path& root, const Json& launchParameters = Json::object())
        : TestResource(root) {
        stage->clock().add({&clock, [](Animated*) {}}); // files and frames take the same time
        game = std::make_shared<MobilePrePreloader>(*stage, launchParameters);
        stage->add(game);
    }
    // Takes the game off the stage while both still exist; the members are destroyed only after
    // this body.
    ~OneStart() { stage->remove(game.get()); }

    // Seconds until the player can play; none where it takes longer than `most`.
    std::optional<double> play(double most = 60) {
        // Being playable is read from the log: the trace of step 12 marks the end of the start.
        return until([this] { return logged.has("[PRELOAD-STEP-12]"); }, most);
    }

    // Drives the game in steps of 0.05 game seconds until the condition holds. The condition is
    // checked after a step, but the time returned is that of the step's beginning: one that holds
    // after the first step gives 0, after the third about 0.1. Game seconds are not real seconds,
    // so limits on the result do not depend on how fast the machine is.
    std::optional<double> until(const std::function<bool()>& condition, double most = 60) {
        constexpr double STEP = 0.05;
        for (double seconds = 0; seconds < most; seconds += STEP) {
            // File work is finished ahead of the frame, so the frame can already use its results.
            machine.storage.finishWork();
            machine.install.finishWork();
            // Real waiting happens only while a request is running, and ends after `patience`:
            // with 0.02 that is one round of waiting in a step, with 1 about fifty.
            for (double waited = 0; machine.http.running() > 0 && waited < patience; waited += 0.02)
                machine.http.wait(0.02);
            stage->step(STEP);
            if (condition())
                return seconds;
        }
        return std::nullopt;
    }

    // Tells which edition of the assets the game has loaded, by the mark that `StartUp::layout`
    // puts into the pack. "none" means that the pack has no such layout, an empty text that the
    // layout bears no mark.
    std::string age() {
        Pack pack =
            SystemManager::getInstance()->resourceManager()->getAssetManagerByPackName("PopupsPack_1");
        const Json* layout = pack->getObject("PopupsPack_1");
        return layout ? layout->value("age", "") : "none";
    }

    // Declared before `game` and so destroyed after it.
    StageForTests stage{320, 240};
    std::shared_ptr<MobilePrePreloader> game;
    double patience = 0.02; // real seconds for the server in each step; it may be busy
};

// Builds a fresh install tree for a test: a few packs of the real content by links, and one small
// pack marked "old" whose edition can be told from the server's. Without a call of `serve` the
// settings name no server.
struct StartUp : testing::Test {
    StartUp() {
        install("old");
        for (std::string pack :
             {"MainMenuV", "MainMenuH", "PreloaderBg", "AnimPersAndSkill_1", "CommonElements"})
            std::filesystem::create_directory_symlink(
                std::filesystem::absolute("build/content/install/assets/AND_HD/" + pack),
                root.path / "install/assets/AND_HD" / pack);
        std::filesystem::create_directory(root.path / "install/assets/AND_HD/Levels");
        std::filesystem::copy_file("build/content/install/assets/AND_HD/levels.json",
                                   root.path / "install/assets/AND_HD/Levels/levels.json");
        writeSettings(Json::object());
        write("embedded/config.json",
              R"({"lang_list": "en", "mobile_assets_dir_path": "assets/", "preload_parts":
            [{"name": "preloader", "max": 20}, {"name": "resources", "max": 30}, {"name": "assets", "max": 48}]})");
    }

    // Creates the folders on the way and replaces a file that is already there, which lets a test
    // write its settings anew between two starts.
    void write(const std::string& name, std::string_view content) {
        std::filesystem::create_directories((root.path / "install" / name).parent_path());
        std::ofstream(root.path / "install" / name, std::ios::binary) << content;
    }

    // The salt is added here because the whole file is replaced; callers pass only what differs.
    void writeSettings(Json settings) {
        settings["save_salt"] = "salt";
        write("embedded/settings.json", toText(settings));
    }

    static std::string layout(const std::string& age) {
        return R"({"c": [{"name": "PopupExit"}], "age": ")" + age + "\"}";
    }
    // The same files serve for the install tree and for the server, so an "old" and a "new"
    // edition differ in the layout inside the zip and in nothing else.
    static AssetServer::Files files(const std::string& age) {
        return {
            {"PopupsPack_1.zip",
             std::string(ByteView(zipOf({{"PopupsPack_1/PopupsPack_1.json", layout(age)}})).text())},
            {"en.json", R"({"force_update_title": "A new version", "help_in_loader_1": "Swap two gems"})"},
            {"resource.json", R"({"Translate": ["en.json"]})"}};
    }
    // The version list describes the pack as a zip, while the pack itself lies unpacked in a
    // folder of its name.
    void install(const std::string& age) {
        write("assets/version.json", AssetServer::version(age, files(age)));
        write("assets/AND_HD/PopupsPack_1/PopupsPack_1.json", layout(age));
        write("assets/AND_HD/en.json", files(age)["en.json"]);
        write("assets/AND_HD/resource.json", files(age)["resource.json"]);
    }

    // From now on the game knows a server, which hands out this configuration and newer assets.
    void serve(Json config) {
        // The game reaches its configuration in two hops: the settings name the enter point, whose
        // answer names the host that is asked for the configuration itself.
        writeSettings(
            {{"config_enter_points", {assets.server.address("/point")}}, {"config_scheme", "http"}});
        const std::string address = assets.server.address();
        const std::string host = address.substr(7, address.size() - 8);
        assets.server.answer("/point", {.body = toText({{"server_url", host}})});
        // An answer with a "result" goes out as it is, to play a refusal. Others are completed
        // with the language and the version lists, without which they would not lead to the
        // published assets.
        if (!config.contains("result"))
            config.update({{"lang_list", "en"},
                           {"version_url", assets.server.address("/version.json")},
                           {"version_url_base_content", assets.server.address("/version.json")}});
        assets.server.answer("/server-rc/public/mobile.php", {.body = toText(config)});
        assets.publish("new", files("new"));
    }

    TemporaryFolder root;
    AssetServer assets;
};

TEST_F(StartUp, NeedsNoServer) {
    // Both passes use one root, so the second start also meets whatever the first one stored.
    for (NetworkType network : {NetworkType::NONE, NetworkType::WIFI}) {
        OneStart start(root.path);
        start.machine.network.pretend(network);
        auto seconds = start.play();
        ASSERT_TRUE(seconds);
        EXPECT_LT(*seconds, 4) << "one second of splash, and two until the bar is full";
        EXPECT_EQ(start.age(), "old");
    }
}

// The install tree holds "old" and the server "new", so the mark shows which of them won. The
// configuration must also have been stored, for a later start whose server refuses.
TEST_F(StartUp, TakesTheNewestAssets) {
    serve(Json::object());
    OneStart start(root.path);
    ASSERT_TRUE(start.play());
    EXPECT_EQ(start.age(), "new");
    EXPECT_TRUE(start.machine.storage.exists("config.json"));
}

TEST_F(StartUp, DoesNotWaitForServersThatSayNothing) {
    writeSettings({{"config_enter_points", {assets.server.rude("", false)}}});
    OneStart start(root.path);
    auto seconds = start.play();
    ASSERT_TRUE(seconds);
    // The bound lies below the 15 seconds of the request, so a start that sat the request out
    // would fail here.
    EXPECT_LT(*seconds, 12) << "the embedded configuration is taken before the request gives up after 15";
    EXPECT_EQ(start.age(), "old");
}

TEST_F(StartUp, KeepsItsGoodConfigurationWhenTheServerRefuses) {
    serve({{"answer", 42}});
    // This start is a temporary and is gone at the end of the statement, before the server changes
    // its answer and the next start opens the same root.
    ASSERT_TRUE(OneStart(root.path).play());
    serve({{"result", "error"}});
    OneStart start(root.path);
    ASSERT_TRUE(start.play());
    // The refusal does not contain the 42, so it can only stem from the first start.
    EXPECT_EQ(AppConfig::integer({"answer"}), 42);
}

TEST_F(StartUp, StopsForAnUpdateThatMustBe) {
    // Version numbers are compared as one integer: 1.26.5 becomes 1 * 1000000 + 26 * 1000 + 5 =
    // 1026005, so 1.26.6 asks for 1026006, one more.
    serve({{"required_version", std::to_string(MobileDeviceModel::versionNumber("1.26.6"))},
           {"mobile_store_links", {{"android_int", "market://theatre"}}}});
    std::string title, page;
    {
        OneStart start(root.path);
        // The comma first keeps the title, then returns 0 as the answer to the alert.
        start.machine.phone.setAlerts([&](const Alert& alert) { return title = alert.title, 0; });
        start.machine.phone.setBrowser([&](const std::string& address) { return page = address, true; });
        // Twenty game seconds without becoming playable count as stopped; an undisturbed start
        // needs less than 4.
        EXPECT_FALSE(start.play(20));
    }
    EXPECT_EQ(title, "A new version");
    EXPECT_EQ(page, "market://theatre");

    EXPECT_EQ(MobileDeviceModel::versionNumber("1.26.5"), 1026005);
    // A fraction above 1026005, a text with two points and a text that can be read as not a
    // number: none of them may keep the player out.
    for (const char* harmless : {"1026005.9", "2000000.1.0", "nan"}) {
        serve({{"required_version", harmless}});
        EXPECT_TRUE(OneStart(root.path).play()) << harmless;
    }
}

TEST_F(StartUp, AsksAgainWhenTheServerRefusesAndNothingIsStored) {
    serve({{"result", "error"}});
    OneStart start(root.path);
    std::vector<std::string> titles;
    start.machine.phone.setAlerts([&](const Alert& alert) {
        titles.push_back(alert.title);
        // The server changes its mind while the alert is being answered, so the next request
        // succeeds. One title in the list shows that the game asked again once and then went on.
        serve({{"answer", 42}});
        return 0;
    });
    ASSERT_TRUE(start.play());
    EXPECT_THAT(titles, testing::ElementsAre("No internet connection for load updates"));
    EXPECT_EQ(AppConfig::integer({"answer"}), 42);
}

// Searches depth first, at any depth. A text is compared as a whole, not by parts, and is not
// searched for children; a child that is neither text nor container is passed over.
static bool showsText(const Container& container, const std::string& words) {
    for (int index = 0; index < container.count(); ++index) {
        const DisplayObject* child = container.at(index).get();
        const auto* text = dynamic_cast<const Text*>(child);
        const auto* inner = dynamic_cast<const Container*>(child);
        if (text ? text->text() == words : inner && showsText(*inner, words))
            return true;
    }
    return false;
}

TEST_F(StartUp, ShowsHintsAndLetsTheBackKeyLeaveOnlyOnceTheGameIsReady) {
    OneStart start(root.path);
    ASSERT_TRUE(start.until([&] { return showsText(*start.game, "Swap two gems"); }));
    // The key is only queued by the stage's input; `runFrame` then tells whether the game goes on.
    // The same key gives true while loading and false once step 11 is logged.
    start.stage->key({.back = true});
    EXPECT_TRUE(start.stage->runFrame());
    ASSERT_TRUE(start.until([&] { return start.logged.has("[PRELOAD-STEP-11]"); }));
    start.stage->key({.back = true});
    EXPECT_FALSE(start.stage->runFrame());
}

TEST_F(StartUp, HintsThatComeWhenTheLoaderHasLeftAreDropped) {
    TestServer words;
    std::promise<void> hasLeft;
    // Holds the hints back until the start is over, or for 20 real seconds at most, so that the
    // test cannot hang. The future is shared because a plain one would make the lambda impossible
    // to copy.
    words.answer("/en.json", [left = hasLeft.get_future().share()](const TestRequest&) {
        left.wait_for(std::chrono::seconds(20));
        return TestAnswer{.body = R"({"help_in_loader_1": "Swap two gems"})"};
    });
    serve({{"language_dir_url", words.address()}});
    OneStart start(root.path);
    // The result is kept and asserted only after the promise is fulfilled, so the held answer is
    // let go whether or not the start succeeded.
    const bool isReady = start.play().has_value();
    hasLeft.set_value();
    ASSERT_TRUE(isReady);
    start.patience = 1;
    // The condition never holds, so this steps through the full 5 seconds, with more patience than
    // before, to let the late answer arrive while the game runs on.
    start.until([] { return false; }, 5);
    EXPECT_TRUE(start.logged.has("[PRELOAD-STEP-12]"));
}

TEST_F(StartUp, ShowsNoHintsWithoutANetwork) {
    writeSettings({{"config_enter_points", {TestServer::closedAddress()}}});
    OneStart start(root.path);
    start.machine.network.pretend(NetworkType::NONE);
    // Looks at step 11 and not at step 12, when the loader may have left and no hint could be seen
    // anyway.
    ASSERT_TRUE(start.until([&] { return start.logged.has("[PRELOAD-STEP-11]"); }));
    EXPECT_FALSE(showsText(*start.game, "Swap two gems"));
}

TEST_F(StartUp, SplashAndPreloaderFillAWindowThatGrows) {
    OneStart start(root.path);
    start.stage->resizeWindow(400, 300);
    // The first child is the splash, since no step has been made yet.
    EXPECT_EQ(start.game->at(0)->width(), 400);
    ASSERT_TRUE(start.until([&] { return showsText(*start.game, "Swap two gems"); }));
    start.stage->resizeWindow(300, 600);
    // At least the window's height, because a picture that covers the window may reach past its
    // edge.
    EXPECT_GE(start.game->height(), 600);
}

TEST_F(StartUp, TellsTheStatisticsAndThePageOfItsSteps) {
    OneStart start(root.path, {{"ab_test", "B"}});
    start.machine.phone.facts.systemText = "iPhone OS 9.1";
    FakePage page;
    // Recording begins before the first step, or the early events would be lost.
    const auto tracked = TrackedEvents::begin();
    auto& events = tracked->events;
    ASSERT_TRUE(start.until([&] { return events.contains("EVENT_DEVICE"); }));

    // 17 - 5 + 1 = 13 events, one for a step.
    EXPECT_EQ(events["EVENT_LOAD_STARTED"].size(), 13u) << "steps 5 to 17";
    EXPECT_EQ(events["EVENT_LOAD_STARTED"].back()["loadStep"], "START-STEP-17/Start Application");
    EXPECT_EQ(events["EVENT_GAME_STARTED"].at(0)["loadType"], "INSTALL");
    EXPECT_EQ(events["EVENT_GAME_STARTED"].at(0)["cohort"], "B");
    const Json& device = events["EVENT_DEVICE"].at(0);
    EXPECT_EQ(device["operatingSystem"], "IOS");
    EXPECT_EQ(device["userLanguage"], "EN");
    // If 20 samples are taken, two of 0 and 18 of 20, their mean is 18 * 20 / 20 = 18; the
    // tolerance of 2 allows for another number of samples.
    EXPECT_NEAR(device["fps"].get<int>(), 18, 2) << "twenty frames a second, and two first samples of 0";
    EXPECT_THAT(page.callsOf("console.log").at(0)[0].get<std::string>(), testing::HasSubstr("ab_test"));
    EXPECT_EQ(start.game->count(), 0) << "splash and preloader have left";
}

TEST_F(StartUp, ReportsWhatGoesWrongWhileTheGameIsCreated) {
    OneStart start(root.path);
    // The capture copies the present hook before the assignment replaces it. Calling it first
    // keeps the log complete, so `until` can still find the report; the throw then comes from
    // within the creation of the game, at its third step.
    Log::onTrace = [keep = Log::onTrace](const std::string& line) {
        keep(line);
        if (line.find("[START-STEP-3]") != std::string::npos)
            throw std::runtime_error("out of paper");
    };
    EXPECT_TRUE(
        start.until([&] { return start.logged.has("framework.preloaderonLoadAPP - Game Main Class"); }, 3));
}

TEST(SmallPackage, BringsTheRestWhileThePlayerPlays) {
    namespace fs = std::filesystem;
    TemporaryFolder root;
    TestServer server;
    const fs::path content = fs::absolute("build/content"), install = root.path / "install";
    // Puts a version list on the server under its own name and returns its entries for the one
    // asset folder used here.
    auto list = [&](const char* name) {
        const std::string text = contentOf(content / "server" / name);
        server.answer(std::string("/") + name, {.body = text});
        std::string problem;
        return VersionRecord::read(Json::parse(text), name, problem)->content["AND_HD"];
    };
    const auto first = list("mobile_version_base.json"), all = list("mobile_version.json");
    // Also keeps the subtraction of these unsigned sizes further down from wrapping round.
    ASSERT_LT(first.size(), all.size());

    installSmallPackage(install);
    // The path is captured by value, since the answer is given long after the loop variable is
    // gone.
    for (const VersionEntry& file : all)
        server.answer("/AND_HD/" + file.file, [path = content / "server/AND_HD" / file.file](const auto&) {
            return TestAnswer{.body = contentOf(path)};
        });
    Json config = Json::parse(std::ifstream(content / "install/embedded/config.json"));
    config["version_url"] = server.address("/mobile_version.json");
    config["version_url_base_content"] = server.address("/mobile_version_base.json");

    // The changed configuration is handed over as a launch parameter, because the embedded file is
    // reached through a link into the real content and must stay as it is.
    OneStart start(root.path, {{"PRELOADER_CONFIG", toText(config)}});
    start.patience = 2;
    ASSERT_TRUE(start.play());
    EXPECT_TRUE(MobileBackloadAssetsUpdater::isBaseContentUsed());
    // Looks in the storage, not in the install tree, so it tells what the game has put there
    // itself.
    auto isThere = [&](const std::string& pack) {
        return fs::exists(root.path / "storage/assets/AND_HD" / pack);
    };
    EXPECT_TRUE(isThere("Location2"));
    EXPECT_FALSE(isThere("Location3"));
    EXPECT_EQ(server.requests().size(), 1u) << "what came with the game is not fetched again";

    SystemManager& system = *SystemManager::getInstance();
    auto moves = [&] {
        return system.getController<ShopController>()->stuffShopModel().getAdditionalMovesStuffItemVO();
    };
    // The shop is filled some time after the game can be played, so its item is waited for.
    ASSERT_TRUE(start.until([&] { return moves() != nullptr; }));
    EXPECT_EQ(moves()->price, 29);
    EXPECT_TRUE(system.getModel<HeroesModel>()->getHeroByID(3)) << "the cat";

    // The rest is fetched after the first win.
    auto& game = *system.getController<GameController>();
    ScreenManager& screens = *system.screenManager();
    ASSERT_TRUE(game.startGame(1));
    ASSERT_TRUE(
        start.until([&] { return screens.shows<PlayLevel>() && screens.currentScreen()->isShown(); }));
    game.gameWin(5000, 3);
    ASSERT_TRUE(start.until([] { return !MobileBackloadAssetsUpdater::isBaseContentUsed(); }));
    EXPECT_TRUE(isThere("Location3"));
    // Two requests besides the files, then one for every file that only the full list has: with 10
    // and 14 entries it would be 2 + 14 - 10 = 6.
    EXPECT_EQ(server.requests().size(), 2 + all.size() - first.size());
    EXPECT_TRUE(VersionRecord::stored()->find("AND_HD", "Location3.zip"));
}
