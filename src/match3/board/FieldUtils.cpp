/*
 * Keeps the board as one flat list of cell pointers, row after row, and answers questions about
 * what lies there, which matches stand and which swaps would make one. `place` must have filled
 * every position before the searches run, since they follow the pointers unchecked. The questions
 * about matches all end in `firstWalk`, which tries the short walks of `CombinationsConfig` from
 * one cell with the test that its caller gives it. Nothing is moved to find a swap.
 */
#include "match3/board/FieldUtils.h"

#include "match3/board/BoardContext.h"
#include "match3/board/level/FieldEditorVO.h"

#include <algorithm>

FieldUtils::FieldUtils(const FieldEditorVO& level, BoardContext& context)
    : _context(context),
      _cells(static_cast<size_t>(level.rowCount) * level.columnCount),
      _rowCount(level.rowCount),
      _columnCount(level.columnCount),
      _cellViewWidth(level.cellViewWidth),
      _cellViewHeight(level.cellViewHeight) {}

// With 9 columns, row 2 and column 3 make entry 2 * 9 + 3 = 21. The position is not checked, and
// only the cell's address is kept, so the cell must outlive its use here.
void FieldUtils::place(CellModel& cell, CellPosition position) {
    _cells[static_cast<size_t>(position.row) * _columnCount + position.column] = &cell;
    cell.setPosition(position.row, position.column);
}

std::span<CellModel* const> FieldUtils::getCellsRow(int row) const {
    if (row < 0 || row >= _rowCount)
        return {};
    return cells().subspan(static_cast<size_t>(row) * _columnCount, _columnCount);
}

std::vector<CellModel*> FieldUtils::getCellsColumn(int column) const {
    std::vector<CellModel*> found;
    // The column ends at the first row where `getCellAt` gives none, so one without a cell in row
    // 0 yields an empty list.
    for (int row = 0; CellModel* cell = getCellAt(row, column); ++row)
        found.push_back(cell);
    return found;
}

static bool isOfType(const CellModel& cell, int type, int subType) {
    // A subtype of -1 stands for any.
    const BaseGemModel* gem = cell.gem();
    return gem && gem->type() == type && (subType == -1 || gem->subType() == subType);
}

std::vector<CellModel*> FieldUtils::getCellsByTypeSubtype(int type, int subType) const {
    std::vector<CellModel*> found;
    for (CellModel* cell : _cells)
        if (isOfType(*cell, type, subType))
            found.push_back(cell);
    return found;
}

std::vector<GemPtr> FieldUtils::getGemsByTypeSubtype(int type, int subType) const {
    std::vector<GemPtr> found;
    for (const CellModel* cell : _cells)
        if (isOfType(*cell, type, subType))
            found.push_back(cell->gemPtr());
    return found;
}

bool FieldUtils::hasGemsByType(int type) const {
    return std::ranges::any_of(_cells, [&](const CellModel* cell) { return isOfType(*cell, type, -1); });
}

std::vector<GemPtr> FieldUtils::getCurrentGemsList(bool randomSort) const {
    std::vector<GemPtr> gems;
    gems.reserve(_cells.size());
    for (const CellModel* cell : _cells)
        if (cell->gem())
            gems.push_back(cell->gemPtr());
    // The shuffle draws from the board's own chance, so it also shifts what later draws on this
    // board give; the unsorted list leaves that sequence alone.
    if (randomSort)
        _context.random.shuffle(gems);
    return gems;
}

std::vector<FeaturePtr> FieldUtils::getCellFeatures(int type) const {
    std::vector<FeaturePtr> found;
    for (const CellModel* cell : _cells)
        for (const FeaturePtr& feature : cell->getFeatures())
            if (feature->type() == type)
                found.push_back(feature);
    return found;
}

// The nearest cell comes first, and `start` itself is left out.
std::vector<CellModel*> FieldUtils::getCellsFromStartToDirection(int direction,
                                                                 const CellModel& start) const {
    std::vector<CellModel*> found;
    for (CellModel* cell = start.getNeighborAt(direction); cell; cell = cell->getNeighborAt(direction))
        found.push_back(cell);
    return found;
}

// Matches

std::span<const FieldUtils::Walk> FieldUtils::directionsPatterns() const {
    using namespace CombinationsConfig;
    // The squares stand last in `WALKS`, so cutting the list after the first six leaves just the
    // lines.
    return std::span(WALKS).first(_context.gemOptions->hasSquareCombinations() ? WALKS.size() : LINE_WALKS);
}

// The first walk from `start` that meets only cells that fit; none where no walk does.
static const FieldUtils::Walk* firstWalk(std::span<const FieldUtils::Walk> walks, const CellModel& start,
                                         auto fits) {
    for (const FieldUtils::Walk& walk : walks) {
        const CellModel* cell = &start;
        // Each step sets out from where the last one ended, and `all_of` stops at the first that
        // fails, so a missing neighbour is never stepped from. The start is tested only if a walk
        // crosses it: from column 4, left, right, right visits columns 3, 4 and 5.
        const auto goesOn = [&](int direction) {
            cell = cell->getNeighborAt(direction);
            return cell && fits(*cell);
        };
        if (std::ranges::all_of(walk.steps(), goesOn))
            return &walk;
    }
    return nullptr;
}

const FieldUtils::Walk* FieldUtils::findWalk(const CellModel& cell, int color, bool ignoreDoors) const {
    // A colour of -1 asks about the gem that the cell holds; without a coloured gem it stays
    // negative and no walk is tried. A given colour is taken as it is, whatever the cell holds.
    if (color == -1 && cell.gem() && cell.gem()->isColored())
        color = cell.gem()->type();
    if (color < 0 || (!ignoreDoors && cell.isInClosedByDoorsArea()))
        return nullptr;
    return firstWalk(directionsPatterns(), cell,
                     [color](const CellModel& other) { return other.canMatchWithColor(color); });
}

bool FieldUtils::hasComboAroundCell(const CellModel& cell, int color, bool ignoreDoors) const {
    return findWalk(cell, color, ignoreDoors) != nullptr;
}

std::vector<GemPtr> FieldUtils::getOtherComboGemsSameColor(const CellModel& cell, int color,
                                                           bool ignoreDoors) const {
    const Walk* walk = findWalk(cell, color, ignoreDoors);
    if (!walk)
        return {};
    std::vector<GemPtr> gems;
    const CellModel* place = &cell;
    for (const int direction : walk->steps()) {
        place = place->getNeighborAt(direction);
        // A walk from the middle of a line crosses the cell itself, which is not one of the
        // others. `findWalk` has already gone over these steps, so each neighbour exists.
        if (place != &cell)
            gems.push_back(place->gemPtr());
    }
    return gems;
}

bool FieldUtils::isInMatch(const CellModel& cell) const {
    return cell.canMatchByColor() && hasComboAroundCell(cell);
}

bool FieldUtils::hasLine() const {
    return std::ranges::any_of(_cells, [this](const CellModel* cell) { return isInMatch(*cell); });
}

// Whether the gem of `from` would match in `cell`, with a gem of another colour in its own place.
bool FieldUtils::wouldMatch(const CellModel& cell, const CellModel& from) const {
    const int color = from.gem()->type();
    // The gem counts as standing in `cell` already and as gone from `from`. Otherwise a red gem
    // moving from column 3 to 4, with another red in column 2, would be counted twice and seem to
    // make a line of three.
    return from.gem()->isColored() && firstWalk(directionsPatterns(), cell, [&](const CellModel& other) {
               return &other == &cell || (&other != &from && other.canMatchWithColor(color));
           });
}

bool FieldUtils::isSwapMatching(const CellModel& a, const CellModel& b) const {
    for (const CellModel* cell : {&a, &b})
        if (!cell->canMatch() || cell->isInClosedByDoorsArea() || cell->hasSwapBlockGemFeature() ||
            !cell->gem()->movable)
            return false;
    // Swapping equal types would change nothing, and `wouldMatch` relies on the difference when it
    // leaves out the cell that the gem came from. One gem finding a match is enough.
    return a.gem()->type() != b.gem()->type() && (wouldMatch(a, b) || wouldMatch(b, a));
}

bool FieldUtils::hasSwap() const {
    // Looking only right and down asks about each pair of neighbours once, which suffices because
    // the order of the two cells does not change the answer.
    return std::ranges::any_of(_cells, [&](CellModel* cell) {
        CellModel* right = cell->rightCell();
        CellModel* bottom = cell->bottomCell();
        return (right && isSwapMatching(*cell, *right)) || (bottom && isSwapMatching(*cell, *bottom));
    });
}
