/*
 * Reads the facts that the machine holds of the phone on each call and brings them into the form
 * that statistics expect. Empty facts end as "UNKNOWN".
 */
#include "statistics/DeviceInfo.h"

#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"

#include <sstream>

namespace DeviceInfo {

namespace {

const PhoneFacts& facts() {
    return Machine::current().phone.facts;
}

std::string orUnknown(const std::string& fact) {
    return fact.empty() ? "UNKNOWN" : fact;
}

// Of a text such as "Linux 6.1.0".
std::string wordOfSystem(int index) {
    std::istringstream words(facts().systemText);
    std::string word;
    // Reads index + 1 words and keeps the last: of "Linux 6.1.0", index 0 gives "LINUX" and index
    // 1 "6.1.0". Too few words give an empty text.
    for (; index >= 0; --index)
        if (!(words >> word))
            return "";
    return StringUtil::upperCase(word);
}

}

std::string manufacturer() {
    return orUnknown(StringUtil::upperCase(facts().manufacturer));
}

std::string deviceName() {
    return orUnknown(StringUtil::upperCase(facts().model));
}

std::string operatingSystem() {
    constexpr std::pair<const char*, const char*> SYSTEMS[] = {
        {"WINDOWS", "WINDOWS"}, {"OSX", "MAC"},     {"LINUX", "LINUX"},          {"IOS", "IOS"},
        {"ANDROID", "ANDROID"}, {"FIREOS", "FIRE"}, {"BLACKBERRY", "BLACKBERRY"}};
    const std::string own = StringUtil::upperCase(facts().system);
    // The system's own name decides if there is one. Only without it is the text's first word
    // compared, so "Mac ..." becomes "OSX". An own name outside the table gives "UNKNOWN" without
    // a look at the text.
    for (const auto& [name, firstWord] : SYSTEMS)
        if (own.empty() ? wordOfSystem(0) == firstWord : own == name)
            return name;
    return "UNKNOWN";
}

std::string operatingSystemVersion() {
    return orUnknown(facts().systemVersion.empty() ? wordOfSystem(1) : facts().systemVersion);
}

std::string systemMobile() {
    return orUnknown(facts().carrier);
}

}
