// The levels and the screen on which they are played.
#pragma once

class SystemManager;

void registerGame(SystemManager& systemManager);
