#include "support/CrashNote.h"

#include "core/Log.h"
#include "platform/machine/Files.h"

#include <csignal>
#include <fcntl.h>
#include <sstream>
#include <unistd.h>

namespace {

char notePath[PATH_MAX];
char signalStack[256 * 1024]; // the game's own stack may be what has run out

void leaveNote(int signal) {
    constexpr unsigned PATIENCE_SECONDS = 2;
    alarm(PATIENCE_SECONDS);
    if (const int file = open(notePath, O_WRONLY | O_CREAT | O_TRUNC, 0600); file >= 0) {
        const char number[] = {static_cast<char>('0' + signal / 10), static_cast<char>('0' + signal % 10),
                               '\n'};
        if (write(file, number, sizeof number) > 0)
            writeCallSymbols(file, __builtin_return_address(0));
        close(file);
    }
    // Writing the log allocates and may hang on a broken heap, so it comes last and the alarm ends it.
    Log::writeBufferToFile();
    raise(signal);
}

}

void CrashNote::leaveOnFatalSignals(const Folder& storage) {
    std::snprintf(notePath, sizeof notePath, "%s", (storage.root() / FILE_NAME).c_str());
    writeCallSymbols(-1, nullptr); // the first call loads the unwinder, which a handler must not do

    const stack_t stack{.ss_sp = signalStack, .ss_size = sizeof signalStack};
    sigaltstack(&stack, nullptr);
    struct sigaction action = {};
    action.sa_handler = leaveNote;
    action.sa_flags = SA_ONSTACK | SA_RESETHAND;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        sigaction(signal, &action, nullptr);
}

std::optional<CrashNote> CrashNote::take(Folder& storage) {
    if (!storage.exists(FILE_NAME))
        return std::nullopt;
    std::istringstream note(storage.readText(FILE_NAME).value_or(""));
    storage.remove(FILE_NAME);
    int signal = 0;
    if (!(note >> signal >> std::ws))
        return std::nullopt;
    std::vector<std::string> symbols;
    for (std::string line; std::getline(note, line);)
        symbols.push_back(line);
    return CrashNote{signal, CallStack(symbols)};
}
