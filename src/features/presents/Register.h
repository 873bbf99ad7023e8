// The daily present, news and other rewards.
#pragma once

class SystemManager;

void registerPresents(SystemManager& systemManager);
