#include "match3/match/MatchMasks.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>
#include <bit>

static int colorIndex(int type) {
    return type < GemTypes::COLOR_COUNT ? type : GemTypes::COLOR_COUNT + type - GemTypes::BUTTERFLY_1;
}

static bool leavesAlone(const CellModel& cell, const BaseGemModel& gem) {
    if (!gem.combinationReserved && (gem.isElementCounterDecreased || gem.isElementReadyFroCollectAny ||
                                     cell.isReadyToCollectIngredientNow()))
        return true;
    return cell.hasFeatures() && std::ranges::any_of(cell.getFeatures(), [](const FeaturePtr& feature) {
               return feature->isReadyForDestroy;
           });
}

void MatchMasks::read(const FieldUtils& fieldUtils) {
    _rowCount = fieldUtils.rowCount();
    _single = false;
    for (Rows& rows : _colors)
        std::fill_n(rows.begin() + MARGIN, _rowCount + MARGIN, 0);
    std::fill_n(_special.begin(), _rowCount + 1, 0);
    CellModel* const* next = fieldUtils.cells().data();
    for (int row = 0; row < _rowCount; ++row)
        for (int column = 0; column < fieldUtils.columnCount(); ++column) {
            const CellModel& cell = **next++;
            const BaseGemModel* gem = cell.gem();
            if (!gem)
                continue;
            const uint32_t bit = 1u << column;
            if (gem->isColored() && cell.canMatch())
                _colors[colorIndex(gem->type())][row + MARGIN] |= bit;
            if (gem->interactive() || gem->isSuperColorBomb())
                _special[row] |= bit;
            _single = _single || leavesAlone(cell, *gem);
        }
    findLines();
}

void MatchMasks::findLines() {
    _lined = 0;
    for (int color = 0; color < COLOR_COUNT; ++color) {
        const uint32_t* rows = rowsOf(color);
        uint32_t found = 0;
        for (int row = 0; row < _rowCount; ++row)
            found |= rows[row] & ((rows[row] >> 1 & rows[row] >> 2) | (rows[row + 1] & rows[row + 2]));
        _lined |= (found != 0) << color;
    }
}

uint32_t MatchMasks::startsOf(const MatchShape& shape, int row) const {
    const bool square = shape.type == GemCombinationType::MATCH_4SQUARE;
    uint32_t found = 0;
    for (unsigned colors = square ? (1u << COLOR_COUNT) - 1 : _lined; colors; colors &= colors - 1) {
        const uint32_t* rows = rowsOf(std::countr_zero(colors));
        uint32_t starts = rows[row];
        CellPosition place{row, 0};
        for (int step = 0; step < shape.stepCount; ++step) {
            place = place + DirectionType::STEPS[shape.steps[step]];
            starts &= place.column < 0 ? rows[place.row] << -place.column : rows[place.row] >> place.column;
        }
        found |= starts;
    }
    return found;
}

// A gem that is swapped into a cell lines up there with two others, but not with the cell that it came from.
MatchMasks::Swaps MatchMasks::swapsIn(int row, bool squares) const {
    const auto horizontal = [](uint32_t gems) {
        return (gems << 1 & (gems << 2 | gems >> 1)) | (gems >> 1 & gems >> 2);
    };
    Swaps swaps;
    for (int color = 0; color < COLOR_COUNT; ++color) {
        const uint32_t* gems = rowsOf(color) + row;
        const uint32_t here = gems[0];
        const uint32_t below = gems[1];
        const uint32_t twoAbove = gems[-1] & gems[-2];
        // Cells that this colour would complete from above and below.
        const uint32_t vertical = twoAbove | (gems[-1] & below) | (below & gems[2]);
        swaps.right |= here >> 1 & ((here << 1 & here << 2) | vertical);
        swaps.right |= here & ((here >> 1 & here >> 2) | vertical) >> 1;
        swaps.down |= below & (horizontal(here) | twoAbove);
        swaps.down |= here & (horizontal(below) | (gems[2] & gems[3]));
        if (!squares)
            continue;
        // Cells that a pair in the next row and a gem beside them would make a square of.
        const auto leftOf = [](uint32_t own, uint32_t next) { return next & (own & next) >> 1; };
        const auto rightOf = [](uint32_t own, uint32_t next) { return next & (own & next) << 1; };
        swaps.right |= here >> 1 & (rightOf(here, gems[-1]) | rightOf(here, below));
        swaps.right |= here & (leftOf(here, gems[-1]) | leftOf(here, below)) >> 1;
        swaps.down |= below & (leftOf(here, gems[-1]) | rightOf(here, gems[-1]));
        swaps.down |= here & (leftOf(below, gems[2]) | rightOf(below, gems[2]));
    }
    swaps.right |= _special[row] | _special[row] >> 1;
    swaps.down |= _special[row] | _special[row + 1];
    return swaps;
}
