#include "match3/turn/TQSwapWaitMatchCommand.h"

#include "match3/mechanics/moves/SwapRules.h"

static constexpr double TOUCH_BEGAN_GAP = 0.1;
static constexpr double HELP_TIME_SECONDS = 5;

static bool isFree(const CellModel& cell) {
    return cell.gem() && cell.gem()->movable && !cell.hasSwapBlockGemFeature() &&
           !cell.isInClosedByDoorsArea();
}

bool TQSwapWaitMatchCommand::canSwap(const CellModel& from, const CellModel& to) {
    return isFree(from) && isFree(to) && !from.gem()->interactive() && from.isNeighborCell(to, true);
}

bool TQSwapWaitMatchCommand::isReady() const {
    return isRunning() && !isPaused() && !isSwapping() && !_swingsBack;
}

bool TQSwapWaitMatchCommand::swap(CellModel& from, CellModel& to) {
    if (!isReady() || !canSwap(from, to) || !to.canMatch() || isLocked(from) || isLocked(to))
        return false;
    // A bomb that is swapped goes off, whatever lines up.
    const bool colorBomb = SpecialSwap::canSwapWithSuperColorBomb(&from, &to);
    GemPtr bomb;
    if (colorBomb || SpecialSwap::canSwapWithPainterBomb(&from, &to)) {
        const auto isBomb = [&](const BaseGemModel& gem) {
            return colorBomb ? gem.isSuperColorBomb() : gem.isPainter();
        };
        bomb = isBomb(*from.gem()) ? from.gemPtr() : to.gemPtr();
        (bomb == from.gemPtr() ? to : from).gem()->isSwapedWithNeighbour = true;
    }
    // Mostly the two gems' neighbours tell, and the whole board need not be searched.
    if (!bomb && !fieldUtils().isSwapMatching(from, to) && !combinations().hasMatchAfterSwap(from, to)) {
        _swingsBack = view() != nullptr;
        if (view())
            view()->showSwap(from, to, false, _alive.guard([this] { _swingsBack = false; }));
        return false;
    }

    from.gem()->isSelected = to.gem()->isSelected = true;
    CellModel::swapGems(from, to);
    _from = &from;
    _to = &to;
    if (!view()) {
        finishSwap(bomb);
        return true;
    }
    // The screen turns again when the turn is over.
    view()->lockRotation(true);
    view()->showSwap(from, to, true, _alive.guard([this, bomb] { finishSwap(bomb); }));
    return true;
}

void TQSwapWaitMatchCommand::finishSwap(const GemPtr& bomb) {
    if (bomb)
        combinations().generateMatchCombination(GemCombinationType::MATCH_3LINE, {bomb});
    _from = _to = nullptr;
    commandComplete();
}

bool TQSwapWaitMatchCommand::activate(const CellModel& cell) {
    if (!isReady() || cell.isInClosedByDoorsArea() || !cell.gem() || !cell.gem()->interactive())
        return false;
    board().activateInteractiveEntity = cell.gemPtr();
    commandComplete();
    return true;
}

// The player's finger

bool TQSwapWaitMatchCommand::keepsFinger() const {
    return _lastTouch && session().clock.now() - *_lastTouch < TOUCH_BEGAN_GAP - 1e-6;
}

void TQSwapWaitMatchCommand::touchBegan(CellModel* cell, Point) {
    _lastTouch = session().clock.now();
    if (!isReady())
        return;
    stopHelp();
    if (cell == _selected || !cell->gem() || activate(*cell))
        return;
    if (cell->gem()->movable && !swapWithSelected(*cell))
        select(cell);
}

void TQSwapWaitMatchCommand::touchMoved(CellModel* cell, Point) {
    if (!_selected || !isReady() || _selected->isInClosedByDoorsArea() || cell == _selected)
        return;
    // However far the finger went, the gem goes to the next cell.
    const auto step = [](int from, int to) { return (to > from) - (to < from); };
    CellModel* target =
        fieldUtils().getCellAt(_selected->row() + step(_selected->row(), cell->row()),
                               _selected->column() + step(_selected->column(), cell->column()));
    if (!target || !swapWithSelected(*target))
        select(nullptr);
}

void TQSwapWaitMatchCommand::touchEnd(CellModel*, Point) {
    if (!isRunning())
        return;
    waitForHelp();
    if (!isReady())
        return;
    if (!_selected || _isKept)
        return select(nullptr);
    _isKept = true;
    if (view())
        view()->showSelected(_selected->gemPtr(), true);
}

// What an earlier tap has chosen stays.
void TQSwapWaitMatchCommand::touchCancelled(Point) {
    waitForHelp();
    if (!_isKept)
        select(nullptr);
}

bool TQSwapWaitMatchCommand::isLocked(const CellModel& cell) const {
    return view() && view()->isGemLocked(*cell.gem());
}

void TQSwapWaitMatchCommand::select(CellModel* cell) {
    if (std::exchange(_selected, cell) == cell)
        return;
    _isKept = false;
    if (view())
        view()->showSelected(cell ? cell->gemPtr() : nullptr, false);
}

// True where the swap was tried, even if it matches nothing and swings back.
bool TQSwapWaitMatchCommand::swapWithSelected(CellModel& cell) {
    if (!_selected || !canSwap(*_selected, cell) || isLocked(*_selected) || isLocked(cell))
        return false;
    CellModel& from = *_selected;
    select(nullptr);
    swap(from, cell);
    return true;
}

// A move that the player might have missed

void TQSwapWaitMatchCommand::waitForHelp() {
    if (view() && !_help && !view()->hasAnyTutorial())
        _help = session().clock.call(HELP_TIME_SECONDS, _alive.guard([this] { showHelp(); }));
}

void TQSwapWaitMatchCommand::showHelp() {
    _help = 0;
    // A lesson may have begun since the timer was started.
    if (!board().availableCombination.empty() && !view()->hasAnyTutorial())
        view()->showHint(board().availableCombination, _alive.guard([this] { waitForHelp(); }));
}

void TQSwapWaitMatchCommand::stopHelp() {
    session().clock.cancel(std::exchange(_help, 0));
    if (view())
        view()->showHint({}, nullptr);
}

void TQSwapWaitMatchCommand::destroyExt() {
    stopHelp();
    select(nullptr);
    // A chain that comes to nothing leaves the board, and the move to hint at, as they were.
    if (!board().activateInteractiveEntity)
        board().availableCombination.clear();
    if (!isSwapping())
        return;
    // Cleared in the middle of a swap, which then never happened.
    for (const CellModel* cell : {_from, _to})
        if (cell->gem())
            cell->gem()->isSelected = cell->gem()->isSwapedWithNeighbour = false;
    CellModel::swapGems(*_from, *_to);
    if (view())
        view()->lockRotation(false);
}
