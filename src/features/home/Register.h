// Where the heroes live and learn.
#pragma once

class SystemManager;

void registerHome(SystemManager& systemManager);
