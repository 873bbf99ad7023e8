// What can be bought and won.
#pragma once

class SystemManager;

void registerGoods(SystemManager& systemManager);
