/*
 * Checks that saved values outlive restarts, damaged or unreadable files and a killed process. A
 * second store opened on the same folder plays the next start of the program. Values set in a
 * group are written later, by the clock, by flush() or when the store is destroyed, and the file
 * written before is kept as a fallback. The tests rely on these three moments to bring the folder
 * into the state they need.
 */
#include "platform/machine/KeyValueStore.h"
#include "tools/TestMachine.h"

#include <atomic>
#include <csignal>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

TEST(KeyValueStore, KeepsValuesFromRunToRun) {
    TemporaryFolder place;
    Clock clock;
    Folder folder(place.path, clock);
    {
        KeyValueStore store(folder, clock);
        ValueGroup& group = store.group("offline/no");
        group.set("coins", 12);
        group.set("off", false);
        group.set("gone", "x");
        group.remove("gone");
        // Setting a value doesn't write yet. The clock has to pass the delay first, and
        // finishWork() then waits for the writing itself.
        EXPECT_FALSE(folder.exists("store"));
        clock.advance(1.1);
        folder.finishWork();
        EXPECT_TRUE(folder.exists("store"));
        // Nothing flushes this one: it is there at the next start only because the store writes as
        // it is destroyed.
        group.set("later", nlohmann::json{{"deep", {1, 2}}});
    }
    KeyValueStore store(folder, clock);
    EXPECT_EQ(store.group("offline/no").all(),
              nlohmann::json::parse(R"({"coins": 12, "off": false, "later": {"deep": [1, 2]}})"));
    EXPECT_FALSE(store.group("offline/no").has("gone"));
    // Groups don't nest: "offline" sees nothing of "offline/no".
    EXPECT_TRUE(store.group("offline").all().empty());
}

TEST(KeyValueStore, SetsADamagedFileAsideAndUsesTheOneBefore) {
    for (std::string_view damage : {"", "{\"level\": 7", "[]", "\0\0\0\0"}) {
        TestMachine test;
        Folder& storage = test.machine.storage;
        {
            KeyValueStore store(storage, test.clock);
            // Two flushes are needed to have a file before the last: 7 ends up in save.json and 6
            // in the one kept from before.
            for (int level : {6, 7}) {
                store.group("save").set("level", level);
                EXPECT_TRUE(store.flush());
            }
        }
        storage.write("store/save.json", damage);
        KeyValueStore store(storage, test.clock);
        EXPECT_EQ(store.group("save").get("level"), 6);
        // The damaged file is kept with its bytes unchanged, so nothing is lost by falling back.
        EXPECT_EQ(storage.readText("store/save.json.damaged"), damage);
        EXPECT_EQ(test.reported.lines.size(), 1u);
        EXPECT_TRUE(test.reported.contains("store/save.json"));
    }
}

TEST(KeyValueStore, AFileThatCantBeReadNowIsThereAtTheNextStart) {
    TestMachine test;
    Folder& storage = test.machine.storage;
    for (int level : {6, 7})
        KeyValueStore(storage, test.clock).group("save").set("level", level);
    {
        UnreadableFile file(storage.root() / "store/save.json");
        KeyValueStore store(storage, test.clock);
        // Still false, because a group's file is read only when the group is first asked for.
        EXPECT_FALSE(store.hasUnreadable());
        EXPECT_EQ(store.group("save").get("level"), 6);
        EXPECT_TRUE(store.hasUnreadable());
        // While the file can't be read, the store works on the older 6. Writing that state would
        // destroy the newer 7, so neither the clock nor flush() may save this 1.
        store.group("save").set("level", 1);
        test.clock.advance(2);
        test.settle();
        EXPECT_FALSE(store.flush());
    }
    EXPECT_EQ(KeyValueStore(storage, test.clock).group("save").get("level"), 7);
}

TEST(KeyValueStore, AKillJustAsTheFileIsReplacedLosesNothing) {
    TestMachine test;
    Folder& storage = test.machine.storage;
    KeyValueStore(storage, test.clock).group("save").set("level", 7);
    // Makes the state between the two steps of a replacement: the old file is already moved away
    // and the new one isn't in place yet.
    storage.move("store/save.json", "store/save.previous");
    EXPECT_EQ(KeyValueStore(storage, test.clock).group("save").get("level"), 7);
}

// A child counts up and flushes, telling each number that is safe, until it is killed. What it had told must
// be there, whole, at the next start.
TEST(KeyValueStore, SurvivesAKillAtAnyMoment) {
    TemporaryFolder place;
    // Shared memory, because fork() gives the child a copy of everything else and its count would
    // never reach the parent.
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& safe = *new (shared) std::atomic<int>(0);
    for (int round = 0; round < 25; ++round) {
        int before = safe;
        pid_t child = fork();
        if (child == 0) {
            Clock clock;
            Folder folder(place.path, clock);
            KeyValueStore store(folder, clock);
            ValueGroup& group = store.group("save");
            for (int count = before + 1;; ++count) {
                group.set("count", count);
                // The size depends on the count, from 2000 to 21600 bytes, so a file mixed from
                // two writes would show: count 7 needs exactly 4800.
                group.set("filling", std::string(2000 + count % 50 * 400, 'x'));
                if (group.flush())
                    safe = count;
            }
        }
        while (safe == before)
            usleep(100);
        // Each round waits 373 microseconds longer than the one before, to strike at another point
        // of the writing.
        usleep(round * 373 % 10000);
        kill(child, SIGKILL);
        // The child has to be gone before the folder is opened again.
        waitpid(child, nullptr, 0);

        ReportedLines reported;
        Clock clock;
        Folder folder(place.path, clock);
        KeyValueStore store(folder, clock);
        ValueGroup& group = store.group("save");
        int count = group.get("count");
        // The kill may fall between a successful flush and the child's telling of it, so the file
        // may be one ahead.
        EXPECT_TRUE(count == safe || count == safe + 1) << count << " after " << safe;
        EXPECT_EQ(group.get("filling").get<std::string>().size(), 2000u + count % 50 * 400);
        EXPECT_TRUE(reported.lines.empty());
        safe = count;
    }
    munmap(shared, sizeof(int));
}

}
