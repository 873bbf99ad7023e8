// Has every room register its services and dialogs. The features are those of src/rooms.cmake.
#pragma once

class SystemManager;

void registerEverything(SystemManager& systemManager);
