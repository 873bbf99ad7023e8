/*
 * Checks when log lines reach the storage and what is kept of the run before. The writer gathers
 * lines in memory until they exceed MAX_CHARACTERS, and when built it moves the last run's file to
 * the old name. The tests read both files past the writer, where "none" means that there is no
 * such file.
 */
#include "support/MobileLogWriter.h"

#include "core/TestCore.h"
#include "platform/basics/Report.h"

#include <gtest/gtest.h>

namespace {

struct MobileLogWriterTest : testing::Test, TestCore {
    std::string file(const char* name) { return machine.storage.readText(name).value_or("none"); }
    std::string log() { return file(MobileLogWriter::FILE_NAME); }
    std::string oldLog() { return file(MobileLogWriter::OLD_FILE_NAME); }
};

TEST_F(MobileLogWriterTest, LinesAreWrittenOnceThereAreMany) {
    MobileLogWriter writer(machine.storage);
    EXPECT_EQ(log(), "");
    EXPECT_EQ(oldLog(), "none");
    writer.writeBufferToFile(); // the date
    const std::string date = log();

    // Letters count, not their bytes.
    std::string half;
    // With its line break each half counts MAX_CHARACTERS / 2, so two of them just fill an even
    // limit and stay in memory. The break of the empty line is one more and writes them all. By
    // bytes a single half would nearly reach the limit.
    for (int i = 0; i < MobileLogWriter::MAX_CHARACTERS / 2 - 1; ++i)
        half += "я";
    writer.write(half);
    writer.write(half);
    EXPECT_EQ(log(), date);
    writer.write("");
    EXPECT_EQ(log(), date + half + "\n" + half + "\n\n");

    writer.write("few words");
    // getLogsData() gives what has been written, without the lines still held in memory.
    EXPECT_EQ(writer.getLogsData()->log->find("few words"), std::string::npos);
    writer.forceWriteToFile = true;
    // The flag takes effect with the next write, which also carries out the words held back before
    // it.
    writer.write("unseen");
    EXPECT_TRUE(log().ends_with("few words\nunseen\n"));
}

TEST_F(MobileLogWriterTest, TheRunBeforeIsKept) {
    machine.storage.write(MobileLogWriter::OLD_FILE_NAME, "long ago");
    { MobileLogWriter first(machine.storage); }
    // There was no log file to move, so the older one is not overwritten with nothing.
    EXPECT_EQ(oldLog(), "long ago");
    machine.storage.write(MobileLogWriter::FILE_NAME, "yesterday");
    MobileLogWriter second(machine.storage);
    EXPECT_EQ(second.getLogsData()->log, "");
    EXPECT_EQ(second.getLogsData()->oldLog, "yesterday");
}

TEST_F(MobileLogWriterTest, AFileThatCantBeWrittenIsToldOnceAndTheGameGoesOn) {
    machine.storage.write("data/log", "a file where the folder should be");
    Log::mobileLogWriter = std::make_shared<MobileLogWriter>(machine.storage);
    // The complaint about a failed write goes into the same log and so back to the writer. Were it
    // repeated for every failure, it would feed itself.
    setReporter([](const std::string& line) { Log::error("platform", line); });
    logged.lines.clear();
    for (int line = 0; line < 3; ++line)
        Log::log("test", std::string(MobileLogWriter::MAX_CHARACTERS / 2, 'x'));
    // Two lines with their breaks already exceed the limit and force a write that fails. Three
    // lines and one error make four.
    EXPECT_EQ(logged.lines.size(), 4u);

    machine.storage.remove("data/log");
    Log::writeBufferToFile();
    EXPECT_NE(log().find("[ERROR]"), std::string::npos); // the log says what it misses
}

}
