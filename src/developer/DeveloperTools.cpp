/*
 * Hangs a console into the log at once and leaves what needs the game's services to init. In a
 * developer's build the cheat panel is made after the console, and its constructor puts its own
 * log window into Log::console instead.
 */
#include "developer/DeveloperTools.h"

#include "core/config/AppConfig.h"
#include "developer/cheats/MobileCheatPanel.h"
#include "developer/console/ConsoleController.h"
#include "developer/console/DebugConsole.h"

DeveloperTools::DeveloperTools(Stage& stage, std::string consoleKeys)
    : _console(std::make_shared<DebugConsole>(stage, std::move(consoleKeys))) {
    Log::console = _console;
    if (AppConfig::isDevVersion())
        _cheatPanel = std::make_unique<MobileCheatPanel>(stage);
}

DeveloperTools::~DeveloperTools() {
    Log::console.reset();
}

void DeveloperTools::init(SystemManager& systemManager) {
    _consoleController = std::make_unique<ConsoleController>(systemManager, *_console);
    if (_cheatPanel)
        _cheatPanel->init(systemManager);
}
