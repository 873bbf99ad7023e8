#include "tools/KillEverywhere.h"

#include "tools/TestMachine.h"

#include <fcntl.h>
#include <stdexcept>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

static int namesUntilKill = -1; // never

extern "C" int rename(const char* from, const char* to) noexcept {
    if (namesUntilKill >= 0 && namesUntilKill-- == 0)
        _exit(9);
    return static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

void killAfterNames(int names) {
    namesUntilKill = names;
}

static void replace(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

void killEverywhere(const std::filesystem::path& folder, const std::function<void()>& run,
                    const std::function<void(int names)>& check) {
    constexpr int MOST = 500;
    const TemporaryFolder before;
    replace(folder, before.path);
    bool wasKilled = true;
    for (int names = 0; wasKilled; names++) {
        replace(before.path, folder);
        const pid_t child = fork();
        if (child == 0) {
            killAfterNames(names);
            run();
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        wasKilled = WIFEXITED(status) && WEXITSTATUS(status) == 9;
        if ((!wasKilled && status != 0) || names == MOST)
            throw std::runtime_error("the game did not end as it should");
        check(names);
    }
    replace(before.path, folder);
}
