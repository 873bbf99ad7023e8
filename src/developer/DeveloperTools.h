// What lies over the game for those who make it: the console in every build, and in a developer's build the
// cheat panel too. Both hear the log from the first line on.
#pragma once

#include <memory>
#include <string>

class ConsoleController;
class DebugConsole;
class MobileCheatPanel;
class Stage;
class SystemManager;

class DeveloperTools {
public:
    DeveloperTools(Stage& stage, std::string consoleKeys);
    ~DeveloperTools();

    void init(SystemManager& systemManager); // once the game's services are registered

private:
    std::shared_ptr<DebugConsole> _console;
    std::unique_ptr<ConsoleController> _consoleController;
    std::unique_ptr<MobileCheatPanel> _cheatPanel;
};
