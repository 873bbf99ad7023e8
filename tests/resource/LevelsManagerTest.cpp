/*
 * Checks how LevelsManager picks its list of levels: from the configured address, or from the
 * "Levels" pack if that is loaded. The fixture's load() puts an address into AppConfig, runs a
 * fresh LevelsManager to its end and reports the first id. Real requests go to a TestServer, while
 * timeouts are reached by moving the fixture's clock.
 */
#include "resource/LevelsManager.h"

#include "TestResource.h"
#include "platform/basics/Codec.h"
#include "tools/TestServer.h"

struct Levels : testing::Test, TestResource {
    Levels() {
        systemManager.addManager(std::make_shared<ResourceManager>());
        systemManager.initialize();
    }

    // The id of the first level found; 0 without levels.
    int load(const std::string& url) {
        // The address has to be in AppConfig before the manager is initialized and asked to load.
        AppConfig::initialize({{"levels_url", url}}, Json::object());
        LevelsManager levels;
        levels.initialize(systemManager);
        progress = 0;
        int completed = 0;
        levels.loadLevels([&] { completed++; }, [this](double ratio) { progress = ratio; });
        settle();
        // Completion must come exactly once, also when the download fails or the address is empty.
        EXPECT_EQ(completed, 1) << url;
        return levels.levels() ? (*levels.levels())[0]["id"].get<int>() : 0;
    }

    SystemManager systemManager{clock};
    double progress = 0;
};

TEST_F(Levels, AreDownloadedInAnyForm) {
    const std::string text = R"([{"id": 7}])";
    TestServer server;
    server.answer("/plain", {.body = text});
    server.answer("/hidden", {.body = "{begin}" + Base64Fast::encode(text)});
    server.answer("/packed", {.body = std::string(ByteView(packLzma(text, LzmaForm::LZMA)).text())});
    server.answer("/page", {.body = "<html>Log in to the hotel's network</html>"});
    for (const char* path : {"/plain", "/hidden", "/packed"}) {
        EXPECT_EQ(load(server.address(path)), 7) << path;
        EXPECT_EQ(progress, 1);
    }
    // From here on no list can be had, and load() turns the null levels() into 0.
    EXPECT_EQ(load(server.address("/page")), 0);
    EXPECT_EQ(load(server.address("/missing")), 0);
    EXPECT_EQ(load(TestServer::closedAddress()), 0);
    EXPECT_EQ(load(""), 0);
}

TEST_F(Levels, OfThePackNeedNoServer) {
    store("Levels/levels.json", R"([{"id": 3}])");
    Pack pack = systemManager.resourceManager()->getAssetManagerByPackName("Levels");
    pack->load();
    settle();
    // The server gets no answer for /levels, and the empty request list proves that it was not
    // even asked.
    TestServer server;
    EXPECT_EQ(load(server.address("/levels")), 3);
    EXPECT_TRUE(server.requests().empty());
}

TEST_F(Levels, OfThePackServeWhenADownloadThatNobodyWaitsForIsSlow) {
    store("Levels/levels.json", R"([{"id": 3}])");
    Pack pack = systemManager.resourceManager()->getAssetManagerByPackName("Levels");
    pack->load();
    settle();
    TestServer server;
    AppConfig::initialize({{"levels_url", server.rude("", false)}}, Json::object());
    LevelsManager levels;
    levels.initialize(systemManager);
    levels.loadLevels(nullptr);
    EXPECT_EQ(machine.http.running(), 1);
    // Only the clock moves, just past the limit, so the pack's levels must be in place without the
    // request having been answered.
    clock.advance(LevelsManager::MOBILE_LOAD_TIMEOUT + 0.1);
    EXPECT_TRUE(logged.has("cancel loading remote levels"));
    EXPECT_FALSE(InternetChecker::isInternetAvailable());
    EXPECT_EQ((*levels.levels())[0]["id"], 3);
}
