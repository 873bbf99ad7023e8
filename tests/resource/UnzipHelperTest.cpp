/*
 * Checks that archives become folders in storage, or leave nothing behind and are remembered as
 * refused. The fixture's unzip() passes a list to the queue, waits until the reading has settled
 * and returns the reported success. Tests write archives made in memory and compare the complete
 * listing of the storage afterwards.
 */
#include "resource/UnzipHelper.h"

#include "TestResource.h"
#include "resource/RefusedFiles.h"
#include "resource/VersionRecord.h"
#include "tools/TestArchive.h"

struct Unzip : testing::Test, TestResource {
    bool unzip(const std::vector<std::string>& archives) {
        // Left empty until the callback comes, so a queue that never ends is told apart from one
        // that reports failure.
        std::optional<bool> result;
        queue.checkZipArrayUnpacked(
            archives, [&](bool success) { result = success; },
            [&](double ratio) { progress.push_back(ratio); });
        load();
        EXPECT_TRUE(result.has_value()) << "it always ends";
        return result.value_or(false);
    }
    UnzipQueueHelper queue;
    std::vector<double> progress;
};

TEST_F(Unzip, TurnsArchivesIntoFoldersBesideThem) {
    FileUtil::addFileNamesToEncode({"shop.json"});
    // The folder from before is replaced as a whole, so this file must be gone afterwards.
    machine.storage.write("a/Pack/old.json", "gone");
    machine.storage.write(
        "a/Pack.zip",
        zipOf({{"Pack/", ""}, {"Pack/a.json", "{}"}, {"Pack/b/shop.json", "{1}"}, {"Stray/a.json", "{}"}}));
    machine.storage.write("a/Other.zip", zipOf({{"Other/a.json", "{}"}}));
    EXPECT_TRUE(unzip({"a/Pack.zip", "a/Other.zip"}));
    // The archives themselves are gone, and so is Stray/a.json, which lies outside the folder
    // named after its archive.
    EXPECT_EQ(machine.storage.listAll(),
              (std::vector<std::string>{"a/Other/a.json", "a/Pack/a.json", "a/Pack/b/shop.json"}));
    // The raw text differs because shop.json was registered for encoding, and FileUtil::read()
    // gives back the original.
    EXPECT_NE(machine.storage.readText("a/Pack/b/shop.json"), "{1}");
    EXPECT_EQ(ByteView(FileUtil::read("a/Pack/b/shop.json").value()).text(), "{1}");
    EXPECT_EQ(progress, (std::vector<double>{0.5, 1}));
    EXPECT_TRUE(unzip({}));
}

TEST_F(Unzip, LeavesNothingOfBrokenAndHostileArchives) {
    Bytes good = zipOf({{"Pack/a.json", std::string(5000, 'a')}});
    Bytes cut(good.begin(), good.begin() + static_cast<long>(good.size() / 2));
    Bytes damaged = good;
    damaged[60] ^= 1;
    // The entry that leaves its folder tries a path upwards, an absolute path and a symbolic link,
    // which is what the mode 0120777 marks.
    const std::pair<const char*, Bytes> archives[] = {
        {"cut off", cut},
        {"damaged", damaged},
        {"no archive", ByteView("<html>").copy()},
        {"empty", zipOf({{"Pack/", ""}})},
        {"leaves its folder", zipOf({{"../../settings.json", "{}"},
                                     {"/tmp/theatre.json", "{}"},
                                     {"Pack/link.json", "/etc", 0120777}})},
        {"has no folder", zipOf({{"a.json", "{}"}})},
        {"fills only another pack", zipOf({{"Other/a.json", "{}"}})},
    };
    for (auto& [what, archive] : archives) {
        machine.storage.write("a/Pack.zip", archive);
        EXPECT_FALSE(unzip({"a/Pack.zip"})) << what;
        EXPECT_TRUE(machine.storage.listAll("a").empty()) << what;
        // The refusal is noted under the file name and the hash of the content, so another archive
        // of the same name is not affected.
        EXPECT_TRUE(RefusedFiles::contains({.file = "Pack.zip", .ver = sha1(archive)})) << what;
    }
    EXPECT_FALSE(unzip({"a/Missing.zip"}));

    machine.storage.write("a/Pack.zip", good);
    // Here the archive is good and only the room is missing, so it must not be noted as refused.
    machine.storage.pretendFreeSpace(good.size() * 2);
    EXPECT_FALSE(unzip({"a/Pack.zip"})) << "a full disk";
    EXPECT_FALSE(RefusedFiles::contains({.file = "Pack.zip", .ver = sha1(good)}));
}

TEST_F(Unzip, ToShortPathsKeepsWhatIsThere) {
    machine.storage.write("Pack/old.json", "kept");
    machine.storage.write("a/Pack.zip", zipOf({{"Pack/b/old.json", "{}"}, {"Pack/b/c/new.json", "{}"}}));
    UnzipHelper::checkZipUnpacked("a/Pack.zip", nullptr, true);
    load(0.2);
    // The folders between the pack and the file are dropped: Pack/b/c/new.json becomes
    // Pack/new.json. Pack/b/old.json would become Pack/old.json, which exists and therefore keeps
    // its content.
    EXPECT_THAT(machine.storage.listAll(), testing::ElementsAre("Pack/new.json", "Pack/old.json"));
    EXPECT_EQ(machine.storage.readText("Pack/old.json"), "kept");
}
