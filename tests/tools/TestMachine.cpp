/*
 * Gives tests a machine whose files lie in a temporary folder and whose phone answers at once,
 * with helpers that make a file unreadable or collect reports. The helpers work by lifetime: the
 * constructor changes something and the destructor puts it back.
 */
#include "tools/TestMachine.h"

#include "platform/basics/Report.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

// SDL would make an event of a signal to stop, and a run that was stopped would go on unseen.
[[maybe_unused]] static const int SIGNALS_STOP_TESTS = setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);

TemporaryFolder::TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "theatre-test-XXXXXX").string();
    // mkdtemp() writes the real name over the X's, so it needs a string that may be changed.
    path = mkdtemp(name.data());
}

TemporaryFolder::~TemporaryFolder() {
    // With an error code nothing is thrown, which would end the program in a destructor.
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

std::string contentOf(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

// A link to itself can't be followed, whoever asks. File permissions would not stop a test that runs as root.
UnreadableFile::UnreadableFile(std::filesystem::path file)
    : _file(std::move(file)),
      _aside(_file.string() + ".aside") {
    std::filesystem::rename(_file, _aside);
    // The target is the bare file name, which is looked up in the link's own folder and so leads
    // back to the link.
    std::filesystem::create_symlink(_file.filename(), _file);
}

UnreadableFile::~UnreadableFile() {
    EXPECT_TRUE(std::filesystem::is_symlink(_file)) << _file << " was moved or written over";
    std::filesystem::rename(_aside, _file);
}

ReportedLines::ReportedLines() {
    // The reporter keeps a pointer to this object, so the destructor has to take it away before
    // `lines` is gone.
    setReporter([this](const std::string& line) { lines.push_back(line); });
}

ReportedLines::~ReportedLines() {
    setReporter(nullptr);
}

bool ReportedLines::contains(std::string_view part) const {
    return std::any_of(lines.begin(), lines.end(),
                       [&](const std::string& line) { return line.find(part) != std::string::npos; });
}

TestMachine::TestMachine(const std::filesystem::path& root)
    : machine(clock, (root.empty() ? folder.path : root) / "install",
              (root.empty() ? folder.path : root) / "storage") {
    std::filesystem::create_directories(machine.install.root());
    machine.network.pretend(NetworkType::WIFI);
    // Each alert is answered at once with 0, so no test waits for a player.
    machine.phone.setAlerts([](const Alert&) { return 0; });
    machine.phone.setBrowser([](const std::string&) { return true; });
}

// What has just finished may start something new, so all is looked at again until one round leaves
// nothing under way.
void TestMachine::settle() {
    do {
        machine.storage.finishWork();
        machine.install.finishWork();
        if (machine.http.running() > 0)
            machine.http.wait(0.05);
        clock.advance(0);
    } while (machine.http.running() > 0 || machine.storage.working() || machine.install.working());
}
