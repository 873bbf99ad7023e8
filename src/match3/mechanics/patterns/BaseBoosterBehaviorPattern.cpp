/*
 * Gives booster patterns their common flow and their dealings with special gems. The select method
 * stores the cell and then calls the hover or the touch hook, where a subclass may gather targets;
 * apply later runs the subclass's applyInternal. The helpers work on a cell's gem, and the gems to
 * be destroyed go to the session as one combination.
 */
#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/MatchDataVO.h"

#include <algorithm>

bool BaseBoosterBehaviorPattern::canApplyToCell(const CellModel* cell) const {
    return cell && !cell->isInClosedByDoorsArea();
}

void BaseBoosterBehaviorPattern::select(CellModel* cell, bool isHover) {
    _hoverCell = cell;
    if (isHover)
        onCellHover(cell);
    else
        onCellTouch(cell);
}

bool BaseBoosterBehaviorPattern::apply() {
    // The flag is set before applyInternal runs, so a nested call does nothing, and a use that
    // came to nothing is spent as well.
    return !std::exchange(_isApplyed, true) && applyInternal();
}

// The falling order may name a cell twice.
std::vector<CellModel*> BaseBoosterBehaviorPattern::filterTargetCellsByPattern() const {
    std::vector<CellModel*> cells;
    // The virtual canApplyToCell is asked here, so each subclass filters by its own rule; the
    // order of the list is kept.
    for (CellModel* cell : board().cellsListByPriority())
        if (canApplyToCell(cell) && std::ranges::count(cells, cell) == 0)
            cells.push_back(cell);
    return cells;
}

void BaseBoosterBehaviorPattern::generateSingleTypeCombination(std::vector<GemPtr> gems) {
    std::optional<ExtScoreDataVO> score;
    if (!boosterId.empty())
        score = ExtScoreDataVO{.id = boosterId, .isBooster = true};
    _session.combinations.generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems), false,
                                                   std::move(score));
}

bool BaseBoosterBehaviorPattern::checkAndProcessGun(CellModel& cell, bool isFullCharge, bool bySpecial) {
    // The cell must hold a gem: neither gun helper checks for one.
    if (cell.gem()->type() != GemTypes::GUN) {
        BaseGunGemModel::checkGunAroundAndChargeIt(cell, {.entity = cell.gem()});
        return false;
    }
    const int charge = isFullCharge ? static_cast<BaseGunGemModel&>(*cell.gem()).getMaxChargeCount() : 1;
    // A gun is matched right here with its charge, apart from whatever combination the caller
    // makes.
    _session.combinations.matchEntitiesBy({cell.gemPtr()},
                                          {.booster = MatchDataVO::Booster{charge, bySpecial}});
    return true;
}

void BaseBoosterBehaviorPattern::checkAndProcessWitchGun(const CellModel& cell) {
    if (cell.gem()->type() != GemTypes::WITCH_GUN)
        return;
    MatchDataVO data;
    data.booster = MatchDataVO::Booster{.destroy = true};
    cell.gem()->matchMeBy(data);
}

bool BaseBoosterBehaviorPattern::changeDoorButton(const CellModel& cell) {
    auto* button = dynamic_cast<DoorButton*>(cell.gem());
    if (button)
        button->activate();
    return button;
}

bool BaseBoosterBehaviorPattern::damageDoorButton(const CellModel& cell) {
    auto* button = dynamic_cast<DoorButton*>(cell.gem());
    if (button)
        button->damage();
    return button;
}

bool BaseBoosterBehaviorPattern::changeButterfly(const CellModel& cell) {
    const GemPtr& gem = cell.gemPtr();
    if (!gem || (gem->type() != GemTypes::BUTTERFLY_1 && gem->type() != GemTypes::BUTTERFLY_2))
        return false;
    gem->isHasLabel = false;
    gem->removeLabel();
    // Relies on the butterfly stages having consecutive type numbers. The type test above lets
    // only the first two stages through, so the sum cannot pass the third.
    gem->setType(gem->type() + 1);
    if (view())
        view()->gemChanged(gem);
    return true;
}
