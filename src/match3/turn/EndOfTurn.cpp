// What happens after a move, once nothing matches any more: whatever acts by itself has its turn, and may
// start new cascades.
#include "match3/turn/LevelTurns.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"
#include "match3/board/machinery/ReedController.h"
#include "match3/board/machinery/TimerBombModel.h"
#include "match3/mechanics/obstacles/BugMoveCommand.h"
#include "match3/mechanics/obstacles/BugSpawnCommand.h"
#include "match3/mechanics/obstacles/FlyingCellsCommand.h"
#include "match3/mechanics/obstacles/GunsActivateCommand.h"
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"
#include "match3/mechanics/obstacles/WitchGunsActivateCommand.h"
#include "match3/turn/ShowCommand.h"

#include <algorithm>
#include <utility>

void LevelTurns::activateGuns() {
    if (!board().gunsController().hasGuns()) {
        endCascade();
        return;
    }
    ++_now.cascades;
    useCommand(std::make_shared<GunsActivateCommand>(), [this](bool anyShot) {
        // Guns may have charged others.
        if (anyShot && board().gunsController().hasActivatedGuns())
            activateGuns();
        else
            startFalling();
    });
}

void LevelTurns::resetGuns() {
    for (const auto& gun : board().gunsController().guns())
        gun->resetCharge();
    endCascade();
}

void LevelTurns::rotatePizzas() {
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->type() == GemTypes::PIZZA && !cell->isInClosedByDoorsArea())
            static_cast<PizzaGemModel*>(cell->gem())->rotate();
    next();
}

void LevelTurns::movePlatforms() {
    if (!board().platformsModel().hasAnyPlatformToMoveThisTurn()) {
        next();
        return;
    }
    ++_stepController.getStep(StepType::CHECK_GUN_ACTIVATE_STEP)->repeatCount;
    useCommand(std::make_shared<FlyingCellsCommand>(), [this](bool) { startFalling(); });
}

void LevelTurns::activateWitchGuns() {
    if (board().gunsController().hasWitchGuns())
        useCommand(std::make_shared<WitchGunsActivateCommand>(), [this](bool) { searchCombinations(); });
    else
        searchCombinations();
}

void LevelTurns::moveBugs() {
    if (_now.isBugMove) {
        next();
        return;
    }
    const bool hasBugs = std::ranges::any_of(board().cells(), [](const CellModel* cell) {
        return cell->gem() && cell->gem()->subType() == GemSubType::BUG;
    });
    // Witch guns may have left something to fall.
    if (!hasBugs)
        startFalling();
    else
        useCommand(std::make_shared<BugMoveCommand>(), [this](bool moved) {
            _now.isBugMove = moved;
            startFalling();
        });
}

void LevelTurns::spawnBugs() {
    if (board().hasGemModelGenerator() && board().gemModelGenerator().bugSpawnSettings())
        useCommand(std::make_shared<BugSpawnCommand>(), [this](bool) { next(); });
    else
        next();
}

void LevelTurns::growReeds() {
    const ReedController& reeds = board().reedController();
    if (reeds.hasAnyReed() && reeds.canGrowNow())
        useCommand(std::make_shared<ReedGeneratorCommand>(), [this](bool) { startFalling(); });
    else
        next();
}

void LevelTurns::moveField() {
    if (!board().longField().checkForMove() || !board().longField().moveNext()) {
        endCascade();
        return;
    }
    useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showWindowMove), [this](bool) {
        if (tell(BaseGameFieldEvent::GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD))
            startFalling();
    });
}

void LevelTurns::checkLoose() {
    if (board().count() <= 0 || board().timerBombModel().checkTimerBombsFinish())
        stopGame(BaseGameFieldEvent::GAME_IS_LOST);
    else
        next();
}

void LevelTurns::addGameCount(int count, bool goOn) {
    if (board().count() <= 0)
        board().setCount(board().count() + count);
    modifyTimerBombsCount(count);
    _now.isGameFinish = false;
    if (!tell(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE) || !goOn)
        return;
    resume();
    tell(BaseGameFieldEvent::ENABLE_TOUCHES);
}

// Timer bombs

void LevelTurns::collectTimerBombs() {
    _bombsInTurn.clear();
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->isBomb() && !cell->gem()->combinationReserved &&
            !cell->isInClosedByDoorsArea())
            _bombsInTurn.push_back(cell->gemPtr());
}

void LevelTurns::modifyTimerBombsCount(int delta) {
    for (const GemPtr& gem : _bombsInTurn)
        if (gem->isBomb() && !gem->combinationReserved)
            gem->setTimer(gem->timer() + delta);
}

// Those that went in this turn are not replaced before the next.
void LevelTurns::limitTimerBombs() {
    TimerBombModel& bombs = board().timerBombModel();
    const int gone = _prevTimerBombs - bombs.getTimerBombsCount();
    if (gone > 0 && bombs.timerBombsMax == _timerBombsMax)
        bombs.timerBombsMax = std::max(_timerBombsMax - gone, 0);
}

void LevelTurns::explodeAvailableBomb(std::function<void()> complete) {
    for (const GemPtr& gem : _bombsInTurn) {
        if (!gem->isBomb() || gem->combinationReserved)
            continue;
        gem->setTimer(gem->timer() - 1);
        if (gem->timer() >= 0)
            continue;
        if (_game.view)
            _game.view->showBombBlast(gem, std::move(complete));
        else
            complete();
        return;
    }
    board().context().warn("TQSwapGamePlayController.explodeAvailableBomb => warn: " +
                           std::to_string(_bombsInTurn.size()));
    complete();
}
