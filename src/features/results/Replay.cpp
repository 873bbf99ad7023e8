/*
 * Asks canPay() whether the level can restart at once, and shows a BuyLife request otherwise.
 */
#include "features/results/Replay.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "player/DialogRequests.h"

void replayLevel(int level) {
    SystemManager& system = *SystemManager::getInstance();
    GameController& game = *system.getController<GameController>();
    if (game.canPay())
        return game.restartGame();
    const int levelType = system.getModel<LevelsModel>()->getLevelTypeById(level);
    // With isReplay set, BuyLifeDialog restarts the level after new lives instead of opening the
    // level's entry.
    system.dialogManager()->show(BuyLife{.level = level, .levelType = levelType, .isReplay = true});
}
