// The buttons, spinners and dialogs that every screen shares.
#pragma once

class SystemManager;

void registerHud(SystemManager& systemManager);
