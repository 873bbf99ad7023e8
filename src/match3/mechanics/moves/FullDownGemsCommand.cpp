/*
 * Brings the board to rest in the model and records the movements step by step for the view.
 * settle() takes turns between rolling balls and dropping gems, and dropGems() refills from the
 * generator as cells come free. Movements are noted through addMove, which writes into the newest
 * step, so startStep has to come first. With steps to show, the command completes after the view's
 * animation, otherwise at once.
 */
#include "match3/mechanics/moves/FullDownGemsCommand.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/machinery/BallsSettings.h"

#include <algorithm>

void FullDownGemsCommand::executeExt() {
    board().context().write(LogLevel::Info, "TQFullDownGemsCommand", " :: TQFullDownGemsCommand()");
    if (hasRoom())
        settle();
    if (view() && !_steps.empty())
        view()->showFall(_steps, _alive.guard([this] { commandComplete(_moved); }));
    else
        commandComplete(_moved);
}

// Where every open cell is full, nothing moves.
bool FullDownGemsCommand::hasRoom() const {
    return std::ranges::any_of(board().cells(), [](const CellModel* cell) {
        return !cell->gem() && cell->ableToContain() && !cell->isInClosedByDoorsArea();
    });
}

// The step limit is shared by balls and gems over all rounds: a board of 81 cells allows 324
// steps.
void FullDownGemsCommand::settle() {
    if (board().hasGemModelGenerator())
        board().gemModelGenerator().updateSpawns();
    // No gem passes a cell twice.
    _stepsLeft = 4 * board().cells().size();
    bool moved = true;
    // Another round is needed only where there are balls, since dropGems has already gone on as
    // far as it could. It stands before the || so that it runs even after a ball has rolled.
    while (moved) {
        moved = rollBalls();
        // What fell may have freed a ball's way.
        moved = (dropGems() || moved) && board().ballsSettings();
    }
    if (board().hasGemModelGenerator())
        board().gemModelGenerator().clearSpawnList();
    if (!_moved)
        return;
    // Once something has moved, the gems that stayed in place are told as well.
    for (const CellModel* cell : board().cells())
        if (cell->gem())
            cell->gem()->endFall();
}

bool FullDownGemsCommand::rollBalls() {
    BallsSettings* balls = board().ballsSettings();
    if (!balls)
        return false;
    board().fallingStep().reserveBallPathes(*balls);
    bool any = false;
    for (bool moved = true; moved && _stepsLeft > 0; --_stepsLeft) {
        moved = false;
        startStep();
        for (CellModel* cell : balls->findBallsInField()) {
            // Fetched before the move, after which this cell no longer holds the ball and its
            // position is where the ball came from.
            const BaseGemModel& ball = *cell->gem();
            if (!FallingStep::moveBallByPath(*cell, *balls))
                continue;
            addMove(ball, cell->position());
            moved = any = true;
        }
    }
    // Gems go on in the step in which no ball moved.
    if (!_steps.empty() && _steps.back().empty())
        _steps.pop_back();
    return any;
}

bool FullDownGemsCommand::dropGems() {
    bool any = false;
    for (bool moved = true; moved && hasRoom() && _stepsLeft > 0; --_stepsLeft) {
        startStep();
        moved = dropOnce();
        // refill() is named first so that it runs even when something has already dropped in this
        // step.
        moved = refill() || moved;
        // Empty spawns are opened only when nothing dropped or entered, and the refill is then
        // tried once more before the loop gives up.
        if (!moved && board().hasGemModelGenerator()) {
            board().gemModelGenerator().openEmptySpawns();
            moved = refill();
        }
        any = any || moved;
    }
    return any;
}

bool FullDownGemsCommand::dropOnce() {
    FallingStep& step = board().fallingStep();
    bool moved = false;
    for (CellModel* cell : board().cellsListByPriority()) {
        const BaseGemModel* gem = cell->gem();
        if (cell->isInClosedByDoorsArea() || !step.fallGemFrom(*cell))
            continue;
        addMove(*gem, cell->position());
        moved = true;
    }
    return moved;
}

bool FullDownGemsCommand::refill() {
    if (!board().hasGemModelGenerator())
        return false;
    _added.clear();
    board().gemModelGenerator().fillEmptyCells(_added);
    // A new gem is shown coming from one row above the cell it entered: for row 0 that is row -1,
    // outside the board.
    for (const GemPtr& gem : _added)
        addMove(*gem, {gem->row() - 1, gem->column()}, true);
    return !_added.empty();
}

// Without a view no steps are kept, so executeExt finds the list empty and completes directly.
void FullDownGemsCommand::startStep() {
    if (view())
        _steps.emplace_back();
}

void FullDownGemsCommand::addMove(const BaseGemModel& gem, CellPosition from, bool isCreated) {
    _moved = true;
    if (!view())
        return;
    // The gem is already in its new cell, so the lookup gives the place where it landed.
    const CellModel& cell = *fieldUtils().getCellByEntity(gem);
    _steps.back().push_back({cell.gemPtr(), from, cell.position(), isCreated});
}
