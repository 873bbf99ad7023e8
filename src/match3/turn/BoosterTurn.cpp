// Boosters and heroes' skills: they play like a move but count none, and only guns and the next screen
// follow.
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "match3/turn/LevelTurns.h"

#include <utility>

bool LevelTurns::runBooster(std::shared_ptr<BaseBoosterCommand> command) {
    if (!tell(BaseGameFieldEvent::CASCADE_BEGIN) || !_now.isWaiting || isSwapping())
        return false;
    _now.isWaiting = false;
    _now.lockBoosters = true;
    _commands->clearCurrentQueue();
    // Listens before the command is queued, because it may start, and even be cancelled, inside
    // `useCommand`.
    _boosterCancel = command->on(BoosterEvent::CANCEL, [this] { cancelBooster(); });
    // A plain reference is enough, as the queue holds the command while its callback runs. A
    // shared pointer in the callback would make the command own itself.
    const BaseBoosterCommand& booster = *command;
    useCommand(std::move(command), [this, &booster](bool) {
        if (!booster.isCanceled())
            applyBoosterComplete();
    });
    return true;
}

void LevelTurns::applyBoosterComplete() {
    if (!tell(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE))
        return;
    _now.isBoosterApply = true;
    lockTouches(true);
    // Back to the first step before anything falls, so `nextBoosterStep` does not go on where an
    // earlier booster stopped.
    _boosterStepController.reset();
    startFalling();
}

void LevelTurns::cancelBooster() {
    _boosterStepController.reset();
    lockTouches(false);
    _now.lockBoosters = false;
    if (tell(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE) && tell(BaseGameFieldEvent::ENABLE_TOUCHES))
        startTurn();
}

void LevelTurns::nextBoosterStep() {
    // False at the end of the sequence, but also when a step answers false; either one closes the
    // booster's cascade.
    if (_boosterStepController.runNextStaticStep())
        return;
    _now.isBoosterApply = false;
    completeCascade();
}
