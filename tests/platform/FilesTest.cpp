/*
 * Tests folders that turn names into files below one root and refuse names that lead out of it.
 * Work is done either at once or, with the methods ending in Later, in the background, where its
 * callback waits for a step of the clock. The fixture gives each test its own machine with a
 * storage folder and a read-only view of the install folder. Messages are collected there too, so
 * tests can check that failures are reported.
 */
#include "platform/machine/Files.h"
#include "tools/TestMachine.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {

struct FilesTest : testing::Test {
    // Must stay the first member, because the two references below are bound to folders inside it.
    TestMachine test;
    Folder& storage = test.machine.storage;
    const Folder& install = test.machine.install;

    std::string text(const Folder& folder, std::string_view name) {
        // A dash stands for a file that can't be read, so a missing file fails the comparison
        // instead of throwing.
        return folder.readText(name).value_or("-");
    }
};

TEST(InsideName, NeverLeavesItsFolder) {
    // An empty optional means the name is refused. Going up is fine as long as it stays inside, so
    // a/../b gives b while a/../../b is refused. An empty name is accepted and means the folder
    // itself.
    struct {
        std::string_view name;
        std::optional<std::string> inside;
    } cases[] = {
        {"a/b.txt", "a/b.txt"},
        {"./a//b\\c/", "a/b/c"},
        {"a/../b", "b"},
        {"", ""},
        {"..a/b..", "..a/b.."},
        {"a/..", ""},
        {"..", {}},
        {"a/../../b", {}},
        {"/etc/passwd", {}},
        {"\\\\server\\x", {}},
        {"C:\\x", {}},
        {"c:x", {}},
        {{"a\0b", 3}, {}},
        {"a\\..\\..\\b", {}},
        {"http://h/x", "http:/h/x"},
    };
    for (auto& [name, inside] : cases)
        EXPECT_EQ(insideName(name), inside) << name;
}

TEST_F(FilesTest, ReadWriteListMoveCopyRemove) {
    EXPECT_TRUE(storage.write("packs/Cat/cat.json", "{}"));
    EXPECT_TRUE(storage.write("packs/Cat/deep/cat.png", "png"));
    // The third name receives the previous content, so old.json ends up with {} while cat.json
    // gets {1}.
    EXPECT_TRUE(storage.write("packs/Cat/cat.json", "{1}", "packs/Cat/old.json"));
    EXPECT_TRUE(storage.append("log.txt", "a"));
    EXPECT_TRUE(storage.append("log.txt", "b"));
    EXPECT_EQ(text(storage, "log.txt"), "ab");
    EXPECT_EQ(text(storage, "packs/Cat/old.json"), "{}");
    EXPECT_EQ(storage.list("packs/Cat"), (std::vector<std::string>{"cat.json", "deep", "old.json"}));
    // Unlike list, this descends into subfolders and names files alone, with paths relative to the
    // folder asked for.
    EXPECT_EQ(storage.listAll("packs"),
              (std::vector<std::string>{"Cat/cat.json", "Cat/deep/cat.png", "Cat/old.json"}));
    EXPECT_TRUE(storage.isFolder("packs/Cat"));
    EXPECT_EQ(storage.facts("packs/Cat/cat.json")->size, 3u);

    // The target lies inside the source, so the copy must not go on to copy itself.
    EXPECT_TRUE(storage.copy(storage, "packs/Cat", "packs/Cat/copy"));
    EXPECT_EQ(text(storage, "packs/Cat/copy/deep/cat.png"), "png");
    EXPECT_TRUE(storage.move("packs/Cat/copy", "new/place"));
    EXPECT_TRUE(storage.remove("packs"));
    // Removing what is already gone counts as success.
    EXPECT_TRUE(storage.remove("packs"));
    EXPECT_FALSE(storage.exists("packs"));
    EXPECT_EQ(text(storage, "new/place/cat.json"), "{1}");
    EXPECT_FALSE(storage.read("packs/Cat/cat.json"));
    EXPECT_EQ(test.reported.lines, std::vector<std::string>{});
}

TEST_F(FilesTest, NothingOutsideTheFolderIsReadWrittenOrRemoved) {
    // Written past the storage, into the folder above it, so that a name that slipped through
    // would find a real file.
    std::ofstream(test.folder.path / "secret.txt") << "secret";
    EXPECT_FALSE(storage.exists("../secret.txt"));
    EXPECT_FALSE(storage.read("../secret.txt"));
    EXPECT_FALSE(storage.write("../secret.txt", "x"));
    EXPECT_FALSE(storage.remove("a/../../secret.txt"));
    // An empty name would mean the whole storage folder, so it can't be removed this way.
    EXPECT_FALSE(storage.remove(""));
    EXPECT_FALSE(storage.copy(storage, "../secret.txt", "mine.txt"));
    EXPECT_TRUE(storage.list("..").empty());
    // A refusal adds 1 and a success 100, so 3 proves that all three callbacks came once and none
    // succeeded.
    int answers = 0;
    storage.writeLater("../secret.txt", {}, [&](bool success) { answers += success ? 100 : 1; });
    storage.removeLater("../secret.txt", [&](bool success) { answers += success ? 100 : 1; });
    storage.readLater("../secret.txt", [&](auto content) { answers += content ? 100 : 1; });
    test.settle();
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(std::filesystem::file_size(test.folder.path / "secret.txt"), 6u);
    EXPECT_TRUE(test.reported.contains("refused a file name that leaves its folder: ../secret.txt"));
}

TEST_F(FilesTest, AFailedWriteKeepsTheOldFileAndSaysSo) {
    storage.write("a.txt", "old");
    EXPECT_FALSE(storage.write("a.txt/b.txt", "new"));
    storage.makeFolder("folder");
    EXPECT_FALSE(storage.write("folder", "new"));
    // A name of 300 characters is longer than common file systems allow.
    EXPECT_FALSE(storage.write(std::string(300, 'x'), "new"));
    EXPECT_FALSE(storage.copy(install, "missing", "a.txt"));
    EXPECT_EQ(text(storage, "a.txt"), "old");
    EXPECT_EQ(storage.listAll(), std::vector<std::string>{"a.txt"});
    // One message for each of the four failures: a file used as a folder, a folder as a file, the
    // long name and the missing source.
    EXPECT_EQ(test.reported.lines.size(), 4u);
}

TEST_F(FilesTest, BackgroundWorkAnswersOnceInTheClocksStep) {
    std::ofstream(install.root() / "levels.json") << "[]";
    std::string heard;
    storage.copyLater(install, "", "assets", [&](bool success) { heard += success ? "copied " : "failed "; });
    storage.readLater("assets/levels.json", [&](std::optional<Bytes> content) {
        heard += ByteView(content.value()).text();
        storage.removeLater("assets", [&](bool) { heard += " removed"; });
    });
    storage.readLater("missing",
                      [&](std::optional<Bytes> content) { heard += content ? " found" : " missing"; });
    // Completes the work but leaves the callbacks to the clock, so nothing has been heard yet.
    storage.finishWork();
    EXPECT_EQ(heard, "");
    test.settle();
    // The read sees the finished copy because it was asked for later. The removal is requested
    // inside a callback and so answers last.
    EXPECT_EQ(heard, "copied [] missing removed");
    EXPECT_TRUE(test.clock.idle() || !storage.working());
}

TEST_F(FilesTest, WhatIsWrittenInTheBackgroundCountsAtOnce) {
    for (int round = 0; round < 50; ++round) {
        std::string name = "file" + std::to_string(round);
        storage.writeLater(name, Bytes(100'000, 'a'));
        // A read right after a background write must already see it. Fifty rounds give the
        // background work many chances to fall behind.
        EXPECT_EQ(storage.read(name).value().size(), 100'000u);
        storage.writeLater(name, Bytes(100'000, 'b'));
        // This immediate write must win over the one still pending, which may not land on top of
        // it later.
        storage.write(name, "newest");
    }
    test.settle();
    EXPECT_EQ(text(storage, "file49"), "newest");
}

TEST(Folder, ThatEndsInACallbackFinishesItsWorkSilently) {
    TemporaryFolder place;
    Clock clock;
    auto folder = std::make_unique<Folder>(place.path, clock);
    int answers = 0;
    for (const char* name : {"a", "b", "c"})
        folder->writeLater(name, ByteView(name).copy(), [&](bool) {
            ++answers;
            // The first answer destroys the folder, which silences the two callbacks still
            // waiting. The second clock step shows that they don't come later, yet all three files
            // are on the disk.
            folder.reset();
        });
    folder->finishWork();
    clock.advance(0);
    clock.advance(0);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(Folder(place.path, clock).list().size(), 3u);
}

}

TEST(FilesDeathTest, ADesktopKeepsThemInTheUsersDataFolder) {
    // In a process of its own, which may change its environment.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // Prints to stderr, since that is the output the death test compares. An absolute data folder
    // is used as it is; a relative one is ignored in favour of the home folder.
    const auto printFolders = [] {
        setenv("HOME", "/home/cat", 1);
        for (const char* data : {"/data", "relative"}) {
            setenv("XDG_DATA_HOME", data, 1);
            std::fprintf(stderr, "%s ", desktopStorage("theatre").c_str());
        }
        // Leaves at once with code 0, without running exit handlers or destructors of the test
        // process.
        std::_Exit(0);
    };
    EXPECT_EXIT(printFolders(), testing::ExitedWithCode(0), "/data/theatre /home/cat/.local/share/theatre ");
}
