// What the statistics hear of a start: on which device, by whom, and how long it took.
#pragma once

class SystemManager;

namespace StartStatistics {

void trackGameStarted(SystemManager& systemManager, int seconds);
void trackDevice(SystemManager& systemManager, int framesPerSecond);

}
