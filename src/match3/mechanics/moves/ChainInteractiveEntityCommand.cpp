/*
 * Keeps the chain that a finger draws and plays it on release. It starts from the gem that the
 * board hands over; touch moves go through selectHandler, which lengthens or shortens the chain
 * and has it drawn again. release() closes the chain, collect() lets the view animate it, and
 * apply() changes the board, directly where there is no view. From executeExt until release() the
 * chain holds at least one entry, and the other methods rely on that when they read its last gem.
 */
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"

#include "match3/mechanics/moves/DimmerCommand.h"
#include "match3/mechanics/moves/SwapRules.h"

void ChainInteractiveEntityCommand::executeExt() {
    // The board's request is cleared as it is taken, so that it does not start a second chain.
    _chain = {std::exchange(board().activateInteractiveEntity, nullptr)};
    show();
    board().dispatch(BaseGameFieldEvent::CELL_SELECTED, fieldUtils().getCellByEntity(*_chain.front()));
}

void ChainInteractiveEntityCommand::show() const {
    if (!view())
        return;
    view()->showChain(_chain);
    dim();
}

// After a chain gem its neighbours stay clear; after any other gem its colour does, and the chain gems.
void ChainInteractiveEntityCommand::dim() const {
    // The veil goes over the board first, and what may follow is then cleared again; the other
    // order would veil everything.
    DimmerCommand dimmer(board(), *view());
    dimmer.setAllEntityDisabled();
    const BaseGemModel& last = *_chain.back();
    if (last.interactive()) {
        for (const CellModel* cell : fieldUtils().getCellByEntity(last)->allNeighbors())
            if (canInteractWithCell(*cell))
                dimmer.updateGemState(*cell->gem());
    } else {
        clearColor(dimmer, last.type());
    }
    // The chain's own gems need clearing separately, since their colours may differ from the last
    // gem's once the chain has passed a chain gem.
    for (const GemPtr& gem : _chain)
        dimmer.updateGemState(*gem);
}

void ChainInteractiveEntityCommand::clearColor(DimmerCommand& dimmer, int type) const {
    dimmer.updateStateByType(type);
    dimmer.updateStateBySubtype(GemSubType::CHAIN_CLONE_BOMB);
}

// The rim of a cell chooses nothing, so that a finger can go diagonally without touching a side neighbour.
void ChainInteractiveEntityCommand::touchMoved(CellModel* cell, Point global) {
    static constexpr float MARGIN = 0.1f;
    // With a view, the cell is looked up again from the finger's position; the one passed in
    // serves only a board without a view.
    selectHandler(view() ? view()->getCellAt(global, MARGIN) : cell);
}

bool ChainInteractiveEntityCommand::canInteractWithCell(const CellModel& cell) const {
    const BaseGemModel& last = *_chain.back();
    const CellModel* end = fieldUtils().getCellByEntity(last);
    if (!cell.gem() || cell.isInClosedByDoorsArea() || !end->isNeighborCell(cell) ||
        (view() && view()->isGemLocked(*cell.gem())))
        return false;
    // Two chain gems cannot stand side by side in the chain, but one can follow a gem of whatever
    // colour.
    if (cell.gem()->interactive())
        return !last.interactive();
    // The colour may change only after a chain gem: red, red, chain gem, blue can be a chain,
    // while red, blue cannot.
    return ChainGemMechanics::canInteractWithCell(&cell) &&
           (last.interactive() || cell.gem()->type() == last.type());
}

void ChainInteractiveEntityCommand::selectHandler(const CellModel* cell) {
    if (_applied || !cell || !cell->gem() || cell->gemPtr() == _chain.back())
        return;
    // The start is tested before the neighbour rule, so the finger can return to it from afar. In
    // a chain A, B, C, D, touching C takes D off, touching B changes nothing even beside D, and
    // touching A leaves A alone.
    const auto chosen = std::ranges::find(_chain, cell->gemPtr());
    if (chosen == _chain.begin())
        _chain.resize(1);
    else if (!canInteractWithCell(*cell))
        return;
    else if (chosen == _chain.end())
        _chain.push_back(cell->gemPtr());
    else if (chosen == _chain.end() - 2)
        _chain.pop_back();
    else
        return;
    show();
}

void ChainInteractiveEntityCommand::touchCancelled(Point) {
    if (_applied)
        return;
    // Only the start is left, so where that is a chain gem, release() drops it too and completes
    // without a move.
    _chain.resize(1);
    release();
}

void ChainInteractiveEntityCommand::release() {
    // Set before anything else, so that a second release or a late touch cannot change a chain
    // that is being collected.
    if (std::exchange(_applied, true))
        return;
    // A chain gem that leads nowhere stays on the board.
    if (_chain.back()->interactive())
        _chain.pop_back();
    if (_chain.empty())
        return commandComplete(false);
    collect();
}

void ChainInteractiveEntityCommand::collect() {
    if (!view())
        return apply();
    // The screen turns again when the turn is over.
    view()->lockRotation(true);
    // Drawn again because release() may have taken the last gem off.
    view()->showChain(_chain);
    DimmerCommand(board(), *view()).setAllEntityEnabled();
    view()->showChainCollect(_chain, _alive.guard([this] { apply(); }));
}

void ChainInteractiveEntityCommand::apply() {
    board().availableCombination.clear();
    transformToSubtype();
    _chain.front()->isSelected = true;
    for (const GemPtr& gem : _chain)
        if (CellModel* cell = fieldUtils().getCellByEntity(*gem))
            cell->sayNeighborsMatchByCondition([](const CellModel& neighbor) {
                const BaseGemModel* gem = neighbor.gem();
                return gem && !neighbor.isInClosedByDoorsArea() && gem->has(GemTypes::HEARS_MATCHES);
            });
    // The chain gem goes last.
    std::ranges::rotate(_chain, _chain.begin() + 1);
    // A chain S, a, b arrives here as a, b, S.
    combinations().generateMatchCombination(GemCombinationType::MATCH_SINGLE, _chain);
    commandComplete(true);
}

// Needs a second gem. A chain that starts from a chain gem has one here, because no two chain gems
// are adjacent in it and release() has dropped one at the end.
int ChainInteractiveEntityCommand::newSubtype() const {
    return GemSubType::isSpecial(_chain[1]->subType());
}

void ChainInteractiveEntityCommand::transformToSubtype() {
    const int subType = newSubtype();
    if (subType == GemSubType::SIMPLE)
        return;
    for (const GemPtr& gem : _chain) {
        if (gem->interactive())
            continue;
        // The former subtype is saved before it is overwritten.
        gem->subTypeOrigin = gem->subType();
        gem->setSubType(subType);
    }
}

// Also takes off the veil and the drawing of a chain that ended without being played, since
// release() then never reaches collect().
void ChainInteractiveEntityCommand::destroyExt() {
    if (!view())
        return;
    view()->showChain({});
    DimmerCommand(board(), *view()).setAllEntityEnabled();
}
