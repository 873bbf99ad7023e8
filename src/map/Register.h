// The lands with their secret paths and chests.
#pragma once

class SystemManager;

void registerMap(SystemManager& systemManager);
