// The map of all levels.
#include "core/SystemManager.h"
#include "features/lobby/LobbyScreen.h"
#include "framework/dialogs/ScreenManager.h"

void registerLobby(SystemManager& systemManager) {
    systemManager.screenManager()->bind<LobbyScreen>();
}
