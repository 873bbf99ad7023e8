// What friends send each other.
#pragma once

class SystemManager;

void registerSocial(SystemManager& systemManager);
