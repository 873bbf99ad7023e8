// Boosters and heroes' skills: they play like a move but count none, and only guns and the next screen
// follow.
#include "match3/board/GunEntitiesController.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "match3/turn/TQSwapGamePlayController.h"

#include <utility>

bool TQSwapGamePlayController::runBoosterOrSkillCommand(std::shared_ptr<BaseBoosterCommand> command) {
    if (!_session || !tell(BaseGameFieldEvent::CASCADE_BEGIN))
        return false;
    if (!_now.isWaiting || isSwapping())
        return false;
    _now.isWaiting = false;
    _now.lockBoosters = true;
    _session->commands->clearCurrentQueue();
    _boosterCancel = command->on(BoosterEvent::CANCEL, [this] { cancelBooster(); });
    const BaseBoosterCommand& booster = *command;
    useCommand(std::move(command), [this, &booster](bool) {
        if (!booster.isCanceled())
            applyBoosterComplete();
    });
    return true;
}

void TQSwapGamePlayController::addBoosterType(const std::string& id,
                                              std::function<std::shared_ptr<BaseBoosterCommand>()> make) {
    _boosterTypes.try_emplace(id, std::move(make));
}

bool TQSwapGamePlayController::runBoosterOrSkillCommand(const std::string& id) {
    const auto found = _boosterTypes.find(id);
    return found != _boosterTypes.end() && runBoosterOrSkillCommand(found->second());
}

void TQSwapGamePlayController::applyBoosterComplete() {
    if (!tell(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE))
        return;
    _now.isBoosterApply = true;
    lockTouches(true);
    _boosterStepController.reset();
    startFalling();
}

void TQSwapGamePlayController::cancelBooster() {
    _boosterStepController.reset();
    lockTouches(false);
    _now.lockBoosters = false;
    if (tell(BaseGameFieldEvent::GAME_BOOSTER_USE_COMPLETE) && tell(BaseGameFieldEvent::ENABLE_TOUCHES))
        startTurn();
}

void TQSwapGamePlayController::nextBoosterStep() {
    if (_boosterStepController.runNextStaticStep())
        return;
    _now.isBoosterApply = false;
    completeCascade();
}
