// Makes the console fit for fingers, keeps it along the top of the screen and fills its menus.
#pragma once

#include "platform/basics/Event.h"

class DebugConsole;
class SystemManager;

class ConsoleController {
public:
    ConsoleController(SystemManager& systemManager, DebugConsole& console);

private:
    void placeConsole();
    void listDialogs();

    SystemManager& _systemManager;
    DebugConsole& _console;
    Listener _resize;
};
