// What the game shows and asks by itself: on the map, after a pause, after a win.
#pragma once

class SystemManager;

void registerPrompts(SystemManager& systemManager);
