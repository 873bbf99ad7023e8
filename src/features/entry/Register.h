// The dialogs that open a level.
#pragma once

class SystemManager;

void registerEntry(SystemManager& systemManager);
