// The first screen, and the offer to log in.
#pragma once

class SystemManager;

void registerStart(SystemManager& systemManager);
