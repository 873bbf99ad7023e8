// What the game comes with and a server may change: the shop's goods, the heroes, their resources, the chests
// and the side paths of the map. Each feature hears of it as if the server had told it, by the name of its
// section.
#pragma once

#include <functional>

class SystemManager;

// Calls back once, when the pack has been read.
void loadDefaultConfigs(SystemManager& systemManager, std::function<void()> done);
