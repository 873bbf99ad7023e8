/*
 * Sets up answers on an HTTP server inside the test, lets the version check or the pack loader run
 * against it, and looks at what their callbacks leave behind. A test fills in the answers first,
 * then calls check or a loader, and load gives the work half a second before the expectations are
 * read. The fixture carries the urls of the missing files from a check to the expectations. Tests
 * of the pending assets and of the path helpers need no answers and parse their records straight
 * from text.
 */
#include "TestResource.h"
#include "resource/PendingAssets.h"
#include "resource/ResourceJSONLoader.h"
#include "resource/VersionLoader.h"
#include "tools/TestServer.h"

struct Versions : testing::Test, TestResource {
    // An empty result means that the loader handed over no record or did not call back at all. The
    // urls are emptied first, so a failed check cannot leave those of the one before.
    std::optional<VersionRecord> check() {
        std::optional<VersionRecord> found;
        VersionLoader loader;
        urls.clear();
        loader.checkUpdates(server.address("/version.json"), [&](auto record, const auto& missing) {
            found = std::move(record);
            for (const VersionLoader::Missing& file : missing)
                urls.push_back(file.url());
        });
        load(0.5);
        return found;
    }

    // value() throws when read gives no record, so a mistyped text ends the test here.
    static VersionRecord record(const char* text) {
        std::string problem;
        return VersionRecord::read(Json::parse(text), "version.json", problem).value();
    }

    TestServer server;
    std::vector<std::string> urls; // of what the last check found missing
};

TEST_F(Versions, OfSeveralFilesAreJoinedAndTheFirstWins) {
    server.answer("/version.json", {.body = R"({"version": 3, "versionList":
        [{"file": "v2/list.json", "ver": "x"}, {"file": "v1/list.json", "ver": "y"}]})"});
    server.answer("/v2/list.json",
                  {.body = R"({"content": {"AND_HD": [{"file": "en.json", "ver": "new"}]}})"});
    server.answer("/v1/list.json", {.body = R"({"content": {
        "AND_HD": [{"file": "en.json", "ver": "old"}], "AND_SD": [{"file": "small.zip", "ver": "s"}],
        "shared": [{"file": "sound/click.mp3"}]}})"});
    const auto joined = check();
    // Both lists name en.json, and ver=new of the first one stays. The AND_SD file is not reported
    // as missing, and click.mp3, listed without a ver, gets a bare ?ver.
    EXPECT_THAT(urls, testing::ElementsAre("v2/AND_HD/en.json?ver=new", "v1/shared/sound/click.mp3?ver"));
    EXPECT_THAT(joined.value().defaultResourceJSON.at("shared").at("sound"),
                testing::ElementsAre("shared/sound/click.mp3"));
    EXPECT_EQ(AppConfig::loadType(), "UPDATE");

    server.answer("/v1/list.json", TestAnswer{.status = 404});
    EXPECT_FALSE(check()) << "half a list would take the other half of the assets away";
}

TEST_F(Versions, WithoutALabelAreFetchedFiveTimesAndThenKeepTheStoredOne) {
    machine.storage.write("assets/version.json", R"({"version": "stored", "content": {}})");
    server.answer("/version.json", {.body = R"({"content": {}})"});
    EXPECT_EQ(*check().value().version, "stored");
    // One try and four repetitions, since content without a version does not count as an answer.
    EXPECT_EQ(server.requests().size(), 5u);
}

TEST_F(Versions, ThatTakeTooLongGiveWayToTheStoredOne) {
    machine.storage.write("assets/version.json", R"({"version": "stored", "content": {}})");
    // These are more lists than the loop below can fetch: 21 seconds in steps of 0.25 make 84
    // steps for 100 entries. So only the time limit can end the check.
    const std::vector<Json> lists(100, {{"file", "v1/list.json"}, {"ver", "x"}});
    server.answer("/version.json", {.body = toText({{"version", 3}, {"versionList", lists}})});
    server.answer("/v1/list.json", {.body = R"({"content": {}})"});
    std::vector<std::string> answers;
    VersionLoader loader;
    loader.checkUpdates(server.address("/version.json"),
                        [&](auto record, const auto&) { answers.push_back(*record.value().version); });
    // The server is never silent, but a step brings one list at most.
    for (double seconds = 0; seconds < 21; seconds += 0.25) {
        machine.http.wait(0.1);
        clock.advance(0.25);
    }
    EXPECT_THAT(answers, testing::ElementsAre("stored"));
    EXPECT_TRUE(logged.has("takes too long"));
}

TEST_F(Versions, ThatChangeDuringAnUpdateDiscardOnlyWhatIsOutOfDate) {
    PendingAssets pending("update/");
    pending.expect(record(R"({"content": {"AND_HD": [{"file": "Map.zip", "ver": "1"},
        {"file": "en.json", "ver": "1"}, {"file": "de.json", "ver": "1"}]}})"));
    // Map.zip itself is not written. Its unpacked Map/Map.json is what hasArrived takes as proof
    // of the zip.
    for (const char* file : {"AND_HD/Map/Map.json", "AND_HD/en.json", "AND_HD/de.json"})
        machine.storage.write(pending.path(file), "{}");
    ASSERT_TRUE(pending.hasArrived("AND_HD/Map.zip"));

    // Map.zip gets a new ver, en.json keeps its own and de.json is no longer listed.
    pending.expect(record(R"({"content": {"AND_HD": [{"file": "Map.zip", "ver": "2"},
        {"file": "en.json", "ver": "1"}]}})"));
    EXPECT_FALSE(pending.hasArrived("AND_HD/Map.zip"));
    EXPECT_FALSE(pending.hasArrived("AND_HD/de.json"));
    EXPECT_TRUE(pending.hasArrived("AND_HD/en.json"));
}

TEST_F(Versions, TellWhereAFileLies) {
    using namespace VersionUtil;
    const VersionRecord all = record(R"({"content": {
        "AND_SD": [{"file": "a.png", "ver": "small"}],
        "shared": [{"file": "a.png", "ver": "1", "versionDir": "v7/"}]}})");
    EXPECT_EQ(getFileVersionHash(&all, "a.png"), "1") << "another device's folder is passed over";
    EXPECT_EQ(getLocalRootFilePath(&all, "a.png"), "shared/a.png");
    EXPECT_EQ(getRemoteRootFilePath(&all, "a.png"), "v7/shared/a.png?ver=1");
    // The folder in the last argument decides which of the two entries called a.png is used.
    // Without one, an unlisted file falls to AND_HD and gets no ver.
    EXPECT_EQ(generateFullAssetURL(&all, "root/", "a.png", "AND_SD"), "root/AND_SD/a.png?ver=small");
    EXPECT_EQ(generateFullAssetURL(&all, "root/", "unlisted.png"), "root/AND_HD/unlisted.png");
}

TEST_F(Versions, DescribePacksForEveryQualityInABrowser) {
    Device::initialize(false);
    server.answer("/first.json", {.body = R"({"Levels": ["a.json"]})"});
    server.answer("/second.json", {.body = R"({"Levels": ["b.json"]})"});
    ResourceJSONLoader loader(server.address());
    std::optional<ResourceMap> packs;
    loader.load({"first.json", "missing.json", "second.json"}, [&](auto map) { packs = std::move(map); });
    load(0.5);
    ASSERT_EQ(packs.value().size(), 3u);
    for (auto& [code, files] : *packs)
        EXPECT_THAT(files["Levels"], testing::ElementsAre(code + "/a.json", code + "/b.json"));
    // Both files that load name Levels, so the second overrides the first once for each of the
    // three qualities.
    EXPECT_EQ(logged.count("overrides pack"), 3);
}
