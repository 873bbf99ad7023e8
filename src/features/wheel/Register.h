// The wheel of fortune.
#pragma once

class SystemManager;

void registerWheel(SystemManager& systemManager);
