// What the game comes with and a server may change: the shop's goods, the heroes, their resources, the chests
// and the side paths of the map. Each feature hears of it as if the server had told it, by the name of its
// section.
#pragma once

#include <functional>

class Listener;
class SystemManager;

// Calls back once, when the pack has been read.
// While `loginListener` stands, the save of everybody who logs in later is completed too.
void loadDefaultConfigs(SystemManager& systemManager, Listener& loginListener, std::function<void()> done);
