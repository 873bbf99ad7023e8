// One look over a board: which gems of each colour can match now, one bit a cell. It tells at once where no
// shape and no move can be. Closed doors are not seen here; whoever follows a walk minds them.
#pragma once

#include "match3/board/cells/CellBitMatrix.h"
#include "match3/match/CombinationsConfig.h"

#include <array>
#include <cstdint>

class FieldUtils;

class MatchMasks {
public:
    void read(const FieldUtils& fieldUtils);

    // Whether three gems of a colour lie in a line.
    bool hasLine() const { return _lined != 0; }
    // Whether a gem may leave the board by itself.
    bool hasSingle() const { return _single; }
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
    static constexpr int MARGIN = 4; // as far as a shape reaches
    using Rows = std::array<uint32_t, BOARD_SIZE_MAX + 2 * MARGIN>;

    const uint32_t* rowsOf(int color) const { return _colors[color].data() + MARGIN; }
    void findLines();

    std::array<Rows, COLOR_COUNT> _colors{};             // in the order of GemTypes::COLOR_TYPES
    std::array<uint32_t, BOARD_SIZE_MAX + 1> _special{}; // gems that may be swapped without a line
    int _rowCount = 0;
    unsigned _lined = 0; // one bit for each colour
    bool _single = false;
};
