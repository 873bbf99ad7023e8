// The phone's services.
#pragma once

class SystemManager;

void registerServices(SystemManager& systemManager);
