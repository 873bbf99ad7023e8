// The dialogs that invite friends and ask them for help.
#pragma once

class SystemManager;

void registerFriends(SystemManager& systemManager);
