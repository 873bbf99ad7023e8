// Keeps touches from the whole game while somebody holds it. It comes back by itself when the last hold ends,
// so no screen can leave the game deaf:
//
//     _touchHold = TouchLock::hold("curtain");
#pragma once

#include <memory>
#include <string>

namespace TouchLock {

using Hold = std::shared_ptr<const std::string>;

[[nodiscard]] Hold hold(std::string who);
std::string holders(); // "curtain, login"; empty while the game can be touched

}
