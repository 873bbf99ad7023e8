/*
 * Adds a pulse and a colour hint to the chain that its base class runs; each override also calls
 * the base method. The view may be absent, so it is tested before each use, while the chain must
 * hold a gem when the pulse or hint is made.
 */
#include "attic/board/PlainChainCommand.h"

#include "match3/mechanics/moves/DimmerCommand.h"
#include "match3/mechanics/moves/SwapRules.h"

#include <cmath>

void PlainChainCommand::executeExt() {
    ChainInteractiveEntityCommand::executeExt();
    if (view())
        view()->showPulse(chain().front());
}

void PlainChainCommand::destroyExt() {
    ChainInteractiveEntityCommand::destroyExt();
    if (view())
        view()->showHint({}, [] {});
}

bool PlainChainCommand::canInteractWithCell(const CellModel& cell) const {
    return cell.gem() && !cell.gem()->interactive() &&
           ChainInteractiveEntityCommand::canInteractWithCell(cell);
}

// A second gem in the chain replaces the hint with an empty list.
void PlainChainCommand::show() const {
    ChainInteractiveEntityCommand::show();
    if (view())
        view()->showHint(chain().size() == 1 ? drawHint() : std::vector<GemPtr>(), [] {});
}

void PlainChainCommand::clearColor(DimmerCommand& dimmer, int type) const {
    dimmer.updateStateByType(type, true);
}

// The gems of one colour that the chain could begin with.
std::vector<GemPtr> PlainChainCommand::drawHint() const {
    std::vector<GemPtr> gems =
        ChainGemMechanics::getAvailableGems(*fieldUtils().getCellByEntity(*chain().front()));
    if (gems.empty())
        return gems;
    // An empty list must have returned by now, since `size() - 1` would wrap around. With three
    // gems, 0.6 gives 1.2 and so index 1.
    const int type =
        gems[std::lround(board().random().unit() * static_cast<double>(gems.size() - 1))]->type();
    std::erase_if(gems, [type](const GemPtr& gem) { return gem->type() != type; });
    return gems;
}
