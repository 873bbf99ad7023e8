/*
 * Carries out one booster or skill on cells drawn by chance. executeExt draws a first cell that
 * the pattern accepts, or cancels when there is none, and use() then makes the calls that this
 * kind of pattern needs. All draws come from the same random source, so one more or one fewer
 * changes everything that a seed brings afterwards.
 */
#include "Helper.h"

#include "match3/match/BoosterTypes.h"
#include "match3/mechanics/patterns/ChainGemMechanicPattern.h"
#include "match3/mechanics/patterns/ColorCollectorPattern.h"
#include "match3/mechanics/patterns/CreateCellPattern.h"
#include "match3/mechanics/patterns/EraseCellContentPattern.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/mechanics/patterns/GemsSwapPattern.h"
#include "match3/mechanics/patterns/GemsTransformPattern.h"
#include "match3/mechanics/patterns/SelectiveExplosionPattern.h"

#include <algorithm>

// Both the pattern and the loop that feeds it go by this number.
static constexpr int PICKS = 3;

const char* Helper::kind() const {
    static constexpr const char* SKILLS[] = {"cross", "exchange", "three gems", "new cell", "chain"};
    // Kinds below CROSS index the table of boosters, the others the skills. CHAIN is 7 and CROSS
    // is 3, which gives SKILLS[4], "chain". A new kind must keep both orders in step.
    return _kind < CROSS ? BoosterTypes::BOOSTERS[_kind].key.data() : SKILLS[_kind - CROSS];
}

std::unique_ptr<BaseBoosterBehaviorPattern> Helper::createPattern() {
    switch (_kind) {
    case MIRROR:
        return std::make_unique<ColorCollectorPattern>(session());
    case LAMP:
        return std::make_unique<GemsTransformPattern>(session());
    case CROSS:
        return std::make_unique<ExplosionPattern>(session(), ExplosionPattern::CROSS_EXPLOSION);
    case EXCHANGE:
        return std::make_unique<GemsSwapPattern>(session());
    case THREE_GEMS:
        return std::make_unique<SelectiveExplosionPattern>(session(), PICKS);
    case NEW_CELL:
        return std::make_unique<CreateCellPattern>(session());
    case CHAIN:
        return std::make_unique<ChainGemMechanicPattern>(session());
    // BOW is the one kind that is left for this case.
    default:
        return std::make_unique<EraseCellContentPattern>(session());
    }
}

// Asks the pattern afresh at each call, so cells that it refuses after earlier picks drop out.
// Null when it accepts none, and then no random number is drawn.
CellModel* Helper::chooseCell() {
    std::vector<CellModel*> cells;
    std::ranges::copy_if(board().cells(), std::back_inserter(cells),
                         [this](const CellModel* cell) { return behaviorPattern().canApplyToCell(cell); });
    return cells.empty() ? nullptr : cells[_random.below(static_cast<int>(cells.size()))];
}

void Helper::executeExt() {
    BaseBoosterCommand::executeExt();
    CellModel* aim = chooseCell();
    if (!aim)
        return cancel();
    use(*aim);
    commandComplete();
}

void Helper::use(CellModel& aim) {
    BaseBoosterBehaviorPattern& pattern = behaviorPattern();
    switch (_kind) {
    // The lamp takes all targets of its pattern; the aim only showed that there is a cell to work
    // on.
    case LAMP:
        for (CellModel* cell : pattern.getTargetCells())
            pattern.applyToCell(cell);
        break;
    case EXCHANGE:
        exchange();
        break;
    case THREE_GEMS:
        for (int pick = 0; pick < PICKS; ++pick)
            pattern.select(chooseCell());
        pattern.apply();
        break;
    case CHAIN:
        drawChain(aim);
        break;
    case BOW:
        // A butterfly that has left its cocoon is shot once more.
        if (!pattern.applyToCell(&aim) && aim.gem() && aim.gem()->type() == GemTypes::BUTTERFLY_3)
            pattern.applyToCell(&aim);
        break;
    case NEW_CELL:
        pattern.applyToCell(&aim);
        break;
    // The mirror and the cross come here. The result of getTargetCells is dropped: it is called
    // for what it does inside the pattern, between the choice and its use.
    default:
        if (_kind == MIRROR)
            pattern.boosterId = BoosterTypes::BOOSTER_MAGIC_MIRROR;
        pattern.select(&aim, true);
        pattern.getTargetCells();
        pattern.apply();
    }
}

void Helper::exchange() {
    BaseBoosterBehaviorPattern& pattern = behaviorPattern();
    // The second target stays null until two cells are chosen. Each further try has nine chances
    // in ten, so the loop also ends on a board where no second cell suits.
    while (!pattern.getTargetCells()[1] && _random.below(10) > 0)
        pattern.select(chooseCell());
    const std::vector<CellModel*> chosen = pattern.getTargetCells();
    if (!chosen[0] || !chosen[1])
        return;
    CellModel::swapGems(*chosen[0], *chosen[1]);
    // The gems have changed places by now, so the view takes each out and adds it again from its
    // new cell.
    for (const CellModel* cell : chosen)
        if (view()) {
            view()->gemRemoved(cell->gemPtr());
            view()->gemAdded(cell->gemPtr());
        }
    pattern.apply();
}

// Goes from cell to cell to the first neighbour that fits and never turns back, so the chain need
// not be the longest. Nothing is applied until the walk is over.
void Helper::drawChain(CellModel& start) {
    std::vector<CellModel*> chain;
    for (CellModel* next = &start; next;) {
        chain.push_back(next);
        const auto near = next->allNeighbors();
        const auto found = std::ranges::find_if(near, [&](CellModel* cell) {
            // The pattern is asked before the gem is read, because a neighbour may be empty.
            return std::ranges::count(chain, cell) == 0 && behaviorPattern().canApplyToCell(cell) &&
                   cell->gem()->type() == start.gem()->type();
        });
        next = found == near.end() ? nullptr : *found;
    }
    // A gem without a fitting neighbour makes no chain and is left alone.
    if (chain.size() > 1)
        for (CellModel* cell : chain)
            behaviorPattern().applyToCell(cell);
}
