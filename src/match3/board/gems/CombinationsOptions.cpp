/*
 * Finds the cells that a bomb hits, by walking lines, taking the cells around it or searching the
 * board for a colour. It is more than a query: a colour bomb gets a new type and a painter
 * recolours its targets while the list is built. Painters also leave state behind, since
 * _sharedPaint and _lastPaint carry over from one call to the next and steer later choices of
 * colour.
 */
#include "match3/board/gems/CombinationsOptions.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/gems/GemCombinationType.h"

#include <algorithm>

static constexpr int BIG_AROUND_RADIUS = 2;
static constexpr size_t PAINTED_MAX = 15;

// A blast spares butterflies, baskets and pizzas, but it hits a reed or a grid over them.
static void addIfAvailable(CellModel& cell, std::vector<CellModel*>& cells) {
    if (cell.isInClosedByDoorsArea())
        return;
    const int type = cell.gem() ? cell.gem()->type() : GemTypes::HAS_NO_GEM_TYPE;
    const bool takesGem =
        cell.gem() && !GemTypes::isButterflyType(type) && type != GemTypes::BASKET && type != GemTypes::PIZZA;
    if (takesGem || cell.hasBlockGemFeature())
        cells.push_back(&cell);
}

// Holes do not end a walk; closed doors and the edge do.
static void walk(const CellModel& start, std::initializer_list<int> directions,
                 std::vector<CellModel*>& cells) {
    // Cells are added one direction at a time, nearest first, and the start cell itself is left
    // out.
    for (int direction : directions)
        for (CellModel* cell = start.getNeighborAt(direction); cell; cell = cell->getNeighborAt(direction))
            addIfAvailable(*cell, cells);
}

int CombinationsOptions::comboTypeFromSubType(int subType) {
    using namespace GemSubType;
    using namespace GemCombinationType;
    // A subtype without a row here makes getResultCells return false, so a new kind of bomb needs
    // both a row and a case there.
    static constexpr std::pair<int, int> BLASTS[] = {
        {H_BOMB, ACTIVATE_H_BOMB},           {V_BOMB, ACTIVATE_V_BOMB},
        {CROSS_BOMB, ACTIVATE_CROSS_BOMB},   {X_CROSS_BOMB, ACTIVATE_X_CROSS_BOMB},
        {AROUND_BOMB, ACTIVATE_AROUND_BOMB}, {BIG_AROUND_BOMB, ACTIVATE_BIG_AROUND_BOMB},
        {COLOR_BOMB, ACTIVATE_COLOR_BOMB},   {PAINTER_BOMB, ACTIVATE_PAINTER_BOMB},
    };
    const auto blast = std::ranges::find(BLASTS, subType, &std::pair<int, int>::first);
    return blast == std::end(BLASTS) ? -1 : blast->second;
}

bool CombinationsOptions::getResultCells(BaseGemModel& gem, std::vector<CellModel*>& cells) {
    using namespace DirectionType;
    // Emptied before the checks, so a false result leaves no cells of an earlier call behind.
    cells.clear();
    const CellModel* start = _board.fieldUtils().getCellByEntity(gem);
    if (!start || comboTypeFromSubType(gem.subType()) == -1)
        return false;
    switch (gem.subType()) {
    case GemSubType::H_BOMB:
        walk(*start, {LEFT, RIGHT}, cells);
        break;
    case GemSubType::V_BOMB:
        walk(*start, {UP, DOWN}, cells);
        break;
    case GemSubType::CROSS_BOMB:
        walk(*start, {LEFT, RIGHT, UP, DOWN}, cells);
        break;
    case GemSubType::X_CROSS_BOMB:
        walk(*start, {UP_LEFT, DOWN_RIGHT, UP_RIGHT, DOWN_LEFT}, cells);
        break;
    case GemSubType::AROUND_BOMB:
        for (CellModel* cell : start->allNeighbors())
            addIfAvailable(*cell, cells);
        break;
    case GemSubType::BIG_AROUND_BOMB:
        // A radius of 2 makes a square of 5 by 5: a bomb in row 4 covers rows 2 to 6. The bomb's
        // own cell is part of it.
        for (int row = start->row() - BIG_AROUND_RADIUS; row <= start->row() + BIG_AROUND_RADIUS; ++row)
            for (int step = -BIG_AROUND_RADIUS; step <= BIG_AROUND_RADIUS; ++step)
                if (CellModel* cell = _board.fieldUtils().getCellAt(row, start->column() + step))
                    addIfAvailable(*cell, cells);
        break;
    case GemSubType::COLOR_BOMB:
        findCellsOfColor(gem, *start, cells);
        break;
    case GemSubType::PAINTER_BOMB:
        paint(*start, cells);
        break;
    }
    // True means that the gem is a bomb on the board, not that it hits something; the list may
    // still be empty.
    return true;
}

// The colour of the gem that it was swapped with, or of any gem.
void CombinationsOptions::findCellsOfColor(BaseGemModel& bomb, const CellModel& start,
                                           std::vector<CellModel*>& cells) {
    int color = GemTypes::HAS_NO_COLOR;
    // There is no early exit, so if several neighbours qualify the last one decides.
    for (const CellModel* neighbor : start.crossNeighbors()) {
        const BaseGemModel* gem = neighbor->gem();
        if (gem && gem->isSwapedWithNeighbour && !gem->combinationReserved && gem->isColored())
            color = gem->type();
    }
    if (color == GemTypes::HAS_NO_COLOR) {
        const std::vector<GemPtr> gems = _board.fieldUtils().getCurrentGemsList(true);
        // Searches from the back of the list, so the last gem that qualifies gives the colour.
        const auto found = std::find_if(gems.rbegin(), gems.rend(), [](const GemPtr& gem) {
            return !gem->combinationReserved && gem->movable && gem->isColored() &&
                   !GemTypes::isButterflyType(gem->type());
        });
        if (found == gems.rend())
            return;
        color = (*found)->type();
    }

    // Done before the scan, so that the bomb's own cell can match the colour too.
    bomb.setType(color);
    for (CellModel* cell : _board.cells())
        if (cell->gem() && cell->gem()->type() == color &&
            cell->gem()->reservedColor() == GemTypes::HAS_NO_COLOR && !cell->hasBlockMatchFeature())
            cells.push_back(cell);
}

void CombinationsOptions::paint(const CellModel& start, std::vector<CellModel*>& cells) {
    // Chosen once for the whole blast, so all targets end up in the same colour.
    const int color = choosePaint(start);
    std::vector<GemPtr> gems = _board.fieldUtils().getCurrentGemsList(true);
    // Drops gems that are already spoken for: those reserved for a combination and those with a
    // colour change pending.
    std::erase_if(gems, [](const GemPtr& gem) {
        return gem->combinationReserved || gem->reservedColor() != GemTypes::HAS_NO_COLOR ||
               !GemTypes::isTrueColorType(gem->type()) || gem->isHidden();
    });
    // Runs from the back and tests the index before lowering it, since an unsigned index cannot go
    // below zero: with 3 gems it visits 2, 1 and 0. It stops early at PAINTED_MAX cells.
    for (size_t i = gems.size(); i-- > 0 && cells.size() < PAINTED_MAX;) {
        CellModel* cell = _board.fieldUtils().getCellByEntity(*gems[i]);
        // Gems that have the colour already are passed over and do not use up the limit.
        if (!cell || gems[i]->type() == color || cell->isInClosedByDoorsArea())
            continue;
        gems[i]->reserveColorToChange(color);
        gems[i]->setType(color);
        cells.push_back(cell);
    }
}

// The colour that the painter was swapped with. Painters that go off by themselves share one while there are
// several.
int CombinationsOptions::choosePaint(const CellModel& start) {
    const auto isPainter = [](const CellModel* cell) {
        return cell->gem() && cell->gem()->isPainter() && cell->gem()->type() == GemTypes::HAS_NO_COLOR;
    };
    const auto painters = std::ranges::count_if(_board.cells(), isPainter);
    // The shared colour belongs to one group of painters and must not reach the next.
    if (painters == 0)
        _sharedPaint = -1;

    int color = -1;
    for (const CellModel* neighbor : start.crossNeighbors()) {
        BaseGemModel* gem = neighbor->gem();
        if (!gem || !gem->isSwapedWithNeighbour || gem->combinationReserved ||
            neighbor->isInClosedByDoorsArea())
            continue;
        // The mark is used up here even if the gem has no true colour, so another painter cannot
        // read the same swap again.
        gem->isSwapedWithNeighbour = false;
        if (GemTypes::isTrueColorType(gem->type()))
            color = gem->type();
    }
    // A colour picked by the player's swap goes first and ends the sharing.
    if (color != -1) {
        _sharedPaint = -1;
        return color;
    }
    if (_sharedPaint != -1)
        return _sharedPaint;
    color = randomPaint();
    // Stored only while other painters are there to use it; a lone painter leaves nothing behind
    // and the next one draws anew.
    if (painters > 1)
        _sharedPaint = color;
    return color;
}

int CombinationsOptions::randomPaint() {
    const int colors = std::min(static_cast<int>(_board.chances().size()), GemTypes::COLOR_COUNT);
    // The last index goes into the draw and the result replaces it, so each draw knows the one
    // before.
    return _lastPaint = _board.random().getNextRandomIndex(_lastPaint, colors);
}
