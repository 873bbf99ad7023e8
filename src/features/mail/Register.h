// The player's letters.
#pragma once

class SystemManager;

void registerMail(SystemManager& systemManager);
