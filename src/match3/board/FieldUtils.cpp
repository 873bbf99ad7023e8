#include "match3/board/FieldUtils.h"

#include "match3/board/BoardContext.h"

#include <algorithm>

std::span<CellModel* const> FieldUtils::getCellsRow(int row) const {
    if (row < 0 || row >= _rowCount)
        return {};
    return cells().subspan(static_cast<size_t>(row) * _columnCount, _columnCount);
}

std::vector<CellModel*> FieldUtils::getCellsColumn(int column) const {
    std::vector<CellModel*> found;
    for (int row = 0; CellModel* cell = getCellAt(row, column); ++row)
        found.push_back(cell);
    return found;
}

static bool isOfType(const CellModel& cell, int type, int subType) {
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

int FieldUtils::calcCellFeatures(int type) const {
    return static_cast<int>(std::ranges::count_if(_cells, [&](const CellModel* cell) {
        return type == -1 ? cell->hasFeatures() : cell->getFeatureByType(type) != nullptr;
    }));
}

std::vector<CellModel*> FieldUtils::getCellsFromStartToDirection(int direction,
                                                                 const CellModel& start) const {
    std::vector<CellModel*> found;
    for (CellModel* cell = start.getNeighborAt(direction); cell; cell = cell->getNeighborAt(direction))
        found.push_back(cell);
    return found;
}

// Matches

namespace {

using namespace DirectionType;

// The walks that tell whether a gem would line up, with its own cell at an end, in the middle or at a corner.
// The middle ones pass through the cell itself, so that they see only a gem that it already holds.
struct Walk {
    int steps[3];
    int count;
};
constexpr Walk WALKS[] = {
    {{LEFT, LEFT}, 2},        {{RIGHT, RIGHT}, 2},       {{UP, UP}, 2},
    {{DOWN, DOWN}, 2},        {{LEFT, RIGHT, RIGHT}, 3}, {{UP, DOWN, DOWN}, 3},
    {{RIGHT, DOWN, LEFT}, 3}, {{LEFT, DOWN, RIGHT}, 3},  {{LEFT, UP, RIGHT}, 3},
    {{RIGHT, UP, LEFT}, 3},
};
constexpr size_t LINES = 6;

bool follows(const Walk& walk, const CellModel& start, int color) {
    const CellModel* cell = &start;
    for (int i = 0; i < walk.count; ++i) {
        cell = cell->getNeighborAt(walk.steps[i]);
        if (!cell || !cell->canMatchWithColor(color))
            return false;
    }
    return true;
}

const Walk* findWalk(const CellModel& cell, int& color, bool ignoreDoors, bool squares) {
    if (color == -1 && cell.gem() && cell.gem()->isColored())
        color = cell.gem()->type();
    if (color < 0 || (!ignoreDoors && cell.isInClosedByDoorsArea()))
        return nullptr;
    for (const Walk& walk : std::span(WALKS).first(squares ? std::size(WALKS) : LINES))
        if (follows(walk, cell, color))
            return &walk;
    return nullptr;
}

int runLength(const CellModel& start, int direction, int color) {
    int length = 0;
    for (const CellModel* cell = start.getNeighborAt(direction); cell && cell->canMatchWithColor(color);
         cell = cell->getNeighborAt(direction))
        ++length;
    return length;
}

}

bool FieldUtils::hasComboAroundCell(const CellModel& cell, int color, bool ignoreDoors) const {
    return findWalk(cell, color, ignoreDoors, _context.gemOptions.hasSquareCombinations()) != nullptr;
}

std::vector<GemPtr> FieldUtils::getOtherComboGemsSameColor(const CellModel& cell, int color,
                                                           bool ignoreDoors) const {
    std::vector<GemPtr> gems;
    const Walk* walk = findWalk(cell, color, ignoreDoors, _context.gemOptions.hasSquareCombinations());
    const CellModel* place = &cell;
    for (int i = 0; walk && i < walk->count; ++i) {
        place = place->getNeighborAt(walk->steps[i]);
        if (place != &cell)
            gems.push_back(place->gemPtr());
    }
    return gems;
}

bool FieldUtils::isInMatch(const CellModel& cell) const {
    if (!cell.gem() || cell.isInClosedByDoorsArea() || !cell.canMatchWithColor(cell.gem()->type()))
        return false;
    const int color = cell.gem()->type();
    return runLength(cell, LEFT, color) + runLength(cell, RIGHT, color) >= 2 ||
           runLength(cell, UP, color) + runLength(cell, DOWN, color) >= 2 ||
           (_context.gemOptions.hasSquareCombinations() && hasComboAroundCell(cell, color));
}

bool FieldUtils::hasLine() const {
    if (_context.gemOptions.hasSquareCombinations())
        return std::ranges::any_of(_cells, [this](const CellModel* cell) { return isInMatch(*cell); });
    return std::ranges::any_of(_cells, [](const CellModel* cell) {
        if (!cell->gem() || cell->isInClosedByDoorsArea() || !cell->canMatchWithColor(cell->gem()->type()))
            return false;
        const int color = cell->gem()->type();
        return follows(WALKS[1], *cell, color) || follows(WALKS[3], *cell, color);
    });
}

bool FieldUtils::isSwapMatching(CellModel& a, CellModel& b) const {
    for (const CellModel* cell : {&a, &b})
        if (!cell->canMatch() || cell->isInClosedByDoorsArea() || cell->hasSwapBlockGemFeature() ||
            !cell->gem()->movable)
            return false;
    if (a.gem()->type() == b.gem()->type())
        return false;
    std::swap(a._gem, b._gem);
    const bool matching = isInMatch(a) || isInMatch(b);
    std::swap(a._gem, b._gem);
    return matching;
}

bool FieldUtils::hasSwap() const {
    return std::ranges::any_of(_cells, [&](CellModel* cell) {
        CellModel* right = cell->rightCell();
        CellModel* bottom = cell->bottomCell();
        return (right && isSwapMatching(*cell, *right)) || (bottom && isSwapMatching(*cell, *bottom));
    });
}

// The board's extent

void FieldUtils::setRealFieldSize() {
    int top = _rowCount, bottom = -1, left = _columnCount, right = -1;
    for (const CellModel* cell : _cells) {
        if (!cell->ableToContain())
            continue;
        top = std::min(top, cell->row());
        bottom = std::max(bottom, cell->row());
        left = std::min(left, cell->column());
        right = std::max(right, cell->column());
    }
    _realRowCount = bottom < 0 ? 1 : bottom - top + 1;
    _realColumnCount = right < 0 ? 1 : right - left + 1;
}
