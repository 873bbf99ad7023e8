// Other games that the player may try.
#pragma once

class SystemManager;

void registerPromo(SystemManager& systemManager);
