#include "features/results/Replay.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

void replayLevel(int level) {
    SystemManager& system = *SystemManager::getInstance();
    const MePlayerModel& player = system.getController<PlayerController>()->mePlayerModel();
    if (player.hasLife() || player.isInfiniteLife())
        return system.getController<GameController>()->restartGame();
    const int levelType = system.getModel<LevelsModel>()->getLevelTypeById(level);
    system.dialogManager()->show(BuyLife{.level = level, .levelType = levelType, .isReplay = true});
}
