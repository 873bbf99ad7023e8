// The player and their friends.
#pragma once

class SystemManager;

void registerPlayer(SystemManager& systemManager);
