/*
 * Replaces the C library's rename() for the whole test program, so that a test can end the process
 * before a chosen rename, let chosen renames fail, or copy a folder after each one. The globals
 * below hold what the replacement does next. killEverywhere() sets the countdown in forked
 * children only, while copyAfterEveryChange() stays in this process and installs a callback that
 * runs under the `renaming` lock.
 */
#include "tools/KillEverywhere.h"

#include "tools/TestMachine.h"

#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <mutex>
#include <set>
#include <stdexcept>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

static int renamesUntilKill = -1; // never
static std::function<bool(const std::string& to)> isFailing;
static std::atomic<bool> isCopying;
static std::mutex renaming; // while the folder is copied, no other thread changes it
static std::function<void(const std::filesystem::path& to)> afterRename;

// Takes the place of the C library's rename() in every test program that uses this file.
extern "C" int rename(const char* from, const char* to) noexcept {
    // With 2, two calls pass and bring the count to 0, and the third ends the process before it
    // changes anything. _exit() runs no destructors or exit handlers, much as in a real kill.
    if (renamesUntilKill >= 0 && renamesUntilKill-- == 0)
        _exit(9);
    if (isFailing && isFailing(to)) {
        errno = ENOSPC;
        return -1;
    }
    // Goes straight to the kernel, since a call of rename() would come back to this function.
    const auto reallyRename = [&] {
        return static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
    };
    if (!isCopying)
        return reallyRename();
    // Held until the callback is done, so the callback must not rename anything itself: it would
    // wait for its own lock.
    const std::lock_guard alone(renaming);
    const int result = reallyRename();
    if (result == 0 && afterRename)
        afterRename(to);
    return result;
}

void killAfterRenames(int renames) {
    renamesUntilKill = renames;
}

void failRenames(std::function<bool(const std::string& to)> chooses) {
    isFailing = std::move(chooses);
}

static void replace(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

void killEverywhere(const std::filesystem::path& folder, const std::function<void()>& run,
                    const std::function<void(int renames)>& check) {
    constexpr int MOST = 500;
    const TemporaryFolder before;
    replace(folder, before.path);
    bool wasKilled = true;
    // A run with three renames is killed at 0, 1 and 2 and ends by itself at 3, so `check` also
    // sees the finished state once.
    for (int renames = 0; wasKilled; renames++) {
        replace(before.path, folder);
        const pid_t child = fork();
        if (child == 0) {
            setenv("TMPDIR", folder.c_str(), 1); // a killed process clears nothing away
            killAfterRenames(renames);
            run();
            // The child must not return into the test runner, which goes on in the parent.
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        wasKilled = WIFEXITED(status) && WEXITSTATUS(status) == 9;
        if ((!wasKilled && status != 0) || renames == MOST)
            throw std::runtime_error("the game did not end as it should");
        check(renames);
    }
    replace(before.path, folder);
}

// Files are only renamed one at a time, so one that is removed during a copy makes it begin anew.
static void copyWhole(const std::filesystem::path& from, const std::filesystem::path& to) {
    using std::filesystem::copy_options;
    std::error_code problem;
    do {
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, copy_options::recursive | copy_options::copy_symlinks, problem);
    } while (problem == std::errc::no_such_file_or_directory);
    if (problem)
        throw std::filesystem::filesystem_error("the folder can't be copied", from, to, problem);
}

std::vector<std::filesystem::path> copyAfterEveryChange(const std::filesystem::path& folder,
                                                        const std::filesystem::path& copies,
                                                        const std::function<void()>& run,
                                                        const TellOfFolder& tell) {
    struct Copying {
        explicit Copying(decltype(afterRename) copy) { set(std::move(copy)); }
        // Runs even if `run` throws, and the lock in set() waits for a copy that is still being
        // made.
        ~Copying() { set(nullptr); }
        static void set(decltype(afterRename) copy) {
            const std::lock_guard alone(renaming);
            isCopying = copy != nullptr;
            afterRename = std::move(copy);
        }
    };
    std::vector<std::filesystem::path> made;
    std::set<std::string> tales;
    // The tale from before the run counts as known, so a rename that leaves it as it was makes no
    // copy.
    if (tell)
        tales.insert(tell(folder));
    {
        const Copying copying([&](const std::filesystem::path& changed) {
            if (tell && !tales.insert(tell(folder)).second)
                return;
            std::string name =
                std::to_string(made.size()) + " " + changed.lexically_relative(folder).string();
            std::ranges::replace(name, '/', ' ');
            made.push_back(copies / name);
            copyWhole(folder, made.back());
        });
        run();
    }
    return made;
}
