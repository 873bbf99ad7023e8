/*
 * Starts a game again and again over one temporary folder and checks that each start shows assets
 * of a single age, whatever the server or the disk did. Every start builds a new GameStart and
 * throws it away, so only the folder and the server carry anything over to the next. The age tells
 * what the game shows, the number of requests what it fetched, and files in the storage folder
 * what was kept or cleaned away. The last tests break a start off at one point after another.
 */
#include "AssetServer.h"

#include "resource/AssetsUpdater.h"
#include "tools/KillEverywhere.h"

struct Update : testing::Test {
    // The installed game is always of the age "old" at first, and nothing has been started yet.
    Update() { AssetServer::install(root.path, "old"); }
    // The game lives until the end of this expression, so it is gone before the next start opens
    // the same folder.
    std::string start(bool online = true) {
        return GameStart(root.path, online ? &assets : nullptr).run().age();
    }

    TemporaryFolder root;
    AssetServer assets;
};

TEST_F(Update, BringsTheNewAndTakesAwayTheOld) {
    EXPECT_EQ(start(false), "old") << "no server is needed";
    assets.publish("old");
    EXPECT_EQ(start(), "old");
    // The one request is for the version file: the hashes in it match what was installed.
    size_t requests = assets.server.requests().size();
    EXPECT_EQ(requests, 1u) << "nothing is fetched that is there already";

    assets.publish("new");
    EXPECT_EQ(start(), "new");
    requests = assets.server.requests().size();
    EXPECT_EQ(start(), "new");
    EXPECT_EQ(assets.server.requests().size(), requests + 1);
    EXPECT_EQ(start(false), "new");

    // A pack that is no longer listed goes with its folder.
    auto fewer = AssetServer::files("new");
    // The game doesn't load the Map pack at its start, so the test looks for its folder on the
    // disk.
    fewer["Map.zip"] = ByteView(zipOf({{"Map/Map.json", "{}"}})).text();
    assets.publish("more", fewer);
    start();
    EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD/Map/Map.json"));
    fewer.erase("Map.zip");
    assets.publish("fewer", fewer);
    start();
    EXPECT_FALSE(std::filesystem::exists(root.path / "storage/assets/AND_HD/Map"));
}

TEST_F(Update, ComesWithAnUpdatedGame) {
    EXPECT_EQ(start(false), "old");
    // Only the installed part is replaced, as by an update of the game; the storage folder stays.
    std::filesystem::remove_all(root.path / "install");
    AssetServer::install(root.path, "newer");
    EXPECT_EQ(start(false), "newer");

    // Whoever has fetched the newest assets already keeps them, and fetches nothing twice.
    assets.publish("newest");
    EXPECT_EQ(start(), "newest");
    const size_t requests = assets.server.requests().size();
    std::filesystem::remove_all(root.path / "install");
    AssetServer::install(root.path, "newer", true); // as built before, under another label
    // Only the label changes. The versions of the files are still those of "newer", so this
    // package brings nothing that wasn't known before, and the newest assets stay.
    auto relabelled = Json::parse(std::ifstream(root.path / "install/assets/version.json"));
    relabelled["version"] = "newer still";
    std::ofstream(root.path / "install/assets/version.json") << relabelled;
    EXPECT_EQ(start(false), "newest");
    EXPECT_EQ(start(), "newest");
    EXPECT_EQ(assets.server.requests().size(), requests + 1) << "the list";

    // A package with one new file brings that alone.
    const std::string news = R"({"age": "new"})";
    std::ofstream(root.path / "install/assets/AND_HD/items.json") << news;
    // The one entry with a version that the last package didn't have. It is taken over, while the
    // fetched packs keep their age.
    relabelled["content"]["AND_HD"].push_back({{"file", "items.json"}, {"ver", sha1(news)}});
    relabelled["version"] = "the newest";
    std::ofstream(root.path / "install/assets/version.json") << relabelled;
    EXPECT_EQ(start(false), "newest");
    EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD/items.json"));
}

TEST_F(Update, WaitsForTheNextStartWhereSomethingIsWrong) {
    auto files = AssetServer::files("new");
    // Each mishap replaces one answer of a server that is otherwise whole.
    const std::pair<const char*, std::function<void()>> mishaps[] = {
        {"a file that the server lacks",
         [&] { assets.server.answer("/AND_HD/Popups.zip", TestAnswer{.status = 404}); }},
        {"a login page of a hotel", [&] { assets.server.answer("/AND_HD/Popups.zip", {.body = "<html>"}); }},
        {"a broken archive",
         [&] {
             // As long as the real archive, so its size gives nothing away and only its content is
             // wrong.
             assets.server.answer("/AND_HD/Popups.zip",
                                  {.body = std::string(files["Popups.zip"].size(), '?')});
         }},
        {"a version file that is none",
         [&] { assets.server.answer("/version.json", {.body = R"({"content": [1]})"}); }},
        {"a version file that leaves its folder",
         [&] {
             assets.server.answer(
                 "/version.json",
                 {.body = R"({"version": 1, "content": {"AND_HD": [{"file": "../../x.json"}]}})"});
         }},
    };
    // The folder isn't reset between the mishaps, so what one of them left behind must not harm
    // the next.
    for (auto& [what, happen] : mishaps) {
        assets.publish("new");
        happen();
        // Here it matters only that nothing is written outside. Seen from storage/assets/AND_HD,
        // the name ../../x.json would be storage/x.json.
        if (std::string_view(what).find("leaves") == std::string_view::npos)
            EXPECT_EQ(start(), "old") << what;
        else
            start();
        EXPECT_FALSE(std::filesystem::exists(root.path / "storage/x.json"));
    }
    assets.publish("new");
    EXPECT_EQ(start(), "new");
}

TEST_F(Update, ThatIsWithdrawnLeavesNothing) {
    EXPECT_EQ(start(false), "old");
    assets.publish("new");
    // The other files can be fetched, so an unfinished update lies in the folder after this start.
    assets.server.answer("/AND_HD/en.json", TestAnswer{.status = 404});
    EXPECT_EQ(start(), "old");
    // The list now names the files that the game has already, so the unfinished update is of no
    // use and its folder must go.
    assets.publish("another label", AssetServer::files("old"));
    EXPECT_EQ(start(), "old");
    EXPECT_FALSE(std::filesystem::exists(root.path / "storage/update"));
}

TEST_F(Update, GoesOnAfterAStartWithoutANetwork) {
    assets.publish("new");
    assets.server.answer("/AND_HD/en.json", TestAnswer{.status = 404});
    EXPECT_EQ(start(), "old");
    // A start offline must not throw away what the first one fetched; the count below would show
    // it.
    EXPECT_EQ(start(false), "old");
    assets.publish("new");
    const size_t requests = assets.server.requests().size();
    EXPECT_EQ(start(), "new");
    EXPECT_EQ(assets.server.requests().size(), requests + 2) << "the version file, and what was missing";
}

TEST_F(Update, ThatListsNothingIsNone) {
    EXPECT_EQ(start(false), "old");
    // No files for this platform in three ways: no entry, an empty one, and one for another
    // platform only. None may be taken to mean that all files are to be removed.
    for (const char* content : {"{}", R"({"AND_HD": []})", R"({"IOS_HD": [{"file": "en.json"}]})"}) {
        assets.server.answer("/version.json",
                             {.body = std::string(R"({"version": 3, "content": )") + content + "}"});
        EXPECT_EQ(start(), "old") << content;
    }
    EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD/Popups"));
}

TEST_F(Update, WithoutWhatTheGameCameWithTakesNothingAway) {
    auto files = AssetServer::files("new");
    files["Map.zip"] = ByteView(zipOf({{"Map/Map.json", "{}"}})).text();
    assets.publish("new", files);
    EXPECT_EQ(start(), "new");
    // Two of these came with the game, so a list without them can't be complete. Then even Map
    // stays, which a complete list would have removed by leaving it out.
    for (const char* name : {"Map.zip", "resource.json", "Popups.zip"})
        files.erase(name);
    files["items.json"] = "{}";
    assets.publish("cut", files);
    // Started more than once, as the cleaning could also come late, at a start after the one that
    // fetched the list.
    for (bool online : {true, true, false}) {
        EXPECT_EQ(start(online), "new");
        for (const char* name : {"Map/Map.json", "resource.json", "items.json"})
            EXPECT_TRUE(std::filesystem::exists(root.path / "storage/assets/AND_HD" / name)) << name;
    }
}

TEST_F(Update, ThatWasNotUnpackedIsNotDownloadedAgain) {
    assets.publish("new");
    {
        // This game is set up but not run, so that the updater can be used by itself. The block
        // ends its life before the next start.
        GameStart game(root.path, &assets);
        AssetsUpdater updater;
        // The files are fetched but not unpacked, so the version in use is still the old one.
        updater.isUnzipOnLoad = false;
        Json label;
        updater.updateAssets(URLConfig::versionURL(), [&](const auto& record) { label = *record->version; });
        game.load(1);
        EXPECT_EQ(label, "old");
    }
    const size_t requests = assets.server.requests().size();
    EXPECT_EQ(start(), "new");
    EXPECT_EQ(assets.server.requests().size(), requests + 1) << "only the version file";
}

TEST_F(Update, WhoseFileNeverComesHoldsOnlyOneStartForLong) {
    EXPECT_EQ(start(false), "old");
    assets.publish("new");
    assets.server.answer("/AND_HD/en.json", TestAnswer{.status = 503});
    const auto asked = [this] {
        return std::ranges::count(assets.server.requests(), "/AND_HD/en.json", &TestRequest::path);
    };
    // The first start asks three times for the file, and each later one only once: 3, 4 and 5
    // requests in all.
    for (const int requests : {3, 4, 5}) {
        EXPECT_EQ(start(), "old");
        EXPECT_EQ(asked(), requests);
    }
    assets.publish("new");
    EXPECT_EQ(start(), "new");
}

TEST_F(Update, NeedsRoom) {
    assets.publish("new");
    for (bool online : {false, true}) {
        GameStart full(root.path, online ? &assets : nullptr);
        // The machine belongs to this start, so the space is cut after it is built and before it
        // runs. The start after the loop has room again.
        full.machine.storage.pretendFreeSpace(100);
        int alerts = 0, told = 0;
        full.machine.phone.setAlerts([&](const Alert&) { return alerts++; });
        FileUtil::setFullDiskTeller([&] { ++told; });
        EXPECT_EQ(full.run().age(), "old");
        // Offline nothing is fetched and nobody is told; online it is told exactly once.
        EXPECT_EQ(told, online);
        EXPECT_EQ(alerts, 0) << "the game says it in the player's language";
    }
    EXPECT_EQ(start(), "new");
}

TEST_F(Update, OfTheGameNeedsNoRoom) {
    EXPECT_EQ(start(false), "old");
    std::filesystem::remove_all(root.path / "install");
    AssetServer::install(root.path, "newer");
    {
        GameStart full(root.path);
        // Almost no room is left, yet the assets of the new package must come into use at once.
        full.machine.storage.pretendFreeSpace(100);
        EXPECT_EQ(full.run().age(), "newer");
    }
    EXPECT_EQ(start(false), "newer");
    assets.publish("newest");
    EXPECT_EQ(start(), "newest");
}

// Whichever file can't be moved, the game has all of the old assets or all of the new ones.
TEST_F(Update, ThatCantBePutInPlaceLeavesWhatWasThere) {
    auto files = AssetServer::files("old"), newFiles = AssetServer::files("new");
    // Map exists only in the old assets and Sky only in the new, so their folders show whether
    // taking away and adding went together with the rest.
    files["Map.zip"] = ByteView(zipOf({{"Map/Map.json", "{}"}})).text();
    newFiles["Sky.zip"] = ByteView(zipOf({{"Sky/Sky.json", "{}"}})).text();
    assets.publish("old", files);
    EXPECT_EQ(start(), "old");
    assets.publish("new", newFiles);
    TemporaryFolder before;
    // Clears the target first, since copying alone would leave files of the round before.
    const auto copy = [](const auto& from, const auto& to) {
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    };
    copy(root.path, before.path);
    int failures = 0;
    bool hasFailed = true;
    // Lets the first rename fail, then in a new round the second, and so on, from the same state
    // each time. It ends with the first round that has fewer renames than the number to fail.
    for (int renames = 0; hasFailed; ++renames) {
        SCOPED_TRACE(renames);
        copy(before.path, root.path);
        hasFailed = false;
        // Counts down and fails exactly one rename: with 2 it lets two pass, fails the third, and
        // goes on below zero without failing again.
        failRenames([&hasFailed, left = renames](const std::string&) mutable {
            return left-- == 0 && (hasFailed = true);
        });
        const std::string age = start();
        // The following starts must be able to rename, as they show that the game recovers.
        failRenames(nullptr);
        EXPECT_THAT(age, testing::AnyOf("old", "new"));
        for (const auto& [pack, itsAge] : {std::pair{"Map", "old"}, {"Sky", "new"}})
            EXPECT_EQ(std::filesystem::exists(root.path / "storage/assets/AND_HD" / pack), age == itsAge);
        failures += age == "old";
        // Offline, the age must stay what it was; the next start with the server must finish the
        // update.
        EXPECT_EQ(start(false), age);
        EXPECT_EQ(start(), "new");
    }
    // Makes sure that the failures really hit the update: if no rename were reached, the loop
    // would end at once and prove nothing.
    EXPECT_GT(failures, 10);
}

TEST_F(Update, IsCompleteOrNotThereWheneverTheGameIsKilled) {
    // Breaks off a start at one point after another. After each, a start without a server must
    // show one whole age out of the list, and a start with the given server must reach the last
    // one.
    auto kill = [this](const AssetServer* server, const std::vector<std::string>& ages) {
        killEverywhere(
            root.path, [&] { GameStart(root.path, server).run(); },
            [&](int names) {
                SCOPED_TRACE(names);
                EXPECT_THAT(ages, testing::Contains(start(false)));
                EXPECT_EQ(GameStart(root.path, server).run().age(), ages.back());
            });
    };
    kill(nullptr, {"old"}); // while it copies what came with the game
    EXPECT_EQ(start(false), "old");
    assets.publish("new");
    kill(&assets, {"old", "new"});
    EXPECT_EQ(start(), "new");

    // An update of the game itself.
    std::filesystem::remove_all(root.path / "install");
    AssetServer::install(root.path, "newer");
    // Even after a break the old age isn't allowed, because the newer package is already in place
    // and needs no server.
    kill(nullptr, {"newer"});
}
