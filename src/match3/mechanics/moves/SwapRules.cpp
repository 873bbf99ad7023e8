/*
 * Answers questions about cells and their gems without changing the board. The special swaps judge
 * a pair of cells, the chain functions collect usable gems around one cell, and `MovePattern`
 * turns walks from a cell into shapes that can be filled with one colour.
 */
#include "match3/mechanics/moves/SwapRules.h"

#include <algorithm>

// Accepts null, and asks `canMatch` before the gem is read. The callers rely on this when they
// dereference both gems.
static bool canSwapFreely(const CellModel* cell) {
    return cell && cell->canMatch() && cell->gem()->movable && !cell->hasSwapBlockGemFeature() &&
           !cell->isInClosedByDoorsArea();
}

bool SpecialSwap::canSwapWithSuperColorBomb(const CellModel* a, const CellModel* b) {
    if (!canSwapFreely(a) || !canSwapFreely(b))
        return false;
    const BaseGemModel& first = *a->gem();
    const BaseGemModel& second = *b->gem();
    // The inequality asks for exactly one bomb: two bombs fail, as do two ordinary gems.
    // Butterflies are refused on either side.
    return first.isSuperColorBomb() != second.isSuperColorBomb() &&
           (first.isColored() || second.isColored()) && !GemTypes::isButterflyType(first.type()) &&
           !GemTypes::isButterflyType(second.type());
}

bool SpecialSwap::canSwapWithPainterBomb(const CellModel* a, const CellModel* b) {
    if (!canSwapFreely(a) || !canSwapFreely(b))
        return false;
    const BaseGemModel& first = *a->gem();
    const BaseGemModel& second = *b->gem();
    // Again exactly one of the two is a painter, and a super colour bomb on either side rules the
    // swap out.
    return first.isPainter() != second.isPainter() && !first.isSuperColorBomb() &&
           !second.isSuperColorBomb() &&
           (GemTypes::isTrueColorType(first.type()) || GemTypes::isTrueColorType(second.type()));
}

bool ChainGemMechanics::canInteractWithCell(const CellModel* cell) {
    if (!cell || !cell->canMatch() || cell->isInClosedByDoorsArea())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return !gem.isSuperColorBomb() && !gem.isPainter() && !gem.interactive() && !gem.indestructible &&
           !gem.isElementToCollect() && !GemTypes::isButterflyType(gem.type()) &&
           gem.type() != GemTypes::BASKET && gem.type() != GemTypes::COCOON && gem.type() != GemTypes::PIZZA;
}

// Looks `minimum` steps deep and ends there, as `length` grows with each call. With a minimum of 1
// every usable neighbour is taken. With 2, a red neighbour counts only if it has a red neighbour
// of its own: the inner call returns that one, and the outer call adds the first.
static void findChain(const CellModel& cell, int length, int minimum, std::vector<GemPtr>& gems) {
    for (const CellModel* neighbor : cell.allNeighbors()) {
        if (!ChainGemMechanics::canInteractWithCell(neighbor))
            continue;
        const GemPtr& gem = neighbor->gemPtr();
        const auto isOther = [&](const GemPtr& other) { return other->type() != gem->type(); };
        if (length < minimum) {
            std::vector<GemPtr> further;
            findChain(*neighbor, length + 1, minimum, further);
            // Only gems of the neighbour's own type continue a chain through it.
            std::erase_if(further, isOther);
            if (!further.empty())
                further.push_back(gem);
            gems.insert(gems.end(), further.begin(), further.end());
        }
        // For a longer minimum the starting chain gem adds no neighbour here, as it is
        // interactive; deeper cells add those that share their type.
        if (minimum == 1 || (cell.gem() && !cell.gem()->interactive() && !isOther(cell.gemPtr())))
            gems.push_back(gem);
    }
}

std::vector<GemPtr> ChainGemMechanics::getAvailableGems(const CellModel& cell, int minimum) {
    std::vector<GemPtr> gems;
    findChain(cell, 1, minimum, gems);
    return gems;
}

bool ChainGemMechanics::hasAvailableCombinations(const CellModel& cell, int minimum) {
    return static_cast<int>(getAvailableGems(cell, minimum).size()) >= minimum;
}

std::vector<MovePattern> MovePattern::generatePatterns(CellModel& cell, CellModel& partner,
                                                       std::span<const FieldUtils::Walk> walks) {
    if (cell.isInClosedByDoorsArea())
        return {};
    std::vector<MovePattern> patterns;
    for (const FieldUtils::Walk& walk : walks) {
        MovePattern pattern{&cell};
        CellModel* next = &cell;
        // A walk may pass through `cell` again: one step out, one back and one to the other side
        // collects the two outer cells. A step off the board adds a null, but it also ends the
        // walk, and the pattern is dropped.
        const auto goesOn = [&](int direction) {
            next = next->getNeighborAt(direction);
            if (next != &cell)
                pattern.comboCells.push_back(next);
            return next && next != &partner && next->canMatchByColor();
        };
        if (!std::ranges::all_of(walk.steps(), goesOn))
            continue;
        // The partner must come last, as `GemShuffle::build` takes the last combo cell for the
        // swap.
        pattern.comboCells.push_back(&partner);
        patterns.push_back(std::move(pattern));
    }
    return patterns;
}

// The swapping cell does not count here, unlike in `containAllGems`.
bool MovePattern::hasCellInCombo(const CellModel* cell) const {
    return std::ranges::count(comboCells, cell) > 0;
}

// Compares with the gems that are in the cells now, so the answer can change after an exchange.
bool MovePattern::containAllGems(const std::vector<GemPtr>& gems) const {
    return std::ranges::all_of(gems, [this](const GemPtr& gem) {
        return gem == swappingCell->gemPtr() || std::ranges::count(comboCells, gem, &CellModel::gemPtr) > 0;
    });
}
