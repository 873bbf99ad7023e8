// The dialogs that end a level.
#pragma once

class SystemManager;

void registerResults(SystemManager& systemManager);
