// The real program starts with damaged files, and with servers that answer nonsense.
#include "app/Robot.h"
#include "framework/texts/LanguageManager.h"
#include "platform/basics/Codec.h"
#include "resource/LevelsManager.h"
#include "shop/ShopController.h"
#include "tools/KillEverywhere.h"
#include "tools/TestArchive.h"
#include "tools/TestServer.h"

#include <fstream>

namespace fs = std::filesystem;

static void expectPlayable(Robot& robot) {
    EXPECT_TRUE(Robot::find(*robot.stage, "BtnPlay"));
    for (const char* language : {"en", "ru"})
        EXPECT_TRUE(robot.system().languageManager()->hasTranslation("support_email_title", language))
            << language;
    EXPECT_TRUE(robot.system().levelsManager()->levels());
}

TEST(DamagedFiles, AreCopiedAgainFromTheInstalledOnes) {
    TemporaryFolder folder;
    Robot{folder.path};
    const fs::path stored = folder.path / "storage/assets", installed = folder.path / "install/assets";
    std::vector<std::string> damaged;
    for (const auto& file : fs::recursive_directory_iterator(stored / "AND_HD"))
        if (file.is_regular_file())
            damaged.push_back(fs::relative(file.path(), stored));
    for (const std::string& name : damaged)
        fs::resize_file(stored / name, fs::file_size(stored / name) / 2);
    fs::remove(stored / "AND_HD/MainMenuH/MainMenuH.json");
    std::ofstream(stored / "version.json") << "[1]";

    Robot robot(folder.path);
    expectPlayable(robot);
    for (const std::string& name : damaged)
        EXPECT_TRUE(contentOf(stored / name) == contentOf(installed / name)) << name;
}

TEST(DamagedFiles, OfTheRightSizeGiveWayWhenTheyAreRead) {
    TemporaryFolder folder;
    Robot{folder.path};
    for (const char* name : {"MainMenuH/MainMenuH.json", "en.json", "resource.json", "levels.json"}) {
        const fs::path file = folder.path / "storage/assets/AND_HD" / name;
        const std::string noise(fs::file_size(file), 'x');
        std::ofstream(file) << noise;
    }
    Robot robot(folder.path);
    expectPlayable(robot);
    EXPECT_EQ(robot.errors(), "");
}

TEST(DamagedFiles, WrongPricesGiveWayToThoseOfTheInstallation) {
    TemporaryFolder folder;
    Robot{folder.path};
    const fs::path file = folder.path / "storage/assets/AND_HD/default_configs/mobile_shop.json";
    std::string goods(ByteView(Base64Fast::decode(contentOf(file))).text());
    goods.replace(goods.find("29"), 2, "zz");
    std::ofstream(file) << Base64Fast::encode(goods);
    Robot robot(folder.path);
    const auto& shop = robot.system().getController<ShopController>()->stuffShopModel();
    const StuffItem bow = shop.getBoosterStuffItemVOByID(1);
    ASSERT_TRUE(bow);
    EXPECT_EQ(bow->price, 29);
}

TEST(DamagedFiles, ALayoutOfTheWrongShapeIsNotShown) {
    TemporaryFolder folder;
    Robot{folder.path};
    std::ofstream(folder.path / "storage/assets/AND_HD/MainMenuH/MainMenuH.json") << "[1]";
    Robot robot(folder.path);
    expectPlayable(robot);
}

// What a server offers beside the game's own assets, listed with its true digest and size.
static void publish(TestServer& server, const std::string& name, const std::string& content) {
    Json list = Json::parse(std::ifstream("build/content/server/mobile_version.json"));
    for (Json& file : list["content"]["AND_HD"])
        if (file["file"] == name)
            file.update({{"ver", sha1(content)}, {"size", content.size()}});
    list["version"] = sha1(content);
    server.answer("/version.json", {.body = toText(list)});
    server.answer("/AND_HD/" + name, {.body = content});
}

TEST(PublishedFiles, OfNoUseStopNoStartAndAreFetchedOnce) {
    const auto menu = [](const std::string& layout) {
        return std::string(ByteView(zipOf({{"MainMenuH/MainMenuH.json", layout}})).text());
    };
    const std::string layout = contentOf("build/content/install/assets/AND_HD/MainMenuH/MainMenuH.json");
    const std::string atlas = "<TextureAtlas/>",
                      picture = contentOf("build/content/install/assets/AND_HD/MainMenuH/MainMenuH.png");
    const std::vector<ZipEntry> bareMenu = {{"MainMenuH/MainMenuH.json", layout},
                                            {"MainMenuH/MainMenuH.xml", atlas},
                                            {"MainMenuH/MainMenuH.png", picture}};
    // Its packs, or its prices, were forgotten.
    Json map = Json::parse(contentOf("build/content/server/AND_HD/locations.json"));
    map["locations"].push_back({{"locId", 4}, {"from", 46}, {"to", 60}});
    std::vector<ZipEntry> configs;
    for (const auto& file : fs::directory_iterator("content/configs")) {
        Json config = Json::parse(contentOf(file));
        if (config.contains("shop_items"))
            config["shop_items"][0].erase("price");
        if (!config.contains("locations"))
            configs.push_back({"default_configs/" + file.path().filename().string(), toText(config)});
    }
    const std::pair<const char*, std::string> TABLE[] = {
        {"levels.json", "[]"},
        {"resource.json", R"({"Translate": []})"},
        {"en.json", "<html>Please log in</html>"},
        {"MainMenuH.zip", menu("{}")},
        {"MainMenuH.zip", std::string(ByteView(zipOf(bareMenu)).text())},
        {"MainMenuH.zip", std::string(ByteView(zipOf({{"MainMenuH/menu.json", R"({"a": 1})"}})).text())},
        {"MainMenuH.zip", "<html>No archive</html>"},
        {"locations.json", R"({"locations": []})"},
        {"locations.json", toText(map)},
        {"default_configs.zip", std::string(ByteView(zipOf(configs)).text())},
        {"sound/click.mp3", "<html>No sound</html>"},
    };
    TestServer server;
    Json config = Json::parse(std::ifstream("build/content/install/embedded/config.json"));
    config["version_url"] = server.address("/version.json");
    const RobotSetup setup{.hasBackstage = false, .launchParameters = {{"PRELOADER_CONFIG", toText(config)}}};
    const auto fetched = [&](const std::string& name) {
        return std::ranges::count(server.requests(), "/AND_HD/" + name, &TestRequest::path);
    };
    TemporaryFolder folder;
    for (const auto& [name, content] : TABLE) {
        SCOPED_TRACE(std::string(name) + " " + content.substr(0, 30));
        publish(server, name, content);
        const auto before = fetched(name);
        Robot robot(folder.path, setup);
        expectPlayable(robot);
        EXPECT_EQ(fetched(name), before + 1);
        EXPECT_NE(robot.errors(), "") << "it was refused";
    }
    for (bool isOnline : {true, false}) {
        const size_t before = server.requests().size();
        Robot robot(folder.path, isOnline ? setup : RobotSetup{.hasBackstage = false});
        expectPlayable(robot);
        EXPECT_EQ(server.requests().size(), before + isOnline) << "only the list";
    }
    publish(server, "en.json", R"({"support_email_title": "A new text"})");
    {
        std::vector<std::string> told;
        RobotSetup full = setup;
        full.alerts = &told;
        failRenames([](const std::string& to) {
            return to.ends_with("assets/AND_HD/en.json") || to.find("/offline/") != to.npos;
        });
        Robot robot(folder.path, full);
        robot.changeSave({{"coins", 1000}});
        robot.stage.wait(10);
        failRenames(nullptr);
        expectPlayable(robot);
        robot.machine.storage.pretendFreeSpace(0);
        EXPECT_FALSE(FileUtil::hasRoom(1));
        EXPECT_EQ(told, std::vector{robot.system().languageManager()->get("no_room_text")})
            << "neither the update nor the save nor anything else has room, and one sentence tells of all";
    }
    Robot robot(folder.path, setup);
    EXPECT_EQ(robot.system().languageManager()->get("support_email_title"), "A new text");
    EXPECT_EQ(robot.system().languageManager()->get("continue_btn"), "CONTINUE") << "it lacks this text";
}

TEST(WrongConfigurations, AreNeitherUsedNorKept) {
    const TestAnswer answers[] = {
        {.body = "{}"},
        {.body = R"({"lang_list": "en", "mobile_assets_dir_path": -1})"},
        {.body = "<html>Please log in</html>"},
        {.status = 503},
    };
    TemporaryFolder folder;
    for (const TestAnswer& answer : answers) {
        SCOPED_TRACE(answer.body);
        TestServer server;
        server.answer("/config", answer);
        Robot robot(folder.path,
                    {.hasBackstage = false, .launchParameters = {{"config_url", server.address("/config")}}});
        expectPlayable(robot);
        EXPECT_FALSE(server.requests().empty());
        EXPECT_FALSE(robot.machine.storage.exists("config.json"));
    }
}

TEST(Curtain, GoesUpWhateverHappensBehindIt) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    const auto isUp = [&] { return robot.isResting() && !robot.system().touchLock().isHeld(); };

    robot.screens().show(Lobby{});
    robot.screens().show(Start{});
    robot.until("the curtain is up without a change", isUp, 5);

    robot.press("BtnPlay");
    robot.stage.wait(0.3);
    robot.turn(1028, 768);
    robot.until("the curtain is up after a resize", isUp, 10);
    EXPECT_FALSE(robot.screens().shows<Start>());
}

TEST(DebugConsole, OpensAndClosesByItsDigits) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    for (bool isShown : {true, false}) {
        for (const char* digit : {"1", "9", "0", "9"})
            robot.stage->key({.typed = digit});
        robot.stage.wait(0.1);
        EXPECT_EQ(robot.stage->find("console") != nullptr, isShown);
        if (isShown)
            robot.look("console");
    }
}
