// The ids by which the game's maker knows this device.
#pragma once

#include <string>

namespace MobileDeviceModel {

const std::string& tovuID(); // the phone's own, the same after every installation
std::string tovuUniqueID();  // of this installation: made by chance once, and kept

// Padded, "1.26.5" is "1026005", so that a later version is a larger number.
std::string getVersion(bool isPadded = true);
int versionNumber(std::string_view version);

}
