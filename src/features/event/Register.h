// Timed events with maps and rewards of their own.
#pragma once

class SystemManager;

void registerEvent(SystemManager& systemManager);
