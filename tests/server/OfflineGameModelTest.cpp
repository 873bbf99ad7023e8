// A save survives whatever happens to its file or to the game.
#include "server/OfflineGameModel.h"
#include "core/TestCore.h"

#include <csignal>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// FILE holds the save that was stored last and PREVIOUS the one before it, so once 10 and then 20
// are stored, a test can spoil either file and see which of the two is found.
struct OfflineGameModelTest : testing::Test, TestCore {
    static constexpr const char *FILE = "offline/no.json", *PREVIOUS = "offline/no.previous";

    // Each call builds a new model over the same folder, clock and salt, which stands for a new
    // start of the game.
    std::unique_ptr<OfflineGameModel> open() {
        return std::make_unique<OfflineGameModel>(machine.storage, clock, "salt");
    }
    std::string text(const char* file) { return machine.storage.readText(file).value_or(""); }
    // The part has to occur in the text: otherwise find gives npos and replace throws
    // std::out_of_range. Just the first occurrence is changed.
    static std::string replaced(std::string text, std::string_view part, std::string_view by) {
        return text.replace(text.find(part), part.size(), by);
    }
};

TEST_F(OfflineGameModelTest, ADamagedOrForgedSaveGivesWayToTheLastGoodOne) {
    // The first two harms leave no complete JSON, the next two leave JSON that is no proper save,
    // and the last two keep the shape of a real save. Those can't be told from a good one by
    // parsing alone.
    const std::function<std::string(const std::string&)> harms[] = {
        [](const std::string& save) { return save.substr(0, save.size() / 2); },
        [](const std::string&) { return ""; },
        [](const std::string&) { return "[]"; },
        [](const std::string&) { return R"({"coins": 9})"; },
        [](const std::string& save) { return replaced(save, "20", "2000000"); },
        [](const std::string& save) { return replaced(save, "coins", "lives"); },
    };
    for (const auto& harm : harms) {
        auto saves = open();
        saves->clearSave("no");
        saves->store("no", {{"coins", 10}}, true);
        // Two saves are needed here. The harm hits the file with 20, and 10 is what is left to
        // fall back on.
        saves->store("no", {{"coins", 20}}, true);
        std::string harmed = harm(text(FILE));
        machine.storage.write(FILE, harmed);

        saves = open();
        EXPECT_EQ(saves->loadSave("no").value("coins", 0), 10) << harmed;
        saves->tellFull(); // an update has found no room meanwhile
        // The notice about the older save must outlive tellFull, or the player would hear of a
        // full disk and not of the lost progress.
        ASSERT_TRUE(saves->refused()) << harmed;
        EXPECT_STREQ(saves->refused()->textKey, OfflineGameModel::SAVE_OLDER_TEXT);

        // The good one stays until two more have been written.
        saves->store("no", {{"coins", 30}}, true);
        // Had the store of 30 moved the damaged file to PREVIOUS, 10 would be gone by now, and
        // this second harm would leave nothing to load.
        machine.storage.write(FILE, harmed);
        EXPECT_EQ(open()->loadSave("no").value("coins", 0), 10) << harmed;
    }
}

TEST_F(OfflineGameModelTest, WithoutAnyGoodSaveThePlayerIsToldAndBeginsAnew) {
    auto saves = open();
    saves->store("no", {{"coins", 10}}, true);
    saves->store("no", {{"coins", 20}}, true);
    machine.storage.write(FILE, "{");
    machine.storage.write(PREVIOUS, "{");

    saves = open();
    std::string told;
    // The listener has to be in place before loadSave, because the refusal is sent out during that
    // call.
    Listener listener = saves->on(OfflineGameModel::SAVE_REFUSED,
                                  [&](const SaveRefused& refused) { told = refused.textKey; });
    EXPECT_TRUE(saves->loadSave("no").empty());
    EXPECT_EQ(told, OfflineGameModel::SAVE_LOST_TEXT);
}

// Neither file is touched, whichever of them can't be read, and whatever the other one holds.
TEST_F(OfflineGameModelTest, ASaveThatCantBeReadNowIsThereAtTheNextStart) {
    // An empty `other` leaves the second file as it was stored, anything else replaces its text.
    // `coinsNow` is what can be loaded while the first file is unreadable, with 0 for nothing.
    const auto withBoth = [&](const char* unreadable, const std::string& other, int coinsNow) {
        SCOPED_TRACE(std::string(unreadable) + " " + other);
        open()->clearSave("no");
        auto saves = open();
        saves->store("no", {{"coins", 10}}, true);
        saves->store("no", {{"coins", 20}}, true);
        // This compares pointers and not text, so callers must pass FILE or PREVIOUS themselves
        // and no equal string.
        const char* otherFile = unreadable == FILE ? PREVIOUS : FILE;
        if (!other.empty())
            machine.storage.write(otherFile, other);
        const std::string before = text(otherFile);
        {
            // The file is unreadable just within this block. The check after it needs the file to
            // be readable again.
            UnreadableFile file(machine.storage.root() / unreadable);
            saves = open();
            EXPECT_EQ(saves->loadSave("no").value("coins", 0), coinsNow);
            ASSERT_TRUE(saves->refused());
            EXPECT_STREQ(saves->refused()->textKey, OfflineGameModel::SAVE_UNREADABLE_TEXT);
            // The notice is marked as told before anything is stored, so that a refusal found
            // further down would have to be a new one.
            saves->playerWasTold();
            // Both values of the last argument are tried, and store must return false for either.
            // The model still keeps the coins in memory, as the next check shows.
            for (int coins : {1, 2})
                EXPECT_FALSE(saves->store("no", {{"coins", coins}}, coins == 2)) << "nobody has it for good";
            EXPECT_EQ(saves->loadSave("no")["coins"], 2);
            // A minute leaves time for a delayed write, which must neither touch the other file
            // nor raise a new notice.
            clock.advance(60);
            settle();
            EXPECT_FALSE(saves->refused()) << "it is told once, and not taken for a full disk";
            EXPECT_EQ(text(otherFile), before);
        }
        // If FILE was the unreadable one, it still holds the second save, 20. In the last case
        // FILE was overwritten with "{", so PREVIOUS brings back 10.
        EXPECT_EQ(open()->loadSave("no").value("coins", 0), unreadable == FILE ? 20 : 10);
    };
    withBoth(FILE, "", 10);
    withBoth(FILE, "{", 0);
    withBoth(PREVIOUS, "{", 0);
}

// The game is killed again and again while it saves. What it had saved before is there each time.
TEST_F(OfflineGameModelTest, AKillLosesNothingThatWasSaved) {
    for (int round = 0; round < 12; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        pid_t game = fork();
        // The child never leaves its endless loop and so never returns into the test runner. The
        // kill below ends it.
        if (game == 0) {
            Clock time;
            Folder storage(machine.storage.root(), time);
            OfflineGameModel saves(storage, time, "salt");
            for (int coins = 1;; ++coins) {
                // The filling makes each save over 5000 bytes long, which gives the kill more of a
                // write to fall into. The number goes into the pipe after store has returned, so a
                // number that arrives stands for a finished save.
                saves.store("no", {{"coins", coins}, {"filling", std::string(5000, 'x')}}, true);
                (void)!write(pipes[1], &coins, sizeof coins);
            }
        }
        // The parent must give up its own writing end. Otherwise the reading loop below would
        // never see the end of the pipe and would block once the child is dead.
        close(pipes[1]);
        int saved = 0;
        ASSERT_EQ(read(pipes[0], &saved, sizeof saved), sizeof saved); // it has begun to save
        // The delay grows from 300 to 8000 microseconds over the twelve rounds, so the kills meet
        // different moments of the writing.
        usleep(300 + round * 700);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        // This empties the pipe, so `saved` ends up as the last number the child reported.
        while (read(pipes[0], &saved, sizeof saved) > 0) {
        }
        close(pipes[0]);

        auto saves = open();
        int coins = saves->loadSave("no").value("coins", 0);
        // The kill can fall between a finished save and its report. If 7 was the last number read,
        // 8 may already be on the disk, but 6 would be a loss.
        EXPECT_TRUE(coins == saved || coins == saved + 1) << coins << " instead of " << saved;
        EXPECT_FALSE(saves->refused());
        saves->clearSave("no");
    }
}

TEST_F(OfflineGameModelTest, AFullDiskIsTriedAgain) {
    std::filesystem::path folder = machine.storage.root() / "offline";
    // A plain file under the folder's name makes writes below it fail, which does the work of a
    // full disk.
    machine.storage.write("offline", "a file where the folder should be");
    auto saves = open();
    saves->store("no", {{"coins", 10}});
    settle();
    EXPECT_EQ(saves->loadSave("no")["coins"], 10);
    std::filesystem::remove(folder);
    clock.advance(1);
    settle();
    // A new model has nothing in memory, so 10 here proves that the write was tried again once the
    // obstacle was gone.
    EXPECT_EQ(open()->loadSave("no").value("coins", 0), 10);
}

}
