// What happens when a level is won: the moves left turn into special gems, and everything special goes off
// before the win is said.
#include "match3/turn/LevelTurns.h"

#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/LongField.h"
#include "match3/turn/BonusRoundCommands.h"
#include "match3/turn/ShowCommand.h"
#include "match3/turn/TQSwapGamePlayController.h"

bool LevelTurns::checkWin() {
    for (const ObjectivePtr& objective : std::vector(board().objectives()))
        while (objective->needUpdateVisualCount())
            objective->updateVisualCount();
    // Whoever saw the last one may have left the level.
    if (_isOver)
        return true;
    _now.isWinGame = _now.isWinGame || isVictory();
    if (!_now.isWinGame)
        return false;
    if (board().countAfterWin() < 0) {
        board().saveCount();
        if (!tell(TQSwapGamePlayController::GOALS_REACHED))
            return true;
    }
    celebrate();
    return true;
}

bool LevelTurns::isVictory() {
    if (board().levelType() == LevelType::ERA_OF_TRANSITION) {
        if (!board().bossLevelModel())
            board().context().warn("No Boss Model!");
        return board().bossLevelModel() && board().bossLevelModel()->isKilled();
    }
    for (const ObjectivePtr& objective : board().objectives())
        if (objective->percentComplete() < 1)
            return false;
    // On an earlier screen this also asks for the way to the next.
    const bool isLast = board().longField().checkLastScreen();
    return isLast || board().levelType() == LevelType::FULL_DOWN_ELEMENTS;
}

// Comes back after each cascade of the round.
void LevelTurns::celebrate() {
    if (_now.isAllSupersDestroyed || _now.cascades > MAX_CASCADES) {
        useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showVictory),
                   [this](bool) { stopGame(BaseGameFieldEvent::GAME_IS_WON); });
    } else if (board().count() <= 0) {
        activateAllSupers();
    } else if (_now.isBonusGame) {
        createBombs();
    } else if (tell(BaseGameFieldEvent::START_COOLZUNT)) {
        useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showBonusTime), [this](bool) {
            _now.isBonusGame = true;
            createBombs();
        });
    }
}

void LevelTurns::createBombs() {
    useCommand(std::make_shared<CreateBombsAndLinearCommand>(), [this, moves = board().count()](bool) {
        if (board().count() < moves)
            _now.cascades = 0;
        activateAllSupers();
    });
}

void LevelTurns::activateAllSupers() {
    useCommand(std::make_shared<ActivateAllSubTypesCommand>(), [this](bool found) {
        _now.isBonusGame = found;
        _now.isAllSupersDestroyed = !found;
        searchCombinations();
    });
}
