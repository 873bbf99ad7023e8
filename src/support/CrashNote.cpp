#include "support/CrashNote.h"

#include "core/Log.h"
#include "platform/machine/Files.h"

#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <sstream>
#include <unistd.h>

namespace {

constexpr const char* PLAYER = "player ";

char notePath[PATH_MAX];
char playerLine[256];
char signalStack[256 * 1024]; // the game's own stack may be what has run out

void leaveNote(int signal) {
    constexpr unsigned PATIENCE_SECONDS = 2;
    alarm(PATIENCE_SECONDS);
    if (const int file = open(notePath, O_WRONLY | O_CREAT | O_TRUNC, 0600); file >= 0) {
        const char number[] = {static_cast<char>('0' + signal / 10), static_cast<char>('0' + signal % 10),
                               '\n'};
        if (write(file, number, sizeof number) > 0 && write(file, playerLine, strlen(playerLine)) >= 0)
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

void CrashNote::setPlayer(const std::string& network, const std::string& id) {
    std::snprintf(playerLine, sizeof playerLine, "%s%s %s\n", PLAYER, network.c_str(), id.c_str());
}

std::optional<CrashNote> CrashNote::read(const Folder& storage) {
    std::istringstream note(storage.readText(FILE_NAME).value_or(""));
    int signal = 0;
    if (!(note >> signal >> std::ws))
        return std::nullopt;
    std::string network, userID;
    std::vector<std::string> symbols;
    for (std::string line; std::getline(note, line);)
        if (line.starts_with(PLAYER))
            std::istringstream(line.substr(strlen(PLAYER))) >> network >> userID;
        else
            symbols.push_back(line);
    return CrashNote{signal, network, userID, CallStack(symbols)};
}
