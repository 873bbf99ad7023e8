// The dialogs that give and sell boosters and charges of skills.
#pragma once

class SystemManager;

void registerBoosters(SystemManager& systemManager);
