/*
 * Reads the facts about the device once, when the phone is made, and afterwards shows alerts and
 * opens addresses outside the game. An alert is first queued on the clock; the queued step then
 * asks either the function from `setAlerts` or the system's modal window, and hands the button's
 * index to the alert's `done`. While that window is open, an object on the stack changes how the
 * process reacts to SIGINT and SIGTERM.
 */
#include "platform/phone/Phone.h"

#include "platform/basics/Codec.h"

#include <SDL.h>
#include <algorithm>
#include <csignal>
#include <fstream>
#include <pthread.h>
#include <sys/prctl.h>
#include <sys/utsname.h>
#include <unistd.h>

static std::string systemLanguage() {
    std::string language = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        // A three-letter code such as "fil" is passed over and leaves "en" standing.
        if (locales->language && std::string_view(locales->language).size() == 2)
            language = locales->language;
        SDL_free(locales);
    }
    return language;
}

// Sixteen digits, like a phone's. They can't be turned back into what they are made of.
static std::string deviceId(const std::string& appId) {
    std::string machine;
    std::getline(std::ifstream("/etc/machine-id"), machine);
    char host[256] = "";
    // The array starts out zeroed and its last byte is never offered, so a host name that is cut
    // short still ends in a zero.
    if (machine.empty() && gethostname(host, sizeof host - 1) == 0)
        machine = host + std::to_string(getuid());
    return sha1(appId + machine).substr(0, 16);
}

Phone::Phone(Clock& clock) : _clock(clock) {
    utsname system;
    uname(&system);
    facts.systemVersion = system.release;
    facts.systemText = std::string(system.sysname) + " " + system.release;
    facts.processor = system.machine;
    facts.language = systemLanguage();
    // Takes the `appId` of this moment, the default one. Changing `facts.appId` later leaves the
    // id as it is.
    facts.deviceId = deviceId(facts.appId);
    // SDL counts in megabytes: 8192 becomes 8589934592 bytes. The cast comes before the shift
    // because an `int` would overflow.
    facts.memory = static_cast<uint64_t>(SDL_GetSystemRAM()) << 20;
}

bool Phone::supportsAlerts() const {
    const char* driver = SDL_GetCurrentVideoDriver();
    std::string_view screen = driver ? driver : "";
    return _answerAlert || (!screen.empty() && screen != "offscreen" && screen != "dummy");
}

namespace {

// While the system's own window is open, nobody looks at the request to end that SDL makes of these signals.
// So they end the game themselves, and with it the process that SDL opens the window from.
class EndingSignals {
public:
    EndingSignals() {
        // A fork handler can't be taken back, so the static registers it a single time. It runs in
        // the child after every fork, and the flag limits it to forks made while the window is
        // open.
        static const int once = pthread_atfork(nullptr, nullptr, [] {
            if (isWindowOpen)
                prctl(PR_SET_PDEATHSIG, SIGTERM);
        });
        static_cast<void>(once);
        isWindowOpen = true;
        for (auto& [signal, before] : _handlers)
            before = std::signal(signal, SIG_DFL);
    }
    ~EndingSignals() {
        for (const auto& [signal, before] : _handlers)
            std::signal(signal, before);
        isWindowOpen = false;
    }
    EndingSignals(const EndingSignals&) = delete;

private:
    static inline bool isWindowOpen = false;
    std::pair<int, void (*)(int)> _handlers[2]{{SIGINT, nullptr}, {SIGTERM, nullptr}};
};

}

// Shows the system's own window and waits for a button. Closing it counts as the last one.
static int askInWindow(const Alert& alert) {
    std::vector<SDL_MessageBoxButtonData> buttons;
    int last = static_cast<int>(alert.buttons.size()) - 1;
    for (int index = 0; index <= last; ++index) {
        // A single button is both first and last, and gets both keys.
        Uint32 keys = (index == 0 ? SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT : 0) |
                      (index == last ? SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT : 0);
        buttons.push_back({keys, index, alert.buttons[index].c_str()});
    }
    SDL_MessageBoxData box{};
    box.title = alert.title.c_str();
    box.message = alert.text.c_str();
    box.numbuttons = last + 1;
    box.buttons = buttons.data();
    // Stays -1 when the window closes without a button; that and a failure to show it both give
    // `last`.
    int pressed = -1;
    // Lives until the result is worked out, then puts the former handlers back.
    const EndingSignals endAtOnce;
    return SDL_ShowMessageBox(&box, &pressed) == 0 && pressed >= 0 ? pressed : last;
}

void Phone::alert(Alert alert) {
    if (!supportsAlerts())
        return;
    auto show = [this, alert = std::move(alert)] {
        int button = _answerAlert ? _answerAlert(alert) : askInWindow(alert);
        if (alert.done)
            alert.done(button);
    };
    _clock.call(0, _alive.guard(std::move(show)));
}

bool Phone::openAddress(std::string_view address) {
    std::string scheme(address.substr(0, address.find(':') + 1)); // empty without a colon
    std::transform(scheme.begin(), scheme.end(), scheme.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    if (scheme != "http:" && scheme != "https:" && scheme != "mailto:" && scheme != "market:")
        return false;
    // A view need not end in a zero, which SDL's C string must.
    std::string text(address);
    return _openAddress ? _openAddress(text) : SDL_OpenURL(text.c_str()) == 0;
}
