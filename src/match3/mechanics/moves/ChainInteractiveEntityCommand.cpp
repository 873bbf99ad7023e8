#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"

#include "match3/mechanics/moves/SwapRules.h"

void ChainInteractiveEntityCommand::executeExt() {
    _chain = {std::exchange(board().activateInteractiveEntity, nullptr)};
    show();
    board().dispatch(BaseGameFieldEvent::CELL_SELECTED, fieldUtils().getCellByEntity(*_chain.front()));
}

void ChainInteractiveEntityCommand::show() const {
    if (view())
        view()->showChain(_chain);
}

bool ChainInteractiveEntityCommand::canInteractWithCell(const CellModel& cell) const {
    const BaseGemModel& last = *_chain.back();
    const CellModel* end = fieldUtils().getCellByEntity(last);
    if (!cell.gem() || cell.isInClosedByDoorsArea() || !end->isNeighborCell(cell) ||
        (view() && view()->isGemLocked(*cell.gem())))
        return false;
    if (cell.gem()->interactive())
        return !last.interactive();
    return ChainGemMechanics::canInteractWithCell(&cell) &&
           (last.interactive() || cell.gem()->type() == last.type());
}

void ChainInteractiveEntityCommand::selectHandler(const CellModel* cell) {
    if (_applied || !cell || !cell->gem() || cell->gemPtr() == _chain.back())
        return;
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

void ChainInteractiveEntityCommand::release() {
    if (std::exchange(_applied, true))
        return;
    // A chain gem that leads nowhere stays on the board.
    if (_chain.back()->interactive())
        _chain.pop_back();
    if (_chain.empty())
        return commandComplete(false);
    if (view())
        view()->showChainCollect(_chain, _alive.guard([this] { apply(); }));
    else
        apply();
}

void ChainInteractiveEntityCommand::apply() {
    transformToSubtype();
    _chain.front()->isSelected = true;
    for (const GemPtr& gem : _chain)
        if (CellModel* cell = fieldUtils().getCellByEntity(*gem))
            cell->sayNeighborsMatchByCondition([](const CellModel& neighbor) {
                if (!neighbor.gem() || neighbor.isInClosedByDoorsArea())
                    return false;
                const int type = neighbor.gem()->type();
                return neighbor.gem()->isPatch() || type == GemTypes::STONE || type == GemTypes::GUN ||
                       type == GemTypes::BASKET || type == GemTypes::PIZZA || type == GemTypes::COCOON;
            });
    // The chain gem goes last.
    std::ranges::rotate(_chain, _chain.begin() + 1);
    combinations().generateMatchCombination(GemCombinationType::MATCH_SINGLE, _chain);
    commandComplete(true);
}

// A bomb at the start makes bombs of its kind of all that follow.
void ChainInteractiveEntityCommand::transformToSubtype() {
    const int subType = GemSubType::isSpecial(_chain[1]->subType());
    if (subType == GemSubType::SIMPLE)
        return;
    for (const GemPtr& gem : _chain) {
        if (gem->interactive())
            continue;
        gem->subTypeOrigin = gem->subType();
        gem->setSubType(subType);
    }
}

void ChainInteractiveEntityCommand::destroyExt() {
    if (view())
        view()->showChain({});
}
