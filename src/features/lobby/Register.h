// The map of all levels.
#pragma once

class SystemManager;

void registerLobby(SystemManager& systemManager);
