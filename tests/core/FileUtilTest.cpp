/*
 * Checks how files, settings and packed data are stored and read back. Each test runs on its own
 * pretended machine, inherited from TestCore, and can look past FileUtil and Preferences into
 * machine.storage and machine.store to see what was really kept. Writes that report their result
 * through a callback need settle() before the result is looked at.
 */
#include "core/TestCore.h"
#include "platform/basics/Codec.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace {

struct FileUtilTest : testing::Test, TestCore {};

std::string textOf(const std::optional<Bytes>& content) {
    return content ? std::string(ByteView(*content).text()) : "none";
}

}

TEST_F(FileUtilTest, SomeFilesAreKeptUnreadable) {
    FileUtil::addFileNamesToEncode({"levels.json"});
    for (const char* path : {"data/event_levels.json", "data/Levels.JSON", "app-storage:/levels.json"}) {
        EXPECT_TRUE(FileUtil::writeNow(path, "{}"));
        EXPECT_EQ(textOf(FileUtil::read(path)), "{}") << path;
    }
    // e30= is Base64 for the two characters {}, so the file is encoded on disk although read()
    // returned plain text. It also shows that the app-storage:/ path ended up under the bare name.
    EXPECT_EQ(machine.storage.readText("levels.json"), "e30=");
    EXPECT_TRUE(FileUtil::checkIfFileIsEncodable("levels", true));
    EXPECT_FALSE(FileUtil::checkIfFileIsEncodable("levels"));
    EXPECT_EQ(textOf(FileUtil::read("../levels.json")), "none");

    // The false turns decoding off, so the stored text comes back as it is.
    EXPECT_EQ(textOf(FileUtil::read("levels.json", false)), "e30=");
    // Encoded by hand and written with encoding off, so it is encoded only once. The four UTF-8
    // bytes would end in two padding signs, which the text decoded below leaves out.
    FileUtil::writeNow("levels.json", Base64Fast::encodeString("ёж"), false);
    EXPECT_EQ(textOf(FileUtil::read("levels.json")), Base64Fast::decodeToString("0ZHQtg"));
    EXPECT_FALSE(FileUtil::checkExists("levels.json", true)) << "it was not installed";
    EXPECT_FALSE(FileUtil::checkExists("./c:levels.json")) << "only its plainest form looks like a drive";
}

TEST_F(FileUtilTest, WhoeverTellsOfAFullDiskHearsOfItWheneverHeComes) {
    int told = 0, called = 0;
    // Success adds 100 and failure 1, so one number holds both counts: 102 means two failures and
    // one success. The file has 200 bytes, so a space of 100 or 50 is too small and 1000 is
    // enough.
    auto write = [&](uint64_t space) {
        machine.storage.pretendFreeSpace(space);
        FileUtil::write("save.json", Bytes(200), [&](bool success) { called += success ? 100 : 1; });
        settle();
    };
    write(100);
    // The teller is set after the first failure and is still called at once.
    FileUtil::setFullDiskTeller([&] { ++told; });
    EXPECT_EQ(told, 1) << "it was full before";
    write(50);
    EXPECT_EQ(told, 2);
    EXPECT_EQ(called, 2) << "whoever waits hears of every failure";
    EXPECT_FALSE(FileUtil::checkExists("save.json"));
    write(1000);
    EXPECT_EQ(called, 102);
    EXPECT_TRUE(FileUtil::checkExists("save.json"));
}

TEST_F(FileUtilTest, SettingsKeepTheirTypes) {
    EXPECT_EQ(Preferences::getSetting("volume", 0.8), 0.8);
    EXPECT_TRUE(logged.has("Preferences not initialized yet!"));

    Preferences::initialize("settings");
    // The second name is ignored: isSoundOn is found in the group "settings" further down.
    Preferences::initialize("others");
    Preferences::setSetting("isSoundOn", false);
    Preferences::setSetting("volume", "loud");
    Preferences::setSetting("showPlaytem", nullptr);
    EXPECT_FALSE(Preferences::getSetting("isSoundOn", true));
    // The stored text "loud" doesn't fit the number asked for, so the default is returned and the
    // mismatch logged.
    EXPECT_EQ(Preferences::getSetting("volume", 0.8), 0.8);
    EXPECT_TRUE(logged.has("a setting of the wrong type is ignored: volume loud"));
    // A stored null reads like a missing setting and gives the default.
    EXPECT_EQ(Preferences::getSetting("showPlaytem", -1), -1);
    EXPECT_FALSE(machine.store.group("settings").get("isSoundOn").is_null());
    Preferences::deleteSetting("volume");
    EXPECT_EQ(Preferences::getSetting("volume", "none"), "none");
    EXPECT_FALSE(Preferences::getSetting("isSoundOn", true)) << "the others stay";
    Preferences::clear();
    EXPECT_TRUE(Preferences::getSetting("isSoundOn", true));
}

TEST_F(FileUtilTest, PackedJsonComesBackAndFoldersAreListed) {
    const Bytes packed = packLzma(R"({"id": 7})");
    EXPECT_EQ(FileUtil::uncompressJson(packed, "levels"), Json::parse(R"({"id": 7})"));
    FileUtil::writeNow("packs/levels", packed);
    // levels is a plain file, and it is listed only when the flag is set.
    EXPECT_THAT(FileUtil::getFileNamesForApplicationDirectory("packs", true), testing::ElementsAre("levels"));
    EXPECT_THAT(FileUtil::getFileNamesForApplicationDirectory("packs"), testing::IsEmpty());
}
