/*
 * Gathers facts about the player, the device and the build into a fixed list of lines, logs them
 * one by one and returns them joined. The log and the returned text come from the same list but
 * differ in the line with the player's id, which is masked in the log.
 */
#include "app/StartHeader.h"

#include "app/Version.h"
#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "platform/machine/Machine.h"

std::string logStartHeader() {
    auto launched = [](const char* name) {
        std::string value = AppConfig::launch(name);
        // The mask below relies on this very word to tell a missing id from a real one.
        return value.empty() ? std::string("undefined") : value;
    };
    const PhoneFacts& phone = Machine::current().phone.facts;
    const std::string id = "userID: ";
    const std::string lines[] = {
        std::string(88, '='),
        id + launched("userID"),
        "AB: " + launched("ab_test"),
        "userAgent: " + launched("userAgent"),
        "cpuArchitecture: " + phone.processor,
        "Screen resolution: " + std::to_string(phone.screenWidth) + "x" + std::to_string(phone.screenHeight),
        "OS: " + phone.systemText,
        std::string("hasAudio: ") + (phone.hasAudio ? "true" : "false"),
        "hasMP3: true",
        std::string("Runtime: ") + Version::RUNTIME,
        std::string(88, '-'),
        std::string("AppVersion: ") + Version::VERSION + "." + Version::REVISION +
            ", time: " + Version::BUILD_TIMESTAMP + ", core v. " + Version::FRAMEWORK_VERSION,
        std::string(88, '='),
    };
    std::string text;
    for (const std::string& line : lines) {
        // An id of 42 is logged as "userID: ***", while "userID: undefined" stays as it is.
        Log::log("main", "StartHeader",
                 line.starts_with(id) && !line.ends_with("undefined") ? id + "***" : line);
        text += "\n" + line;
    }
    return text;
}
