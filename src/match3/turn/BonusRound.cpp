/*
 * Plays out a won level as a chain of commands and cascades. Each cascade ends in `checkWin`, and
 * `celebrate` picks the next act from the stage and the moves left. The callback of each command
 * starts what follows, until no special gem is left and the victory is shown.
 */
#include "match3/turn/BonusRound.h"

#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/LongField.h"
#include "match3/turn/BonusRoundCommands.h"
#include "match3/turn/ShowCommand.h"
#include "match3/turn/TQSwapGamePlayController.h"

#include <algorithm>

bool BonusRound::checkWin() {
    GameFieldModel& board = _turns.board();
    for (size_t goal = 0; goal < board.objectives().size(); ++goal)
        for (const ObjectivePtr objective = board.objectives()[goal]; objective->needUpdateVisualCount();)
            objective->updateVisualCount();
    // Whoever saw the last goal change may have left the level.
    if (_turns.isOver())
        return true;
    // Once won, the goals are not asked again until `reset`, so nothing in the bonus round can
    // undo the win.
    if (_stage == Stage::NOT_WON) {
        if (!isVictory())
            return false;
        _stage = Stage::WON;
    }
    // Negative until the moves left have been saved, so the goals are announced only for the first
    // winning cascade.
    if (board.countAfterWin() < 0) {
        board.saveCount();
        if (!_turns.announce(TQSwapGamePlayController::GOALS_REACHED))
            return true;
    }
    celebrate();
    return true;
}

bool BonusRound::isVictory() const {
    GameFieldModel& board = _turns.board();
    if (board.levelType() == LevelType::ERA_OF_TRANSITION) {
        if (!board.bossLevelModel())
            board.context().warn("No Boss Model!");
        return board.bossLevelModel() && board.bossLevelModel()->isKilled();
    }
    if (std::ranges::any_of(board.objectives(), [](const auto& goal) { return goal->percentComplete() < 1; }))
        return false;
    // On an earlier screen this also asks for the way to the next.
    const bool isLast = board.longField().checkLastScreen();
    // Kept apart from this line because `||` could skip the call, and with it the request for the
    // next screen.
    return isLast || board.levelType() == LevelType::FULL_DOWN_ELEMENTS;
}

void BonusRound::celebrate() {
    if (_stage == Stage::ALL_FIRED || _turns.hasCascadedTooLong()) {
        _turns.useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showVictory),
                          [this](bool) { _turns.stopGame(BaseGameFieldEvent::GAME_IS_WON); });
    } else if (_turns.board().count() <= 0) {
        activateAllSupers();
    } else if (_stage == Stage::FIRING) {
        createBombs();
    } else if (_turns.announce(BaseGameFieldEvent::START_COOLZUNT)) {
        _turns.useCommand(std::make_shared<ShowCommand>(&IGameFieldView::showBonusTime), [this](bool) {
            _stage = Stage::FIRING;
            createBombs();
        });
    }
}

void BonusRound::createBombs() {
    const int moves = _turns.board().count();
    _turns.useCommand(std::make_shared<CreateBombsAndLinearCommand>(), [this, moves](bool) {
        // Moves were spent on bombs, so the cascade limit starts afresh. A round that spent none
        // leaves it running.
        if (_turns.board().count() < moves)
            _turns.resetCascades();
        activateAllSupers();
    });
}

void BonusRound::activateAllSupers() {
    _turns.useCommand(std::make_shared<ActivateAllSubTypesCommand>(), [this](bool found) {
        // The search runs even when nothing was found: its cascade leads back to `checkWin`, which
        // then shows the victory.
        _stage = found ? Stage::FIRING : Stage::ALL_FIRED;
        _turns.runStep(StepType::SEARCH_COMBINATIONS_STEP);
    });
}
