/*
 * Answers questions about a whole row at once by shifting and combining masks. Column 0 is the
 * lowest bit, so `>> 1` lays the right neighbour over a cell and `<< 1` the left one. `read` takes
 * in the colours of the board and then marks the lines, on which `startsOf` relies. `readForSwaps`
 * takes in one row's colours and special gems for `swapsIn`, and leaves the marked lines as they
 * were.
 */
#include "match3/match/MatchMasks.h"

#include "match3/board/FieldUtils.h"

#include <bit>

void MatchMasks::read(const FieldUtils& fieldUtils) {
    for (int row = 0; row < fieldUtils.rowCount(); ++row)
        readColors(fieldUtils, row);
    findLines(fieldUtils.rowCount());
}

void MatchMasks::readColors(const FieldUtils& fieldUtils, int row) {
    // Bits are only added below, so the old ones have to go first.
    Row& colors = _rows[row + MARGIN] = {};
    uint32_t bit = 1;
    for (const CellModel* cell : fieldUtils.getCellsRow(row)) {
        if (cell->canMatchByColor())
            colors[cell->gem()->colorIndex()] |= bit;
        bit <<= 1;
    }
}

void MatchMasks::readForSwaps(const FieldUtils& fieldUtils, int row) {
    readColors(fieldUtils, row);
    uint32_t special = 0;
    uint32_t bit = 1;
    for (const CellModel* cell : fieldUtils.getCellsRow(row)) {
        if (const BaseGemModel* gem = cell->gem(); gem && (gem->interactive() || gem->isSuperColorBomb()))
            special |= bit;
        bit <<= 1;
    }
    _special[row] = special;
}

void MatchMasks::findLines(int rowCount) {
    _lined = {};
    _linedCount = 0;
    for (int row = 0; row < rowCount; ++row) {
        // The gems that lines begin with.
        uint32_t across = 0;
        uint32_t down = 0;
        for (int color = 0; color < COLOR_COUNT; ++color) {
            const uint32_t gems = rowAt(row)[color];
            // Gems in columns 1 to 3 are binary 01110; with 00111 and 00011 that leaves 00010, the
            // first gem of the line. Spreading it by one and two columns gives 01110 again.
            across |= gems & gems >> 1 & gems >> 2;
            down |= gems & rowAt(row + 1)[color] & rowAt(row + 2)[color];
        }
        _lined[row] |= across | across << 1 | across << 2 | down;
        _lined[row + 1] |= down;
        _lined[row + 2] |= down;
        // The rows above have added their vertical lines by now, and later rows do not write here,
        // so the row is final and each gem counts once.
        if (_lined[row])
            _linedCount += std::popcount(_lined[row]);
    }
}

uint32_t MatchMasks::startsOf(const MatchShape& shape, int row) const {
    const uint32_t candidates = shape.type == GemCombinationType::MATCH_4SQUARE ? ~0u : _lined[row];
    uint32_t found = 0;
    for (int color = 0; candidates && color < COLOR_COUNT; ++color) {
        uint32_t starts = rowAt(row)[color] & candidates;
        CellPosition place{row, 0};
        for (int step = 0; starts && step < shape.stepCount; ++step) {
            // The steps add up from column 0, so `place.column` is the distance from any start:
            // two columns to the right are tested with `gems >> 2`.
            place = place + DirectionType::STEPS[shape.steps[step]];
            const uint32_t gems = rowAt(place.row)[color];
            starts &= place.column < 0 ? gems << -place.column : gems >> place.column;
        }
        found |= starts;
    }
    return found;
}

// A gem that is swapped into a cell lines up there with two others, but not with the cell that it came from.
MatchMasks::Swaps MatchMasks::swapsIn(int row, bool squares) const {
    // Cells that a gem from another row would complete: it can use both sides of the cell.
    const auto horizontal = [](uint32_t gems) {
        return (gems << 1 & (gems << 2 | gems >> 1)) | (gems >> 1 & gems >> 2);
    };
    Swaps swaps;
    for (int color = 0; color < COLOR_COUNT; ++color) {
        const auto gems = [&](int down) { return rowAt(row + down)[color]; };
        const uint32_t here = gems(0);
        const uint32_t below = gems(1);
        const uint32_t twoAbove = gems(-1) & gems(-2);
        // Cells that this colour would complete from above and below.
        const uint32_t vertical = twoAbove | (gems(-1) & below) | (below & gems(2));
        // Columns 0, 1 and 3 are binary 1011: the gem in column 3 would complete column 2, so bit
        // 2 is set, for the swap of 2 and 3. Within the row only the far side counts, as the gem
        // leaves the near one.
        swaps.right |= here >> 1 & ((here << 1 & here << 2) | vertical);
        swaps.right |= here & ((here >> 1 & here >> 2) | vertical) >> 1;
        swaps.down |= below & (horizontal(here) | twoAbove);
        swaps.down |= here & (horizontal(below) | (gems(2) & gems(3)));
        if (!squares)
            continue;
        // Cells that a pair in the next row and a gem beside them would make a square of.
        const auto leftOf = [](uint32_t own, uint32_t next) { return next & (own & next) >> 1; };
        const auto rightOf = [](uint32_t own, uint32_t next) { return next & (own & next) << 1; };
        // A gem from the right can only become the right column of a square, since the left column
        // would need the cell it has just left.
        swaps.right |= here >> 1 & (rightOf(here, gems(-1)) | rightOf(here, below));
        swaps.right |= here & (leftOf(here, gems(-1)) | leftOf(here, below)) >> 1;
        swaps.down |= below & (leftOf(here, gems(-1)) | rightOf(here, gems(-1)));
        swaps.down |= here & (leftOf(below, gems(2)) | rightOf(below, gems(2)));
    }
    swaps.right |= _special[row] | _special[row] >> 1;
    // One special gem on either side is enough, so the next row must have been read as well.
    swaps.down |= _special[row] | _special[row + 1];
    return swaps;
}
