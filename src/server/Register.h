// The game server, and the save that stands in for it.
#pragma once

class SystemManager;

void registerServer(SystemManager& systemManager);
