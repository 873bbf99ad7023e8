// The heroes, and the controllers of the board that their skills work on.
#pragma once

class SystemManager;

void registerHeroes(SystemManager& systemManager);
