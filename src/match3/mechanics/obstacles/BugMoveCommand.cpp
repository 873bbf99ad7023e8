#include "match3/mechanics/obstacles/BugMoveCommand.h"

void BugMoveCommand::executeExt() {
    // This loop counts as one running move, so that moves that end at once cannot complete the command early.
    _running = 1;
    // From the top, so that a bug frees the way for the one below it.
    for (CellModel* cell : board().cells()) {
        if (!cell->gem() || cell->gem()->subType() != GemSubType::BUG || cell->hasBlockGemFeature())
            continue;
        if (isTop(*cell))
            fly(*cell);
        else if (CellModel* target = getNextCell(*cell))
            climb(*cell, *target);
    }
    completeOne();
}

// A bug that has left the board takes the moves along, also when its flight is cut short.
void BugMoveCommand::destroyExt() {
    if (_flying > 0)
        board().setCount(0);
}

// A bug is at the top when there are only holes above it.
bool BugMoveCommand::isTop(const CellModel& cell) const {
    for (int row = cell.row() - 1; row >= 0; --row)
        if (fieldUtils().getCellAt(row, cell.column())->ableToContain())
            return false;
    return true;
}

// The first cell above that is no hole, if its gem makes way.
CellModel* BugMoveCommand::getNextCell(const CellModel& cell) {
    CellModel* next = cell.topCell();
    while (next && !next->ableToContain())
        next = next->topCell();
    if (!next || !next->hasMovableEntity())
        return nullptr;
    return next->gem()->subType() == GemSubType::BUG || next->gem()->isPatch() ? nullptr : next;
}

void BugMoveCommand::fly(CellModel& cell) {
    const GemPtr bug = cell.gemPtr();
    cell.clearGem();
    _moved = true;
    ++_flying;
    ++_running;
    auto landed = _alive.guard([this] {
        if (--_flying == 0) {
            board().setCount(0);
            board().dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
        }
        completeOne();
    });
    if (view())
        view()->showBugFly(bug, std::move(landed));
    else
        landed();
}

void BugMoveCommand::climb(CellModel& cell, CellModel& target) {
    CellModel::swapGems(cell, target);
    _moved = true;
    if (!view())
        return;
    ++_running;
    view()->showBugClimb(target.gemPtr(), cell.gemPtr(), _alive.guard([this] { completeOne(); }));
}

void BugMoveCommand::completeOne() {
    if (--_running == 0)
        commandComplete(_moved);
}
