// The device as statistics and letters to support name it: in capitals, and "UNKNOWN" where it doesn't say.
#pragma once

#include <string>

namespace DeviceInfo {

std::string manufacturer();
std::string deviceName();
std::string operatingSystem(); // "ANDROID", "IOS", "LINUX" or one of a few more
std::string operatingSystemVersion();
std::string systemMobile(); // the carrier, as it names itself

}
