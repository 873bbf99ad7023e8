// The whole start of the game, from its first picture until it can be played.
#include "app/MobilePrePreloader.h"

#include "app/Main.h"
#include "app/PreloadPart.h"
#include "core/SystemManager.h"
#include "framework/LanguageManager.h"
#include "resource/AssetServer.h"
#include "tools/StageForTests.h"

struct OneStart : TestResource {
    explicit OneStart(const std::filesystem::path& root) : TestResource(root) {
        PreloadPart::reset();
        stage->clock().add({&clock, [](Animated*) {}}); // files and frames take the same time
        game = std::make_shared<MobilePrePreloader>(*stage, Json::object());
        stage->add(game);
    }
    ~OneStart() { stage->remove(game.get()); }

    // Seconds until the player can play; none where it takes longer than `most`.
    std::optional<double> play(double most = 60) {
        constexpr double STEP = 0.05;
        for (double seconds = 0; seconds < most; seconds += STEP) {
            machine.storage.finishWork();
            machine.install.finishWork();
            if (machine.http.running() > 0)
                machine.http.wait(0.02);
            stage->step(STEP);
            if (logged.has("[PRELOAD-STEP-12]"))
                return seconds;
        }
        return std::nullopt;
    }

    std::string age() {
        Pack pack =
            SystemManager::getInstance()->resourceManager()->getAssetManagerByPackName("PopupsPack_1");
        const Json* layout = pack->getObject("PopupsPack_1");
        return layout ? layout->value("age", "") : "none";
    }

    StageForTests stage{320, 240};
    std::shared_ptr<MobilePrePreloader> game;
};

struct Start : testing::Test {
    Start() {
        install("old");
        for (std::string pack :
             {"MainMenuV", "MainMenuH", "PreloaderBg", "AnimPersAndSkill_1", "CommonElements"})
            std::filesystem::create_directory_symlink(
                std::filesystem::absolute("build/content/install/assets/AND_HD/" + pack),
                root.path / "install/assets/AND_HD" / pack);
        write("embedded/config.json",
              R"({"lang_list": "en", "mobile_assets_dir_path": "assets/", "preload_parts":
            [{"name": "preloader", "max": 20}, {"name": "resources", "max": 30}, {"name": "assets", "max": 48}]})");
    }

    void write(const std::string& name, std::string_view content) {
        std::filesystem::create_directories((root.path / "install" / name).parent_path());
        std::ofstream(root.path / "install" / name, std::ios::binary) << content;
    }

    static AssetServer::Files files(const std::string& age) {
        const std::string text = "{\"age\": \"" + age + "\"}";
        return {{"PopupsPack_1.zip",
                 std::string(ByteView(zipOf({{"PopupsPack_1/PopupsPack_1.json", text}})).text())},
                {"en.json", R"({"force_update_title": "A new version"})"},
                {"resource.json", R"({"Translate": ["en.json"]})"}};
    }
    void install(const std::string& age) {
        write("assets/version.json", AssetServer::version(age, files(age)));
        write("assets/AND_HD/PopupsPack_1/PopupsPack_1.json", "{\"age\": \"" + age + "\"}");
        write("assets/AND_HD/en.json", files(age)["en.json"]);
        write("assets/AND_HD/resource.json", files(age)["resource.json"]);
    }

    // From now on the game knows a server, which hands out this configuration and newer assets.
    void serve(Json config) {
        write("embedded/settings.json", toText({{"config_enter_points", {assets.server.address("/point")}},
                                                {"config_scheme", "http"}}));
        const std::string address = assets.server.address();
        const std::string host = address.substr(7, address.size() - 8);
        assets.server.answer("/point", {.body = toText({{"server_url", host}})});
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

TEST_F(Start, NeedsNoServer) {
    for (NetworkType network : {NetworkType::NONE, NetworkType::WIFI}) {
        OneStart start(root.path);
        start.machine.network.pretend(network);
        auto seconds = start.play();
        ASSERT_TRUE(seconds);
        EXPECT_LT(*seconds, 4) << "one second of splash, and two until the bar is full";
        EXPECT_EQ(start.age(), "old");
    }
}

TEST_F(Start, TakesTheNewestAssets) {
    serve(Json::object());
    OneStart start(root.path);
    ASSERT_TRUE(start.play());
    EXPECT_EQ(start.age(), "new");
    EXPECT_TRUE(start.machine.storage.exists("config.json"));
}

TEST_F(Start, DoesNotWaitForServersThatSayNothing) {
    write("embedded/settings.json", toText({{"config_enter_points", {assets.server.rude("", false)}}}));
    OneStart start(root.path);
    auto seconds = start.play();
    ASSERT_TRUE(seconds);
    EXPECT_LT(*seconds, 9);
    EXPECT_EQ(start.age(), "old");
}

TEST_F(Start, KeepsItsGoodConfigurationWhenTheServerRefuses) {
    serve({{"answer", 42}});
    ASSERT_TRUE(OneStart(root.path).play());
    serve({{"result", "error"}});
    OneStart start(root.path);
    ASSERT_TRUE(start.play());
    EXPECT_EQ(AppConfig::integer({"answer"}), 42);
}

TEST_F(Start, StopsForAnUpdateThatMustBe) {
    serve({{"required_version", std::to_string(versionNumber("1.26.6"))},
           {"mobile_store_links", {{"android_int", "market://theatre"}}}});
    std::string title, page;
    {
        OneStart start(root.path);
        start.machine.phone.setAlerts([&](const Alert& alert) { return title = alert.title, 0; });
        start.machine.phone.setBrowser([&](const std::string& address) { return page = address, true; });
        EXPECT_FALSE(start.play(20));
    }
    EXPECT_EQ(title, "A new version");
    EXPECT_EQ(page, "market://theatre");

    EXPECT_EQ(versionNumber("1.26.5"), 1026005);
    serve({{"required_version", "1.27.0"}});
    EXPECT_TRUE(OneStart(root.path).play()) << "only whole numbers count";
}
