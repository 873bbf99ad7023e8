/*
 * Checks the helpers under the rest of the program: plain data and text, numbers and curves,
 * loading, device facts, addresses, files and archives. Most tests stand alone, but some change
 * shared state, such as the phone's facts, the clock or a static flag. What the next test could
 * notice has to be put back. Where a server or storage is involved, the work is queued first and
 * its result is read after the loading has been run.
 */
#include "attic/foundations/Devices.h"
#include "attic/foundations/FactoryProduct.h"
#include "attic/foundations/GameManager.h"
#include "attic/foundations/OtherSettings.h"
#include "attic/foundations/ResourceLoader.h"
#include "attic/foundations/Utils.h"
#include "attic/foundations/ZippedPack.h"
#include "core/utils/FileUtil.h"
#include "platform/basics/Codec.h"
#include "platform/display/Image.h"
#include "resource/TestResource.h"
#include "tools/StageForTests.h"
#include "tools/TestArchive.h"
#include "tools/TestServer.h"

TEST(Helpers, FindAndShortenPlainData) {
    Json list = Json::parse(R"([{"id": "1", "n": 1}, null, {"id": "1", "n": 2}, null])");
    EXPECT_EQ(ArrayUtil::getNearestNullIndex(list, 2), 3);
    // The ids are texts and the key is a number; "1" and 1 count as equal here.
    EXPECT_EQ(ArrayUtil::getItemByProperty(list, "id", 1)["n"], 1);
    // With the flag the call answers null, yet the first match is gone: the next call finds the
    // one with n 2.
    EXPECT_TRUE(ArrayUtil::removeItemByProperty(list, "id", 1, true).is_null());
    EXPECT_EQ(ArrayUtil::removeItemByProperty(list, "id", 1)["n"], 2);
    // The limit counts letters, not bytes: five characters and three dots make 8, though Cyrillic
    // letters take two bytes each.
    EXPECT_EQ(StringUtil::limitStringLength("Кот в сапогах", 8), "Кот в...");
    // One day of 86400 seconds plus 5, read as UTC.
    EXPECT_EQ(DateUtil::getSecondInTimeStampString("1970-01-02 00:00:05"), 86405);
}

TEST(Helpers, ShrinkTextsOnDenseScreens) {
    TestCore core;
    core.machine.phone.facts.screenDpi = 480;
    EXPECT_FLOAT_EQ(convertFontSize(10), 7);
}

TEST(Helpers, KeepListsUnderKeys) {
    Json record = {{"one", 1}, {"text", "1"}, {"list", 0}};
    // The property starts as the number 0 and gives way to an array. After one removal of 7 only 8
    // is left, although 7 was pushed twice.
    for (int value : {7, 8, 7})
        ObjectUtil::pushToPropertyArray(record, "list", value, true);
    ObjectUtil::removeFromPropertyArray(record, "list", 7);
    // By default the kind of value counts: the number 1 goes and the text "1" stays. Passing false
    // below removes the text too.
    ObjectUtil::deleteByValue(record, 1);
    EXPECT_EQ(ArrayUtil::toArray(record), Json::parse(R"([[8], "1"])"));
    ObjectUtil::deleteByValue(record, 1, false);
    EXPECT_EQ(ArrayUtil::getSubArrayByProperty(Json::array({record, 0}), "list"), Json::parse("[[8], null]"));
    EXPECT_FALSE(record.contains("text"));
}

TEST(Helpers, DrawWithinRangesAndFollowCurves) {
    std::set<int> drawn;
    // Both ends can be drawn. With 200 draws the chance of missing one of the three numbers is
    // negligible.
    for (int draw = 0; draw < 200; ++draw) {
        drawn.insert(MathUtil::randomRangeInt(3, 5));
        EXPECT_NEAR(MathUtil::randomRangeNumber(2, 4), 3, 1);
    }
    EXPECT_THAT(drawn, testing::ElementsAre(3, 4, 5));
    EXPECT_EQ(MathUtil::getBezierQuadraticPoints({0, 0}, {0, 8}, {8, 8}).size(), 100u);
    // With steps of 0.25 the third point lies at 0.5: a quarter of the start, half of (0, 8) and a
    // quarter of (8, 8) give (2, 6).
    EXPECT_EQ(MathUtil::getBezierQuadraticPoints({0, 0}, {0, 8}, {8, 8}, 0.25)[2], (Point{2, 6}));
    EXPECT_NEAR(MathUtil::getAngleBetweenPoints({1, 1}, {1, 3}), M_PI / 2, 1e-6);
}

TEST(ResourceLoader, IsAtOneBeforeEveryEnd) {
    TestCore core;
    TestServer server;
    server.answer("/logo.png", {.body = std::string(ByteView(Bitmap(3, 2).toPng()).text())});
    ResourceLoader loader;
    for (auto [path, width] : {std::pair{"/logo.png", 3}, {"/gone.png", 0}}) {
        double ratio = 0;
        // -1 tells a callback that never came from one that came without a picture, which gives 0.
        int found = -1;
        const auto done = [&](const ResourceLoader::Content& content) {
            // The progress must reach 1 before the end is told, also for the file that isn't
            // there.
            EXPECT_EQ(ratio, 1);
            found = content.picture ? content.picture->width() : 0;
        };
        loader.load(server.address(path), done, [&](double now) { ratio = now; });
        core.settle();
        EXPECT_EQ(found, width);
    }
}

TEST(Devices, AreKnownByTheLaterRowOfATable) {
    TestCore core;
    Device::initialize(true);
    BaseDevicesDatabase table;
    table.addDevice({"unknown", 0, 1});
    // The names differ only in case and so stand for one device; the answers below come from this
    // later row.
    table.addDevice({"UNKNOWN", -1, 0});
    const DeviceQualityIdentifier identifier(true);
    EXPECT_TRUE(table.isTablet(identifier) && !table.isHD(identifier));
    EXPECT_TRUE(Devices::isIphoneHD("iPhone 6") && !Devices::isIphoneHD(identifier.model()));
    EXPECT_EQ(Devices::APP_SD_HEIGHT(), 637);
}

TEST(Devices, AreSortedByWhatTheirSystemSays) {
    TestCore core;
    core.machine.phone.facts.system = "iOS";
    // The last text has no version number at all and must give false instead of failing.
    for (const auto [text, isIOS5] :
         {std::pair{"iPhone OS 5.1 iPad4,2", true}, {"iPhone OS 8.1 iPhone7,2", false}, {"OS", false}}) {
        core.machine.phone.facts.systemText = text;
        EXPECT_EQ(Devices::isIOS5(), isIOS5) << text;
    }
    EXPECT_EQ(Devices::generationOf("iPad4,4"), "Mini 2");
    EXPECT_EQ(Devices::generationOf("Toaster1,1"), "");
}

TEST(OtherSettings, TheNetworkChoosesItsAddressesAndANewVersionFileLeavesTheRoot) {
    TestCore core;
    Device::initialize();
    const Json configuration =
        Json::parse(R"({"version_url": "http://a/b/version.json", "mobile_social_app_id": {"ok": "7"},
              "mobile_social_main_url": {"ok": "http://ok/{method}"}, "mobile_base_url": {"ok": "http://ok/"},
              "game_config_files": {"json_files": {"chests": "http://a/chests.json"}}})");
    // The network "ok" picks the entry of that name from each table. A network that isn't listed,
    // such as "vk", gets an empty text.
    AppConfig::initialize(configuration, {{"network", "ok"}, {"userID", "12"}});
    OtherSettings::setVersionURL("http://c/version.json");
    const std::pair<std::string, const char*> ANSWERS[] = {
        {OtherSettings::socialAppID(), "7"},
        {OtherSettings::getMobileSocialAppID("vk"), ""},
        {OtherSettings::statisticDeltaDNA(), ""},
        {OtherSettings::mobileVersionPath(), "app-storage:/assets/version.json"},
        {OtherSettings::assetsName(), "noData!"},
        {OtherSettings::mobileBaseURL(), "http://ok/"},
        {OtherSettings::getGameConfigFile("chests"), "http://a/chests.json"},
        {OtherSettings::versionSuffix(), "v=12&lang=en"},
        {URLConfig::versionURL(), "http://c/version.json"},
        {OtherSettings::postingPathURL(), "http://a/b/posts/"},
    };
    for (const auto& [answer, expected] : ANSWERS)
        EXPECT_EQ(answer, expected);
}

TEST(Utils, WriteDatesAndAddresses) {
    // Stops the clock on 7 March 2015, so one day back is the 6th. The real clock is put back
    // right after, since every user of DateUtil shares it.
    const auto clock = std::exchange(DateUtil::now, [] { return int64_t{1'425'719'103'000}; });
    EXPECT_EQ(DateUtil::getDateStringByDateDifference(-1), "06.03.2015");
    DateUtil::now = clock;
    EXPECT_EQ(DateUtil::getTimeStringFromUnix(3600, false, false).size(), 5u);
    // The address has a question mark already, so parameters are joined with &. An empty value
    // leaves the bare name, and an & inside a value is escaped.
    EXPECT_EQ(URLUtil::buildGetURL("http://a/b?c", {{"ver", "5"}, {"flag", ""}, {"name", "a&b"}}),
              "http://a/b?c&ver=5&flag&name=a%26b");
    EXPECT_EQ(URLUtil::getFileName("a/b.json"), "b.json");
    EXPECT_EQ(URLUtil::getFileName("b.json"), "");
}

TEST(Utils, PackAndDeleteFiles) {
    TestCore core;
    const Bytes packed = FileUtil::compressString(R"({"id": 7})");
    EXPECT_EQ(FileUtil::uncompressJson(packed, "levels"), Json::parse(R"({"id": 7})"));
    FileUtil::writeNow("levels", packed);
    // A missing file must not keep the next from being deleted. The storage address names the same
    // file as the bare "levels" above.
    FileUtil::deleteFiles({"missing.json", "app-storage:/levels"});
    EXPECT_FALSE(FileUtil::checkExists("levels"));
}

TEST(Utils, PictureOneObjectInItsPlaceAndTellWhyItIsUnseen) {
    StageForTests stage(100, 80);
    const auto parent = std::make_shared<Container>();
    const auto square = std::make_shared<Quad>(10, 10, 0xff0000);
    parent->setPosition({20, 0});
    parent->add(square);
    stage->add(parent);
    // The picture keeps the square where it stands on the stage: x 25 lies inside 20 to 30, while
    // x 5 is transparent.
    const Bitmap inPlace = DisplayTreeUtil::getBitmapData(*square);
    // Four bytes to a pixel, with alpha as the last, hence the + 3.
    const auto alphaAt = [&](int x, int y) { return inPlace.pixels()[(y * inPlace.width() + x) * 4 + 3]; };
    EXPECT_EQ(alphaAt(25, 5), 255);
    EXPECT_EQ(alphaAt(5, 5), 0);

    EXPECT_TRUE(DisplayTreeUtil::traceParentVisible(*square).ends_with("isTotalVisible:true"));
    // The parent alone fades, to a value above zero, and the child already counts as unseen.
    parent->setAlpha(0.05f);
    EXPECT_TRUE(DisplayTreeUtil::traceParentVisible(*square).ends_with("isTotalVisible:false"));
}

TEST(FactoryProduct, KnowsWhereItCameFrom) {
    struct Toy : FactoryProduct<Toy> {};
    AbstractFactory<Toy> factory;
    // A type without a constructor gives null, so there is nothing to mark.
    EXPECT_EQ(createMarked(factory, 3), nullptr);
    factory.registerProductConstructor<Toy>(3);
    const auto toy = createMarked(factory, 3);
    EXPECT_TRUE(toy->producer == &factory && toy->productType == 3);
}

TEST(GameManager, TellsHowTheGameGoes) {
    GameManager game;
    std::string story;
    const Listener started = game.on(GameManager::START, [&] { story += "start "; }),
                   paused = game.on(GameManager::PAUSE, [&] { story += "pause "; }),
                   resumed = game.on(GameManager::RESUME, [&] { story += "resume"; });
    game.start(), game.pause(), game.resume();
    EXPECT_EQ(story, "start pause resume");
}

TEST(ZippedPack, UnpacksBeforeItIsLoaded) {
    TestResource resource;
    resource.store("Popups.zip", zipOf({{"Popups/a.json", "{}"}}));
    // A static flag: it is switched off again at the end so that other packs aren't affected.
    ZippedPack::isCheckZip = true;
    ZippedPack popups("Popups");
    popups.enqueue("assets/AND_HD/Popups/");
    popups.addZipFilePath("assets/AND_HD/Popups.zip");
    // The pack is asked to load before the resource queue runs; its objects are looked up only
    // after both.
    popups.load();
    resource.load();
    EXPECT_TRUE(popups.getObject("a"));
    ZippedPack::isCheckZip = false;
}
