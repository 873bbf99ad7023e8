#include "match3/turn/TQSwapWaitMatchCommand.h"

#include "match3/mechanics/SwapRules.h"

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
    if (!isReady() || !canSwap(from, to) || !to.canMatch())
        return false;
    if (view() && (view()->isGemLocked(*from.gem()) || view()->isGemLocked(*to.gem())))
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
    if (!bomb && !combinations().hasMatchAfterSwap(from, to)) {
        _swingsBack = view() != nullptr;
        if (view())
            view()->showSwap(from, to, false, _alive.guard([this] { _swingsBack = false; }));
        return false;
    }

    from.gem()->isSelected = to.gem()->isSelected = true;
    CellModel::swapGems(from, to);
    _from = &from;
    _to = &to;
    if (view())
        view()->showSwap(from, to, true, _alive.guard([this, bomb] { finishSwap(bomb); }));
    else
        finishSwap(bomb);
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

void TQSwapWaitMatchCommand::destroyExt() {
    board().availableCombination.clear();
    if (!isSwapping())
        return;
    // Cleared in the middle of a swap, which then never happened.
    for (const CellModel* cell : {_from, _to})
        if (cell->gem())
            cell->gem()->isSelected = cell->gem()->isSwapedWithNeighbour = false;
    CellModel::swapGems(*_from, *_to);
}
