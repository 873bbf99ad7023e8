// One look over a board: which gems of each colour can match now, one bit a cell. It tells at once where no
// shape and no move can be. Closed doors are not seen here; whoever follows a walk minds them.
#pragma once

#include "match3/board/cells/CellBitMatrix.h"
#include "match3/board/CombinationsConfig.h"

#include <array>
#include <cstdint>

class FieldUtils;

class MatchMasks {
public:
    // Always of the same board.
    void read(const FieldUtils& fieldUtils);
    // One row alone is enough for `swapsIn`, which looks two rows up and this many down.
    void readForSwaps(const FieldUtils& fieldUtils, int row);
    static constexpr int ROWS_BELOW_SWAP = 3;

    // How many gems are part of a line of three or more.
    int linedCount() const { return _linedCount; }
    // The cells of a row where the shape may start. Shapes without a line in them are looked for in all
    // colours.
    uint32_t startsOf(const MatchShape& shape, int row) const;

    // The cells of a row whose swap with the right or the lower neighbour may be a move.
    struct Swaps {
        uint32_t right = 0;
        uint32_t down = 0;
    };
    Swaps swapsIn(int row, bool squares) const;

private:
    static constexpr int COLOR_COUNT = static_cast<int>(std::size(GemTypes::COLOR_TYPES));
    static constexpr int MARGIN = MatchShape::STEPS_MAX; // as far as a shape reaches
    // One row of the board: a mask for each colour, in the order of GemTypes::COLOR_TYPES.
    using Row = std::array<uint32_t, COLOR_COUNT>;

    // Rows beyond the board's edges are empty.
    const Row& rowAt(int row) const { return _rows[row + MARGIN]; }
    void readColors(const FieldUtils& fieldUtils, int row);
    void findLines(int rowCount);

    std::array<Row, BOARD_SIZE_MAX + 2 * MARGIN> _rows{};
    std::array<uint32_t, BOARD_SIZE_MAX + 1> _special{}; // gems that may be swapped without a line
    std::array<uint32_t, BOARD_SIZE_MAX + 2> _lined{};   // gems that are part of a line
    int _linedCount = 0;
};
