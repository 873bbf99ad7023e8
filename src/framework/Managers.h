// All managers of the framework.
#pragma once

class SystemManager;

// Before the registry is initialised. They are initialised, and end, in the order of the list in
// Managers.cpp.
void addManagers(SystemManager& systemManager);
