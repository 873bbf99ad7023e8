// The one list of everything that the game is made of: whoever writes a new feature adds a line there.
#pragma once

class SystemManager;

void registerEverything(SystemManager& systemManager);
