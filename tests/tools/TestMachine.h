// A machine for tests: a clock turned by hand, a temporary folder, a network that is there.
#pragma once

#include "platform/machine/Machine.h"

#include <string>
#include <vector>

struct TemporaryFolder {
    TemporaryFolder();
    ~TemporaryFolder();
    std::filesystem::path path;
};

// Nothing where there is no such file.
std::string contentOf(const std::filesystem::path& file);

// A file that is there and can't be read, as when a phone is short of something, until this object ends.
struct UnreadableFile {
    explicit UnreadableFile(std::filesystem::path file);
    ~UnreadableFile(); // fails the test if anything was written over it

private:
    std::filesystem::path _file, _aside;
};

// What the platform reported during the life of this object.
struct ReportedLines {
    ReportedLines();
    ~ReportedLines();
    bool contains(std::string_view part) const;
    std::vector<std::string> lines;
};

struct TestMachine {
    // With a `root` of its own, what is stored outlives the machine.
    explicit TestMachine(const std::filesystem::path& root = {});

    // Steps the clock until no transfer and no file is under way, without letting game time pass.
    void settle();

    TemporaryFolder folder; // with "install" and "storage" in it
    ReportedLines reported;
    Clock clock;
    Machine machine;
};
