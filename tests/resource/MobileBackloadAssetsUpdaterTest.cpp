/*
 * Runs whole game sessions against a local asset server to check how the content that did not come
 * with the game is fetched later. The fixture starts a game with the "old" assets, then listens to
 * the updater, which reports finished loads and finally the complete content. Tests set the
 * network, trigger the updater through mapUpdated() or initializeAndStart(), and let time pass
 * with game->load(). What is stored under root outlives a GameStart, so a second one on the same
 * folder acts as a restart.
 */
#include "resource/MobileBackloadAssetsUpdater.h"

#include "AssetServer.h"
#include "resource/AssetTrial.h"
#include "tools/KillEverywhere.h"

// The game came with two packs; the server has a third one, and new locations.
struct Backload : testing::Test {
    // The list in /full.json has to name the same contents that are served under /AND_HD/, so both
    // are made from one map. The listeners come after the game has run and collect what the tests
    // compare.
    Backload() {
        AssetServer::install(root.path, "old", true);
        assets.publish("old");
        auto full = AssetServer::files("old");
        full["Map.zip"] = ByteView(zipOf({{"Map/Map.json", "{}"}})).text();
        full["locations.json"] = R"({"locations": 5})";
        assets.server.answer("/full.json", {.body = AssetServer::version("full", full)});
        for (auto& [name, content] : full)
            assets.server.answer("/AND_HD/" + name, {.body = content});

        game.emplace(root.path, &assets, "/full.json");
        game->run();
        listeners.push_back(
            updater().on(MobileBackloadAssetsUpdater::LOADING_COMPLETE,
                         [this](const auto& count) { loaded.push_back(count.loadedAssets); }));
        // The value 5 comes only from the server's locations.json, so locations stays 0 until the
        // complete content has been announced.
        listeners.push_back(updater().on(MobileBackloadAssetsUpdater::CONTENT_COMPLETE,
                                         [this](const Json& all) { locations = all.value("locations", 0); }));
    }

    static MobileBackloadAssetsUpdater& updater() { return MobileBackloadAssetsUpdater::getInstance(); }
    static bool isBaseContentUsed() { return MobileBackloadAssetsUpdater::isBaseContentUsed(); }
    void setNetwork(NetworkType type) { game->machine.network.pretend(type); }

    TemporaryFolder root;
    AssetServer assets;
    std::optional<GameStart> game;
    std::vector<Listener> listeners;
    std::vector<int> loaded;
    int locations = 0;
};

TEST_F(Backload, ComesOverWifiAfterTheFirstLevel) {
    EXPECT_TRUE(isBaseContentUsed());
    // Wifi alone starts nothing in these ten seconds; it takes mapUpdated().
    game->load(10);
    EXPECT_FALSE(updater().loadingStarted());
    updater().mapUpdated();
    game->load();
    EXPECT_EQ(updater().loadingCountTotal(), 1);
    EXPECT_EQ(loaded, (std::vector<int>{1, 1}));
    EXPECT_EQ(locations, 5);
    EXPECT_FALSE(isBaseContentUsed());
    // The running game is ended before another one opens the same folder. The next start has no
    // server, so the map must come from storage.
    game.reset();
    EXPECT_EQ(GameStart(root.path).run().age(), "old");
    EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD/Map/Map.json"));
}

TEST_F(Backload, WaitsForWifiUnlessThePlayerAsks) {
    setNetwork(NetworkType::MOBILE);
    updater().mapUpdated();
    game->load(10);
    EXPECT_FALSE(updater().loadingStarted());
    // The argument true stands for the player's wish and lets the load go over mobile data, which
    // mapUpdated() did not.
    updater().initializeAndStart(true);
    game->load();
    EXPECT_EQ(locations, 5);
}

TEST_F(Backload, StopsAfterTheFileUnderWayWhenThePlayerSaysSoWithoutWifi) {
    // Stopping from within the completion event lets the first file count, so loaded is {1}, and
    // keeps the second from following.
    listeners.push_back(
        updater().on(MobileBackloadAssetsUpdater::LOADING_COMPLETE, [] { updater().stopLoading(); }));
    setNetwork(NetworkType::MOBILE);
    updater().initializeAndStart(true);
    game->load(11);
    EXPECT_EQ(loaded, std::vector<int>{1});
    EXPECT_FALSE(updater().loadingStarted());
    // No new call to the updater is made: the return of wifi is enough to go on within six
    // seconds.
    setNetwork(NetworkType::WIFI);
    game->load(6);
    EXPECT_EQ(locations, 5);
}

TEST_F(Backload, WaitsAgainWhenWifiGivesWayToMobileData) {
    // The network changes at the moment the first file is done, so the next one must not begin
    // although wifi was there at the start.
    listeners.push_back(updater().on(MobileBackloadAssetsUpdater::LOADING_COMPLETE,
                                     [this](const auto&) { setNetwork(NetworkType::MOBILE); }));
    updater().mapUpdated();
    game->load(20);
    EXPECT_EQ(loaded, std::vector<int>{1});
    // The listener would otherwise switch back to mobile data after the next file and stop the
    // load again.
    listeners.pop_back();
    setNetwork(NetworkType::WIFI);
    game->load(6);
    EXPECT_EQ(locations, 5);
}

TEST_F(Backload, GoesOnWhenTheNetworkIsBack) {
    // The answer promises nine bytes and sends three, so the archive can never arrive whole.
    assets.server.answer("/AND_HD/Map.zip", [](const TestRequest&) {
        return TestAnswer{.body = "cut", .headers = {{"Content-Length", "9"}}};
    });
    setNetwork(NetworkType::NONE);
    updater().mapUpdated();
    game->load(6);
    EXPECT_FALSE(updater().loadingStarted());
    setNetwork(NetworkType::WIFI);
    game->load(6);
    EXPECT_TRUE(updater().loadingStarted());
    EXPECT_TRUE(isBaseContentUsed()) << "what the server has broken is not fetched for ever";
    // The bound catches a loop of endless retries, while leaving room for the requests of the game
    // start and some repeated tries.
    EXPECT_LT(assets.server.requests().size(), 30u);
}

TEST_F(Backload, IsCompleteOrNotThereWheneverTheGameIsKilled) {
    const auto hasMap = [&] {
        return std::filesystem::exists(root.path / "storage/assets/AND_HD/Map/Map.json");
    };
    // One session from start to finished load. It is true only if the map is on the disk and the
    // updater also counts the full content as in use.
    auto play = [&] {
        GameStart start(root.path, &assets, "/full.json");
        start.run();
        updater().mapUpdated();
        start.load();
        return hasMap() && !isBaseContentUsed();
    };
    // The fixture's own game must not work on the folder while other sessions are killed in it.
    game.reset();
    killEverywhere(root.path, play, [&](int names) {
        SCOPED_TRACE(names);
        // This is read before the restart, as the start itself may change the folder.
        const bool hadMap = hasMap();
        EXPECT_EQ(GameStart(root.path, &assets, "/full.json").run().age(), "old");
        // This fails only if the map was there before the restart and is gone after it; a map that
        // was never there is fine.
        EXPECT_TRUE(hasMap() || !hadMap) << "what the player has seen is never taken away";
        EXPECT_TRUE(play());
    });
}

TEST_F(Backload, SaysWhenItGivesUpAndCanBeStartedAgain) {
    bool hasFailed = false;
    listeners.push_back(updater().on(MobileBackloadAssetsUpdater::LOADING_FAILED, [&] { hasFailed = true; }));
    assets.server.answer("/AND_HD/locations.json", {.status = 503});
    updater().mapUpdated();
    // After five seconds the updater is still between tries, and after fifteen in all it must have
    // given up.
    game->load(5);
    EXPECT_FALSE(hasFailed) << "it pauses between its tries";
    game->load(10);
    EXPECT_TRUE(hasFailed);
    EXPECT_FALSE(updater().loadingStarted());

    // The server is mended first, then the player's start must work although the load before it
    // ended in failure.
    assets.server.answer("/AND_HD/locations.json", {.body = R"({"locations": 5})"});
    updater().initializeAndStart(true);
    game->load();
    EXPECT_EQ(locations, 5);
}

TEST_F(Backload, RefusesWhatTheGameCannotUseAndFetchesItOnce) {
    // The reader's text is a complaint and an empty one means approval, so locations.json arrives
    // intact but is refused for its content.
    AssetTrial::setReader([](const std::string&, const std::string& name, const Json&, const auto&) {
        return name == "locations" ? "there are none" : "";
    });
    const auto fetched = [this] {
        return std::ranges::count(assets.server.requests(), "/AND_HD/locations.json", &TestRequest::path);
    };
    // The count stays at 1 in the second round too, so the refusal is remembered and the same file
    // is not downloaded again.
    for (int tries = 0; tries < 2; ++tries) {
        updater().initializeAndStart(true);
        game->load(15);
        EXPECT_FALSE(updater().loadingStarted());
        EXPECT_TRUE(isBaseContentUsed());
        EXPECT_EQ(fetched(), 1);
    }
    game.reset();
    EXPECT_EQ(GameStart(root.path).run().age(), "old");
}

TEST_F(Backload, AsksAgainForAListThatCannotBeRead) {
    auto full = AssetServer::files("old");
    full["locations.json"] = R"({"locations": 5})";
    assets.server.answer("/full.json", {.body = "<html>"});
    updater().mapUpdated();
    // The short time lets the unreadable list arrive before the server gets a proper one; the
    // updater then has to ask again by itself.
    game->load(0.2);
    EXPECT_TRUE(isBaseContentUsed());
    assets.server.answer("/full.json", {.body = AssetServer::version("full", full)});
    game->load(6);
    EXPECT_FALSE(isBaseContentUsed());
}

TEST_F(Backload, GivesUpWhereAllIsThereButThePhoneIsFull) {
    bool hasFailed = false;
    listeners.push_back(updater().on(MobileBackloadAssetsUpdater::LOADING_FAILED, [&] { hasFailed = true; }));
    // This list names only files that the game already has, so there is nothing to download and
    // the failure comes from the full disk alone.
    assets.server.answer("/full.json", {.body = AssetServer::version("full", AssetServer::files("old"))});
    game->machine.storage.pretendFreeSpace(0);
    updater().mapUpdated();
    game->load(30);
    EXPECT_TRUE(hasFailed);
}

TEST_F(Backload, TellsOnceThatThePhoneIsFullAndThenWaitsForThePlayer) {
    int told = 0;
    FileUtil::setFullDiskTeller([&] { ++told; });
    // Two different values make sure that a changed amount of free space does not count as a new
    // reason to tell the player.
    for (uint64_t space : {20, 10}) { // a phone's free space never stays the same
        game->machine.storage.pretendFreeSpace(space);
        updater().mapUpdated();
        game->load(10);
    }
    EXPECT_EQ(told, 1);
    // Without a pretended value the disk has room again, and the player's start takes up the load.
    game->machine.storage.pretendFreeSpace(std::nullopt);
    updater().initializeAndStart(true);
    game->load();
    EXPECT_EQ(locations, 5);
}

// The settings and the list of the assets are two files, and either can be lost.
TEST_F(Backload, IsNeitherRepeatedNorUndoneWhenAFileIsLost) {
    const std::filesystem::path storage = root.path / "storage", store = storage / "store";
    // The mishaps follow each other in the same folder without being undone, so each start has to
    // cope with what the one before left behind.
    const std::pair<const char*, std::function<void()>> mishaps[] = {
        {"settings that are damaged, so that the older ones are taken",
         [&] { std::ofstream(store / "loadingInfo.json") << "?"; }},
        {"lost settings", [&] { std::filesystem::remove_all(store); }},
        {"a lost list", [&] { std::filesystem::remove(storage / "assets/version.json"); }},
    };
    // The first round has only what came with the game, and the second also has the later content.
    // No mishap may turn one state into the other.
    for (bool hasRest : {false, true}) {
        if (hasRest) {
            // The fixture's game was ended in the first round, so the second needs a new one to
            // fetch the rest.
            game.emplace(root.path, &assets, "/full.json").run();
            updater().mapUpdated();
            game->load();
        }
        game.reset();
        for (auto& [what, happen] : mishaps) {
            happen();
            GameStart start(root.path, &assets, "/full.json");
            start.run();
            EXPECT_EQ(isBaseContentUsed(), !hasRest) << what;
            EXPECT_EQ(std::filesystem::exists(storage / "assets/AND_HD/Map"), hasRest) << what;
        }
    }
}

TEST_F(Backload, OutlastsAnUpdateOfTheGame) {
    updater().mapUpdated();
    game->load();
    game.reset();
    // An update replaces the install folder and leaves the storage alone. The start has no server,
    // so a map that was lost here could not be fetched again.
    std::filesystem::remove_all(root.path / "install");
    AssetServer::install(root.path, "newer", true);
    GameStart start(root.path);
    EXPECT_EQ(start.run().age(), "newer");
    EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD/Map/Map.json"));
    EXPECT_FALSE(isBaseContentUsed());
}

TEST_F(Backload, BringsBackALaterLandThatIsDamagedWhileTheGameRuns) {
    updater().mapUpdated();
    game->load();
    const std::string land = "assets/AND_HD/Map/", file = land + "Map.json";
    // A new AssetManagerExt for each visit reads the file anew instead of returning an object that
    // is already loaded. The result is false if Map.json could not be read.
    const auto visit = [&] {
        AssetManagerExt map("Map");
        map.enqueue(land);
        map.load();
        game->load(1.5);
        return map.getObject("Map") != nullptr;
    };
    game->machine.storage.write(file, "?");
    EXPECT_FALSE(visit());
    setNetwork(NetworkType::NONE);
    InternetChecker::checkInternetConnection();
    // Without a network nothing can be fetched, and the call says so by returning false.
    EXPECT_FALSE(updater().fetchDamaged());
    setNetwork(NetworkType::MOBILE);
    InternetChecker::checkInternetConnection();
    // Mobile data is enough here, unlike for the first load, which waits for wifi or the player's
    // wish.
    EXPECT_TRUE(updater().fetchDamaged()) << "the player waits for it";
    game->load(1);
    EXPECT_TRUE(visit());

    // A new version would not fit to what is shown.
    game->machine.storage.write(file, "?");
    // The visit comes before fetchDamaged() because it is what meets the damaged file.
    EXPECT_FALSE(visit());
    assets.server.answer("/full.json", {.body = AssetServer::version("newer", AssetServer::files("new"))});
    updater().fetchDamaged();
    game->load(1);
    // The list now belongs to another version, so the running game has to keep the age it started
    // with.
    EXPECT_EQ(game->age(), "old");
}
