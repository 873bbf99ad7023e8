// The one list of everything that the game is made of: whoever writes a service, a screen or a dialog adds a
// line there.
#pragma once

class SystemManager;

void registerEverything(SystemManager& systemManager);
