// The dialogs that sell coins, lives and offers.
#pragma once

class SystemManager;

void registerShop(SystemManager& systemManager);
